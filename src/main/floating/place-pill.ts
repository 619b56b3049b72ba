import type { Rectangle } from 'electron'
import { PILL_INSET } from '../../bridge/recorder/pill-size'

const PILL_HEIGHT = 40 + 2 * PILL_INSET
const DEFAULT_MARGIN = 8

/** The window's top right corner, which stays put while the capsule grows and shrinks. */
export type PillAnchor = { readonly right: number; readonly top: number }

/** The pill's window for a capsule of this width: on the screen that holds most of it, else at the default spot. */
export function placePill(
  anchor: PillAnchor | null,
  capsuleWidth: number,
  workAreas: readonly Rectangle[],
  primary: Rectangle,
): Rectangle {
  const width = Math.round(capsuleWidth) + 2 * PILL_INSET
  const boundsAt = ({ right, top }: PillAnchor) => ({ x: right - width, y: top, width, height: PILL_HEIGHT })
  const atDefault = boundsAt({ right: primary.x + primary.width - DEFAULT_MARGIN, top: primary.y + DEFAULT_MARGIN })
  const wanted = anchor ? boundsAt(anchor) : atDefault
  const [home] = workAreas
    .filter((area) => sharedArea(area, wanted) > 0)
    .sort((a, b) => sharedArea(b, wanted) - sharedArea(a, wanted))
  return home ? keepInside(wanted, home) : keepInside(atDefault, primary)
}

function sharedArea(a: Rectangle, b: Rectangle): number {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y)
  return Math.max(0, width) * Math.max(0, height)
}

function keepInside(bounds: Rectangle, area: Rectangle): Rectangle {
  return {
    ...bounds,
    x: Math.max(area.x, Math.min(bounds.x, area.x + area.width - bounds.width)),
    y: Math.max(area.y, Math.min(bounds.y, area.y + area.height - bounds.height)),
  }
}
