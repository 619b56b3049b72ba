import { useEffect, useState } from 'react'
import type { AppInfo } from '../../../bridge/app-info'

type AppInfoView = { readonly status: 'loading' | 'error' } | ({ readonly status: 'ready' } & AppInfo)

/** Facts about the running app, read once: they don't change while it runs. */
export function useAppInfo(): AppInfoView {
  const [view, setView] = useState<AppInfoView>({ status: 'loading' })
  useEffect(() => {
    let isShown = true
    const land = (next: AppInfoView) => isShown && setView(next)
    vemra.app.getInfo().then(
      (info) => land({ status: 'ready', ...info }),
      (error) => {
        console.error('app_info.load_failed', error)
        land({ status: 'error' })
      },
    )
    return () => {
      isShown = false
    }
  }, [])
  return view
}
