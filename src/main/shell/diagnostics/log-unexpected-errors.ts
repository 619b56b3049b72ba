import type { Log } from '../../backend/logger'

/** What nobody catches. Electron goes on after it, so that without these lines nobody would ever hear of it. */
export function logUnexpectedErrors(log: Log) {
  const write = (error: unknown) =>
    log.error('app.unexpected_error', { error: error instanceof Error ? error.stack : String(error) })
  process.on('uncaughtExceptionMonitor', write)
  process.on('unhandledRejection', write)
}
