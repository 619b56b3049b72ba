import { type RefObject, useLayoutEffect, useState } from 'react'
import { followWidth } from './use-measured-width'

/** Height by width of the charts that grow with their card. */
const PROPORTION = 0.28

/** The height of a chart that grows with its element, while `active`. */
export function useMockProportionHeight(
  element: RefObject<HTMLElement | null>,
  active: boolean,
  leastHeight: number,
): number {
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => (active ? followWidth(element.current, setWidth) : undefined), [element, active])
  return mockProportionHeight(width, leastHeight)
}

function mockProportionHeight(width: number, leastHeight: number): number {
  return Math.max(leastHeight, Math.round(width * PROPORTION))
}
