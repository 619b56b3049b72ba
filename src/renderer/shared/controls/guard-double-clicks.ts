const AGAIN_MS = 500
/** Nobody sees something new, decides to press it and does so any sooner. */
const NEW_MS = 600
const AGAIN_PX = 4
const AGAIN_BY_FINGER_PX = 24
const CONTROLS =
  'a[href], button, input, select, textarea, summary, label, [role=button], [role=link], [role=option], [role^=menuitem], [role=tab], [role=radio], [role=checkbox], [role=switch], [role=treeitem]'

const TEXT_FIELDS = 'input, textarea, [contenteditable]:not([contenteditable=false])'

/**
 * A double click acts once. Where its first half puts another control under the pointer (the next row moves up, a
 * question opens), the second half's click is dropped before React sees it. So is one beside a dialog that has just
 * opened, which would close it. Nor does the second half mark a word of what has opened under the pointer.
 *
 * A click is dropped, too, when the control that the pointer rested on has moved away by itself, and another one has just
 * come under it, such as when a late answer pushes the rows down. When in doubt, the click counts.
 *
 * A control is known by its element, so what shows one thing after another in the same place needs that thing's id as
 * its `key`. A button that stays and changes its meaning needs `isFirstClick`. Returns a stop function.
 */
export function guardDoubleClicks(): () => void {
  let first: { readonly control: Element; readonly x: number; readonly y: number; readonly at: number } | null = null
  /** The pointer is where the first half was, but over something else. */
  let isElsewhere = false
  let isSecondHalf = false
  let rest = { x: 0, y: 0 }
  /** Since the last press. What was dropped may come late to where the pointer rests, and is what people wait for. */
  let hasDragged = false
  /** What lies under the pointer, also when it came there by itself. */
  let under: { readonly control: Element | null; readonly since: number } | null = null
  /** What the mouse or pen has come to rest on since the last press, key or scroll. */
  let pointed: Pointed | null = null
  /** The control that the last press was meant for, if it hit another one. */
  let missed: Element | null = null

  const forget = () => {
    pointed = null
  }
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key !== 'Alt' && key !== 'Meta') forget() // With those, people only come from another window.
  }
  const onScroll = ({ target }: Event) => {
    if (pointed && target instanceof Node && target.contains(pointed.control)) forget()
  }
  const onPointerOver = ({ target, timeStamp: since }: PointerEvent) => {
    const control = target instanceof Element ? controlAt(target) : null
    if (control !== under?.control) under = { control, since }
  }
  const onPointerMove = ({ target, clientX: x, clientY: y, buttons }: PointerEvent) => {
    if (Math.hypot(x - rest.x, y - rest.y) <= AGAIN_PX) return
    rest = { x, y }
    // A hand can also slip a little while it presses.
    if (buttons !== 0 && first && Math.hypot(x - first.x, y - first.y) > AGAIN_BY_FINGER_PX) hasDragged = true
    const control = buttons === 0 && !hasDragged && target instanceof Element ? controlAt(target) : null
    // What takes the place of the control that was pressed last is what people wait for.
    pointed = control && control !== first?.control ? pointedAt(control) : null
  }
  const onPointerDown = ({ target, clientX: x, clientY: y, timeStamp: at, pointerType }: PointerEvent) => {
    const control = target instanceof Element ? controlAt(target) : null
    const isAtRest = pointerType !== 'touch' && Math.hypot(x - rest.x, y - rest.y) <= AGAIN_PX
    const isNew = under && at - under.since < NEW_MS
    missed = isAtRest && isNew && control && pointed && hasGivenWay(pointed, control) ? pointed.control : null
    rest = { x, y }
    hasDragged = false
    forget()
    const reachPx = pointerType === 'touch' ? AGAIN_BY_FINGER_PX : AGAIN_PX
    const isAgain = first && at - first.at < AGAIN_MS && Math.hypot(x - first.x, y - first.y) <= reachPx
    isElsewhere = Boolean(isAgain && control !== first?.control)
    isSecondHalf = isElsewhere && control !== null
    if (missed) first = { control: missed, x, y, at }
    else if (!isElsewhere) first = control && { control, x, y, at }
  }
  const onMouseDown = (event: MouseEvent) => {
    const isInField = event.target instanceof Element && event.target.closest(TEXT_FIELDS)
    if ((missed || (isElsewhere && event.detail > 1)) && !isInField) event.preventDefault()
  }
  const onClick = (event: MouseEvent) => {
    // The system counts the clicks of a double click. One with the keyboard, or by the code, has no count.
    const isDropped = missed ? event.detail > 0 : isSecondHalf && event.detail > 1
    if (!isDropped) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  // The browser sends `pointerover` for what came under a resting pointer only with the frame after that.
  const frames = new MutationObserver(() => requestAnimationFrame(() => requestAnimationFrame(() => {})))
  frames.observe(document, { childList: true, subtree: true })

  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  window.addEventListener('keydown', onKeyDown, options)
  window.addEventListener('scroll', onScroll, options)
  window.addEventListener('pointerover', onPointerOver, options)
  window.addEventListener('pointermove', onPointerMove, options)
  window.addEventListener('pointerdown', onPointerDown, options)
  window.addEventListener('mousedown', onMouseDown, options)
  window.addEventListener('click', onClick, options)
  window.addEventListener('dblclick', onClick, options)
  return () => {
    frames.disconnect()
    listening.abort()
  }
}

/** The space around a dialog's box belongs to the dialog itself, and closes it. */
export function controlAt(target: Element): Element | null {
  return target instanceof HTMLDialogElement ? target : target.closest(CONTROLS)
}

type Pointed = { readonly control: Element; readonly otherRows: readonly Element[]; readonly place: DOMRect }

function pointedAt(control: Element): Pointed {
  const row = control.closest('li')
  const otherRows = [...(row?.parentElement?.children ?? [])].filter((other) => other !== row)
  return { control, otherRows, place: control.getBoundingClientRect() }
}

/** Whether the control has moved, or is gone and another row has taken its place. A new row may be its own, mounted anew. */
function hasGivenWay({ control, otherRows, place }: Pointed, other: Element): boolean {
  if (control === other) return false
  const now = control.getBoundingClientRect()
  const isGone = now.width === 0 // Removed or hidden.
  if (isGone) return otherRows.some((row) => row.contains(other))
  return Math.hypot(now.x - place.x, now.y - place.y) > AGAIN_PX
}
