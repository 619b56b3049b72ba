import { isShortcut } from '../../../renderer/shared/focus/type-ahead'

export type TypedAhead = {
  /** Ends the capture, and answers what was typed. */
  readonly take: () => string
  readonly stop: () => void
}

/** Keeps what is typed between the press on a cell and the moment when its editor appears. */
export function startTypedAhead(onEscape: () => void, around: HTMLElement): TypedAhead {
  const listening = new AbortController()
  const stop = () => listening.abort()
  let text = ''
  function onKeyDown(event: KeyboardEvent) {
    if (!focusIsOnCell(around) || event.isComposing) return
    if (event.key === 'Escape') {
      stop()
      onEscape()
      return
    }
    if (isShortcut(event)) return
    if (event.key === 'Backspace') text = text.slice(0, -1)
    else if (event.key.length === 1) text += event.key
    else return
    // It would type elsewhere, or scroll the page.
    event.preventDefault()
  }
  document.addEventListener('keydown', onKeyDown, { capture: true, signal: listening.signal })
  return {
    stop,
    take() {
      stop()
      const taken = text
      text = ''
      return taken
    },
  }
}

/** The cell's button is gone by now, and then the focus is nowhere. */
function focusIsOnCell(around: HTMLElement): boolean {
  const { activeElement, body } = document
  return activeElement === null || activeElement === body || around.contains(activeElement)
}
