import { app } from 'electron'
import type { Log } from '../../backend/logger'
import { keepBreadcrumb, scrubReport } from './scrub-report'

/** A minidump would contain the session and what the person was writing. Pages get no preload script but ours. */
const UNWANTED = /Minidump|PreloadInjection/

/** Must run before the app is ready. Does nothing in a build without an address for the reports. */
export async function startCrashReports(address: string, log: Log) {
  if (!address) {
    log.warn('crash_reports.not_configured', { expected: ['VEMRA_CRASH_REPORTS_URL'] })
    return
  }
  const { IPCMode, init } = await import('@sentry/electron/main') // Slow to load, and most runs don't need it.
  init({
    dsn: address,
    release: `vemra-desktop@${app.getVersion()}`,
    environment: app.isPackaged ? 'production' : 'development',
    ipcMode: IPCMode.Classic,
    sendDefaultPii: false,
    beforeBreadcrumb: (breadcrumb) => (keepBreadcrumb(breadcrumb) ? breadcrumb : null),
    beforeSend: scrubReport,
    integrations: (standard) => standard.filter(({ name }) => !UNWANTED.test(name)),
  })
}
