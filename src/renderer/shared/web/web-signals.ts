import { useEffect, useEffectEvent } from 'react'

/** Two page-wide signals, by which a web part asks the screen around it for what a browser would do itself. */

const WEB_CHANGED_EVENT = 'vemra:web-changed'
const WEB_RELOAD_EVENT = 'vemra:web-reload'
const DECIDED = 'decided'

/** A change was stored, or may have been, that the screens around it may show. */
export function webRefresh(): void {
  window.dispatchEvent(new Event(WEB_CHANGED_EVENT))
}

/** `webRefresh` for a decision on what an agent proposed, which the inbox lists, too. */
export function webDecided(): void {
  window.dispatchEvent(new CustomEvent(WEB_CHANGED_EVENT, { detail: DECIDED }))
}

export function useWebDecided(decided: () => void): void {
  useWindowEvent(WEB_CHANGED_EVENT, (event) => event instanceof CustomEvent && event.detail === DECIDED && decided())
}

export function useRefreshOnWebChange(refresh: () => void): void {
  useWindowEvent(WEB_CHANGED_EVENT, () => refresh())
}

/** A web part wants to be read again and mounted anew. Its unsaved text is lost. */
export function webReload(): void {
  window.dispatchEvent(new Event(WEB_RELOAD_EVENT))
}

export function useReloadOnWebRequest(reload: () => void): void {
  useWindowEvent(WEB_RELOAD_EVENT, () => reload())
}

function useWindowEvent(name: string, listener: (event: Event) => void) {
  const onEvent = useEffectEvent(listener)
  useEffect(() => {
    const handle = (event: Event) => onEvent(event)
    window.addEventListener(name, handle)
    return () => window.removeEventListener(name, handle)
  }, [name])
}
