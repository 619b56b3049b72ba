import { useEffect, useEffectEvent } from 'react'

/** Two page-wide signals, by which a web part asks the screen around it for what a browser would do itself. */

const WEB_CHANGED_EVENT = 'vemra:web-changed'
const WEB_RELOAD_EVENT = 'vemra:web-reload'

/** A change was stored, or may have been, that the screens around it may show. */
export function webRefresh(): void {
  window.dispatchEvent(new Event(WEB_CHANGED_EVENT))
}

export function useRefreshOnWebChange(refresh: () => void): void {
  useWindowEvent(WEB_CHANGED_EVENT, refresh)
}

/** A web part wants to be read again and mounted anew. Its unsaved text is lost. */
export function webReload(): void {
  window.dispatchEvent(new Event(WEB_RELOAD_EVENT))
}

export function useReloadOnWebRequest(reload: () => void): void {
  useWindowEvent(WEB_RELOAD_EVENT, reload)
}

function useWindowEvent(name: string, listener: () => void) {
  const onEvent = useEffectEvent(listener)
  useEffect(() => {
    const handle = () => onEvent()
    window.addEventListener(name, handle)
    return () => window.removeEventListener(name, handle)
  }, [name])
}
