import { type MouseEvent as ReactMouseEvent, useEffect, useEffectEvent, useRef } from 'react'
import { OPEN_ATTRIBUTE } from '../rows/row-parts'

const MOUSE_SLOP_PX = 4
const TOUCH_SLOP_PX = 10
/** A row's opener would otherwise open its panel and close it with one click. */
const EXEMPT_CONTROLS = `[${OPEN_ATTRIBUTE}], [data-row-open], [role="separator"]`
const FOCUSABLE = 'button, a[href], [tabindex]'

/**
 * Closes a panel on a click outside it, but not after a drag. Give the result to the panel as `onClickCapture`: React
 * then also reports the clicks in the panel's pop-ups, wherever in the document they are.
 */
export function useTaskPanelDismiss(subjectId: string, onClose: () => void) {
  const clickInside = useRef<Event | null>(null)
  const close = useEffectEvent(onClose)

  useEffect(() => {
    let press: { readonly x: number; readonly y: number; readonly slop: number } | null = null
    let timer: ReturnType<typeof setTimeout> | undefined

    function onPointerDown({ clientX: x, clientY: y, pointerType }: PointerEvent) {
      press = { x, y, slop: pointerType === 'touch' || pointerType === 'pen' ? TOUCH_SLOP_PX : MOUSE_SLOP_PX }
    }
    function onClick(click: MouseEvent) {
      const { target, detail, clientX, clientY } = click
      const from = detail > 0 ? press : null
      press = null
      if (from && Math.max(Math.abs(clientX - from.x), Math.abs(clientY - from.y)) > from.slop) return
      if (!(target instanceof Element) || target.closest(EXEMPT_CONTROLS)) return
      if (elementsOf(subjectId).some((element) => element.contains(target))) return
      // The document sees the click before the panel does.
      clearTimeout(timer)
      timer = setTimeout(() => clickInside.current !== click && close())
    }

    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    document.addEventListener('pointerdown', onPointerDown, options)
    document.addEventListener('click', onClick, options)
    return () => {
      listening.abort()
      clearTimeout(timer)
    }
  }, [subjectId])

  return ({ nativeEvent }: ReactMouseEvent) => {
    clickInside.current = nativeEvent
  }
}

/** Moves the focus to the task's row, if one that can take it is on the page. */
export function focusTaskRow(taskId: string) {
  for (const row of elementsOf(taskId)) {
    const inside = row.querySelector<HTMLElement>(`[${OPEN_ATTRIBUTE}]`) ?? row.querySelector<HTMLElement>(FOCUSABLE)
    const target = row.matches(FOCUSABLE) ? row : inside
    target?.focus({ preventScroll: true })
    if (target && document.activeElement === target) return
  }
}

function elementsOf(taskId: string): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>('[data-task-id]')].filter(
    ({ dataset }) => dataset.taskId === taskId,
  )
}
