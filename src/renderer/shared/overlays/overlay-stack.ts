import { createListeners } from '../../../bridge/create-listeners'

/**
 * Every open overlay (dialog, drawer, panel, menu) is in this one stack, the topmost last. The stack decides what no
 * overlay can alone: Escape closes only one, and a click closes only those above the clicked one.
 *
 * The other building blocks: `OverlayLayer` portals content into the enclosing dialog, `placePopupMenu` positions it,
 * `useOverlayMotion` animates it and `overlay-look` styles it. A new kind of overlay is a thin layer over these,
 * without document listeners of its own.
 */
export interface OpenOverlay {
  readonly panel: HTMLElement
  /** The element that opened it. A click there is left to that element and closes nothing. */
  readonly anchor?: HTMLElement | null
  /** Call `preventDefault` to consume the key. Otherwise it goes to the next overlay below. */
  readonly onEscape: (event: KeyboardEvent) => void
  /** While topmost, it gets Escape before the focused element does. An editor, for one, would keep the key. */
  readonly capturesEscape?: boolean
  readonly onPressOutside?: () => void
}

const stack: OpenOverlay[] = []
/** Without those that went out of sight with their page. */
const shownOverlays = () => stack.filter(({ panel }) => !panel.closest('[hidden]'))
const containerListeners = createListeners()

/** Pushes an overlay onto the stack. Returns a function that removes it. */
export function stackOverlay(overlay: OpenOverlay): () => void {
  if (stack.length === 0) {
    document.addEventListener('keydown', captureEscape, true)
    document.addEventListener('keydown', dispatchEscape)
    document.addEventListener('mousedown', closeAbovePress, true)
  }
  // A child that opens together with its parent registers first, but belongs above it.
  const child = stack.findIndex(({ anchor }) => anchor && overlay.panel.contains(anchor))
  stack.splice(child < 0 ? stack.length : child, 0, overlay)
  notifyContainerListeners()
  return () => {
    stack.splice(stack.indexOf(overlay), 1)
    if (stack.length === 0) {
      document.removeEventListener('keydown', captureEscape, true)
      document.removeEventListener('keydown', dispatchEscape)
      document.removeEventListener('mousedown', closeAbovePress, true)
    }
    notifyContainerListeners()
  }
}

/** Whether a menu, panel or dialog is open anywhere on the page. */
export const isOverlayOpen = () => shownOverlays().length > 0

/** Whether the focus is in the panel, or in an overlay that was opened from it. */
export function holdsFocus(panel: HTMLElement): boolean {
  if (panel.contains(document.activeElement)) return true
  return stack.some(({ anchor, panel: opened }) => anchor && panel.contains(anchor) && holdsFocus(opened))
}

/** Closes what floats above the topmost dialog, as a press beside it does. */
export function closePanels() {
  for (const overlay of stack.toReversed()) {
    if (overlay.panel instanceof HTMLDialogElement) return
    overlay.onPressOutside?.()
  }
}

/** The topmost modal dialog, or the body when there is none. */
export function topmostContainer(): HTMLElement {
  return stack.findLast(({ panel }) => panel instanceof HTMLDialogElement)?.panel ?? document.body
}

/** Calls `follow` whenever `topmostContainer` may have changed. */
export function followTopmostContainer(follow: () => void) {
  containerListeners.add(follow)
}

function notifyContainerListeners() {
  containerListeners.notify()
}

function captureEscape(event: KeyboardEvent) {
  const topmost = shownOverlays().at(-1)
  if (event.key !== 'Escape' || event.isComposing || !topmost?.capturesEscape) return
  event.stopPropagation()
  topmost.onEscape(event)
}

function dispatchEscape(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing) return
  for (const overlay of shownOverlays().toReversed()) {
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
