import type { ScrollPlace } from '../../shared/controls/use-virtual-items'

/** Two places that are nearer than this are the same one: browsers round. */
export const SAME_PLACE_PX = 1

/** Whether a list moved because it or its window changed size, and the place that it had scrolled to is gone. */
export function clampedByLayout(list: ScrollPlace, own: ScrollPlace): boolean {
  const end = Math.max(0, list.scrollHeight - list.clientHeight)
  const hasChanged = list.scrollHeight !== own.scrollHeight || list.clientHeight !== own.clientHeight
  return hasChanged && Math.abs(list.scrollTop - end) <= SAME_PLACE_PX && own.scrollTop > end + SAME_PLACE_PX
}
