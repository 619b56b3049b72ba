/** The geometry of anchored panels. All lengths are pixels of the viewport. */

export const VIEWPORT_PADDING = 8
export const ANCHOR_GAP = 4
const AVOID_GAP = 12

type Spot = { readonly top: number; readonly left: number }
type Size = { readonly width: number; readonly height: number }
export type Rect = Spot & Size

const bottomOf = (rect: Rect) => rect.top + rect.height
const rightOf = (rect: Rect) => rect.left + rect.width

/** Moves the rectangle into the bounds, and shrinks it where it is larger. */
export function clampIntoBounds(rect: Rect, bounds: Rect): Rect {
  const width = Math.min(rect.width, bounds.width)
  const height = Math.min(rect.height, bounds.height)
  return {
    top: Math.max(bounds.top, Math.min(rect.top, bottomOf(bounds) - height)),
    left: Math.max(bounds.left, Math.min(rect.left, rightOf(bounds) - width)),
    width,
    height,
  }
}

interface CollisionInput {
  readonly panelSize: Size
  readonly safeBounds: Rect
  readonly avoid: readonly Rect[]
  readonly preferred?: Spot
}

/** The first spot clear of all to avoid: the preferred one, one beside an obstacle, or a corner of the bounds. */
export function placePanelCollisionAware({ panelSize, safeBounds, avoid, preferred }: CollisionInput): Spot {
  const size = {
    width: Math.min(panelSize.width, safeBounds.width),
    height: Math.min(panelSize.height, safeBounds.height),
  }
  const clamp = ({ top, left }: Spot) => clampIntoBounds({ top, left, ...size }, safeBounds)
  const corners = [safeBounds.top, bottomOf(safeBounds)].flatMap((top) =>
    [safeBounds.left, rightOf(safeBounds)].map((left) => ({ top, left })),
  )
  const candidates = [
    ...(preferred ? [preferred] : []),
    ...avoid.flatMap((obstacle) => spotsAround(obstacle, size, preferred ?? obstacle)),
    ...corners,
  ]
  const clear = candidates.map(clamp).find((rect) => !avoid.some((obstacle) => overlap(rect, obstacle)))
  const { top, left } = clear ?? clamp(preferred ?? safeBounds)
  return { top, left }
}

function spotsAround(obstacle: Rect, size: Size, preferred: Spot): Spot[] {
  const below = bottomOf(obstacle) + AVOID_GAP
  const above = obstacle.top - size.height - AVOID_GAP
  const after = rightOf(obstacle) + AVOID_GAP
  const before = obstacle.left - size.width - AVOID_GAP
  return [
    { top: below, left: preferred.left },
    { top: above, left: preferred.left },
    { top: preferred.top, left: after },
    { top: preferred.top, left: before },
    { top: below, left: after },
    { top: below, left: before },
    { top: above, left: after },
    { top: above, left: before },
  ]
}

/** Touching edges don't count. */
function overlap(a: Rect, b: Rect): boolean {
  return a.left < rightOf(b) && b.left < rightOf(a) && a.top < bottomOf(b) && b.top < bottomOf(a)
}

interface FitInput {
  readonly anchor: Rect
  readonly panelHeight: number
  readonly safeBounds: Rect
  readonly gap?: number
  /** The height the panel may grow to. With one, the roomier side wins even if the panel fits below for now. */
  readonly ceiling?: number
}

/** Puts the panel above or below its anchor, and shortens it rather than let it cover the anchor. */
export function fitPanelToAnchorSide({ anchor, panelHeight, safeBounds, gap = 0, ceiling }: FitInput) {
  const topBelow = Math.max(bottomOf(anchor) + gap, safeBounds.top)
  const bottomAbove = Math.min(anchor.top, bottomOf(safeBounds)) - gap
  const roomBelow = Math.max(0, bottomOf(safeBounds) - topBelow)
  const roomAbove = Math.max(0, bottomAbove - safeBounds.top)
  const wanted = Math.max(0, Math.min(panelHeight, ceiling ?? panelHeight, safeBounds.height))

  if (roomAbove > roomBelow && (ceiling !== undefined || wanted > roomBelow)) {
    const height = Math.min(wanted, roomAbove)
    return { top: bottomAbove - height, height, side: 'above' } as const
  }
  return { top: topBelow, height: Math.min(wanted, roomBelow), side: 'below' } as const
}
