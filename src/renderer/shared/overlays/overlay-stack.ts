/**
 * Everything that floats over the page (dialogs, drawers, panels, menus) stands in this one stack from opening to
 * closing, the topmost last. The stack does what no overlay can decide alone: Escape closes one thing only, and a press
 * closes what lies above the pressed place, never what lies under it.
 *
 * The rest of the foundation: `OverlayLayer` draws a floating thing inside the dialog it belongs to, since all else is
 * inert under a dialog and lies below it; `placePopupMenu` places it at its button; `useOverlayMotion` lets it come and
 * go; `overlay-look` paints it. A new kind of overlay is a thin piece over these, with no listeners of its own.
 */
export interface OpenOverlay {
  readonly panel: HTMLElement
  /** What it opened from. A press there is for that button to judge, and closes nothing. */
  readonly anchor?: HTMLElement | null
  /** Prevent the default to use the key. What leaves it, because the keyboard is elsewhere, leaves it to the next below. */
  readonly onEscape: (event: KeyboardEvent) => void
  readonly onPressOutside?: () => void
}

const stack: OpenOverlay[] = []
const containerListeners = new Set<() => void>()

/** Puts an overlay on top; the answer takes it away. */
export function stackOverlay(overlay: OpenOverlay): () => void {
  if (stack.length === 0) {
    document.addEventListener('keydown', giveEscapeFromTop)
    document.addEventListener('mousedown', closeAbovePress, true)
  }
  // What opened together with the panel that holds it was stacked first, and still belongs above.
  const child = stack.findIndex(({ anchor }) => anchor && overlay.panel.contains(anchor))
  stack.splice(child < 0 ? stack.length : child, 0, overlay)
  notifyContainerListeners()
  return () => {
    stack.splice(stack.indexOf(overlay), 1)
    if (stack.length === 0) {
      document.removeEventListener('keydown', giveEscapeFromTop)
      document.removeEventListener('mousedown', closeAbovePress, true)
    }
    notifyContainerListeners()
  }
}

/** The open dialog that makes all else inert, or the page itself when there is none. */
export function topmostContainer(): HTMLElement {
  return stack.findLast(({ panel }) => panel instanceof HTMLDialogElement)?.panel ?? document.body
}

/** For what must stay in reach whatever opens: called whenever `topmostContainer` may have changed. */
export function followTopmostContainer(follow: () => void) {
  containerListeners.add(follow)
}

function notifyContainerListeners() {
  for (const follow of containerListeners) follow()
}

function giveEscapeFromTop(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing) return
  for (const overlay of stack.toReversed()) {
    if (event.defaultPrevented) return
    overlay.onEscape(event)
  }
}

function closeAbovePress({ target }: MouseEvent) {
  if (!(target instanceof Node)) return
  for (const overlay of stack.toReversed()) {
    if (overlay.panel.contains(target)) return
    if (!overlay.anchor?.contains(target)) overlay.onPressOutside?.()
  }
}
