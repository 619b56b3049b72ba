import type { AppInfo } from '../../../bridge/app-info'
import type { ComputerSystem } from '../../../bridge/computer-system'
import { useRead } from './use-read'

type AppInfoView = { readonly status: 'loading' | 'error' } | ({ readonly status: 'ready' } & AppInfo)

/** Facts about the running app, read once: they don't change while it runs. */
export function useAppInfo(): AppInfoView {
  return useRead<AppInfoView>({
    key: 'app-info',
    read: async () => ({ status: 'ready', ...(await vemra.app.getInfo()) }),
    rejected: { status: 'error' },
    logName: 'app_info.load_failed',
  }).state
}

/** "other" until the facts are known. */
export function systemOf(info: AppInfoView): ComputerSystem {
  return info.status === 'ready' && info.system !== 'plain' ? info.system : 'other'
}
