type Listener = {
  readonly type: string
  readonly handler: EventListenerOrEventListenerObject
  readonly capture: boolean
  /** A line of the stack trace. */
  readonly addedBy: string
}

/** A toast outlasts the page that showed it, and an editor without a page lasts until somebody destroys it. */
const MAY_REMAIN = /focus\/use-window-looking\.ts|chips\/open-at-plugin\.ts/

/**
 * Answers which of our listeners stand on `window` more than once. What the whole app listens to is added once, by the
 * first page that needs it, and stays. A page that doesn't remove its own adds it again each time it is opened.
 */
export function followWindowListeners(): () => readonly string[] {
  const listeners: Listener[] = []
  const { addEventListener, removeEventListener } = window

  function forget(type: string, handler: unknown, capture: boolean) {
    const at = listeners.findIndex((one) => one.type === type && one.handler === handler && one.capture === capture)
    if (at >= 0) listeners.splice(at, 1)
  }
  window.addEventListener = (
    type: string,
    handler: EventListenerOrEventListenerObject,
    options?: boolean | AddEventListenerOptions,
  ) => {
    addEventListener.call(window, type, handler, options)
    const { capture = false, once = false, signal } = typeof options === 'object' ? options : { capture: options }
    const addedBy = new Error().stack?.split('\n')[2]?.trim() ?? ''
    if (once || signal?.aborted || addedBy.includes('node_modules') || MAY_REMAIN.test(addedBy)) return
    forget(type, handler, capture) // The same one is only added once.
    listeners.push({ type, handler, capture, addedBy })
    signal?.addEventListener('abort', () => forget(type, handler, capture))
  }
  window.removeEventListener = (
    type: string,
    handler: EventListenerOrEventListenerObject,
    options?: boolean | EventListenerOptions,
  ) => {
    removeEventListener.call(window, type, handler, options)
    forget(type, handler, typeof options === 'object' ? (options.capture ?? false) : (options ?? false))
  }
  return () => {
    const added = listeners.map(({ type, addedBy }) => `"${type}", ${addedBy}`)
    return added.filter((line, at) => added.indexOf(line) < at)
  }
}
