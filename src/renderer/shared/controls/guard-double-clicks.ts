const AGAIN_MS = 500
const AGAIN_PX = 4
const CONTROLS =
  'a[href], button, input, select, textarea, summary, label, [role=button], [role=link], [role=option], [role^=menuitem], [role=tab], [role=radio], [role=checkbox], [role=switch], [role=treeitem]'

/**
 * A double click acts once. Where its first half puts another control under the pointer (the next row moves up, a
 * question opens), the second half's click is dropped before React sees it. So is one beside a dialog that has just
 * opened, which would close it. A control is known by its element, so what shows one thing after another in the same
 * place needs that thing's id as its `key`. A button that stays and changes its meaning needs `isFirstClick`. Returns a
 * stop function.
 */
export function guardDoubleClicks(): () => void {
  let first: { readonly control: Element; readonly x: number; readonly y: number; readonly at: number } | null = null
  let isSecondHalf = false

  const onPointerDown = ({ target, clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
    const control = target instanceof Element ? controlAt(target) : null
    const isAgain = first && at - first.at < AGAIN_MS && Math.hypot(x - first.x, y - first.y) <= AGAIN_PX
    isSecondHalf = Boolean(isAgain && control && control !== first?.control)
    if (first && isSecondHalf)
      first = { ...first, at } // A third click is as little meant for it as the second.
    else first = control && { control, x, y, at }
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
  window.addEventListener('click', onClick, options)
  return () => listening.abort()
}

/** The space around a dialog's box belongs to the dialog itself, and closes it. */
export function controlAt(target: Element): Element | null {
  return target instanceof HTMLDialogElement ? target : target.closest(CONTROLS)
}
