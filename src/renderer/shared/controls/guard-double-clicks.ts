const AGAIN_MS = 500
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
 * A control is known by its element, so what shows one thing after another in the same place needs that thing's id as
 * its `key`. A button that stays and changes its meaning needs `isFirstClick`. Returns a stop function.
 */
export function guardDoubleClicks(): () => void {
  let first: { readonly control: Element; readonly x: number; readonly y: number; readonly at: number } | null = null
  /** The pointer is where the first half was, but over something else. */
  let isElsewhere = false
  let isSecondHalf = false

  const onPointerDown = ({ target, clientX: x, clientY: y, timeStamp: at, pointerType }: PointerEvent) => {
    const control = target instanceof Element ? controlAt(target) : null
    const reachPx = pointerType === 'touch' ? AGAIN_BY_FINGER_PX : AGAIN_PX
    const isAgain = first && at - first.at < AGAIN_MS && Math.hypot(x - first.x, y - first.y) <= reachPx
    isElsewhere = Boolean(isAgain && control !== first?.control)
    isSecondHalf = isElsewhere && control !== null
    if (first && isElsewhere)
      first = { ...first, at } // A third click is as little meant for it as the second.
    else first = control && { control, x, y, at }
  }
  const onMouseDown = (event: MouseEvent) => {
    const isInField = event.target instanceof Element && event.target.closest(TEXT_FIELDS)
    if (isElsewhere && event.detail > 1 && !isInField) event.preventDefault()
  }
  const onClick = (event: MouseEvent) => {
    // The system counts the clicks of a double click. One with the keyboard, or by the code, has no count.
    if (!isSecondHalf || event.detail < 2) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  window.addEventListener('pointerdown', onPointerDown, options)
  window.addEventListener('mousedown', onMouseDown, options)
  window.addEventListener('click', onClick, options)
  return () => listening.abort()
}

/** The space around a dialog's box belongs to the dialog itself, and closes it. */
export function controlAt(target: Element): Element | null {
  return target instanceof HTMLDialogElement ? target : target.closest(CONTROLS)
}
