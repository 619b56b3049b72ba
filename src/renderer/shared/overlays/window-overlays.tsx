import { useEffect } from 'react'
import { toastRegion } from './toast-region'
import { Tooltips } from './tooltips'

/** Drawn once in each window, beside the app: its tooltips, and the place of its toasts. */
export function WindowOverlays() {
  useEffect(() => {
    toastRegion()
  }, [])
  return <Tooltips />
}
