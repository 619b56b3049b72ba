import { useEffect } from 'react'
import { toastRegion } from './toast-region'
import { Tooltips } from './tooltips'

/** Rendered once per window: the tooltips and the toast container. */
export function WindowOverlays() {
  useEffect(() => {
    toastRegion()
  }, [])
  return <Tooltips />
}
