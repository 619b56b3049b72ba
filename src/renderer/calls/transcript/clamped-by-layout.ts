import type { ScrollPlace } from '../../shared/layout/use-virtual-items'

/** Scroll positions closer than this are equal: browsers round them. */
export const SAME_PLACE_PX = 1

/** Whether the browser clamped the scroll position after a resize, as opposed to the person scrolling. */
export function clampedByLayout(list: ScrollPlace, own: ScrollPlace): boolean {
  const end = Math.max(0, list.scrollHeight - list.clientHeight)
  const hasChanged = list.scrollHeight !== own.scrollHeight || list.clientHeight !== own.clientHeight
  return hasChanged && Math.abs(list.scrollTop - end) <= SAME_PLACE_PX && own.scrollTop > end + SAME_PLACE_PX
}
