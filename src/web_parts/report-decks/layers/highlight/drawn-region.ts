import { rectArea, rectIntersection, type SlideRect } from '../../slide-rect'
import { DRAWN_REGION_IMAGE_REFUSAL } from './highlight-copy'
import { type HighlightTarget, highlightTargetKey } from './highlight-target'

/** The share of a box that counts as nearly all of it. */
const MOSTLY_COVERED = 0.6
/** Boxes that differ by less than this share are equally likely to be meant. */
const AREA_TIE_RATIO = 0.1

export interface ImageRegion {
  readonly slideIndex: number
  readonly boundingBox: SlideRect
}

export interface ScoredTarget {
  readonly target: HighlightTarget
  readonly area: number
  /** From 0 to 1. */
  readonly coverageOfTarget: number
}

export type DrawnRegionOutcome =
  | { readonly kind: 'capture'; readonly target: HighlightTarget }
  /** The smallest first. */
  | { readonly kind: 'choices'; readonly targets: readonly HighlightTarget[] }
  | { readonly kind: 'image_refusal'; readonly message: string }
  | { readonly kind: 'dismiss' }

interface DrawnRegion {
  readonly rect: SlideRect
  readonly slideIndex: number
  readonly targets: readonly HighlightTarget[]
  readonly imageRegions?: readonly ImageRegion[]
}

/** What somebody means who draws around this part of a slide. */
export function resolveDrawnRegion(region: DrawnRegion): DrawnRegionOutcome {
  const { rect, slideIndex, targets, imageRegions = [] } = region
  if (rectArea(rect) <= 0) return { kind: 'dismiss' }
  const picked = pickBySmallestMostlyCovered(scoreTargets(rect, targets, slideIndex))
  const [target] = picked
  if (target) return picked.length === 1 ? { kind: 'capture', target } : { kind: 'choices', targets: picked }
  const pictures = imageRegions.filter((image) => image.slideIndex === slideIndex)
  return pictures.some(({ boundingBox }) => meansPicture(rect, boundingBox))
    ? { kind: 'image_refusal', message: DRAWN_REGION_IMAGE_REFUSAL }
    : { kind: 'dismiss' }
}

function scoreTargets(
  rect: SlideRect,
  targets: readonly HighlightTarget[],
  slideIndex: number,
): readonly ScoredTarget[] {
  if (rectArea(rect) <= 0) return []
  return targets.flatMap((target) => {
    const area = rectArea(target.boundingBox)
    const covered = target.slideIndex === slideIndex && area > 0 && rectIntersection(rect, target.boundingBox)
    return covered ? [{ target, area, coverageOfTarget: rectArea(covered) / area }] : []
  })
}

/** The smallest of the targets that are mostly covered, or else of all that are touched, with those of its size. */
function pickBySmallestMostlyCovered(scored: readonly ScoredTarget[]): readonly HighlightTarget[] {
  const mostlyCovered = scored.filter(({ coverageOfTarget }) => coverageOfTarget >= MOSTLY_COVERED)
  const pool = mostlyCovered.length > 0 ? mostlyCovered : scored
  const smallest = pool.reduce((area, scoredTarget) => Math.min(area, scoredTarget.area), Number.POSITIVE_INFINITY)
  const tied = pool.filter(({ area }) => area <= smallest * (1 + AREA_TIE_RATIO))
  const byKey = new Map(tied.map((scoredTarget) => [highlightTargetKey(scoredTarget.target), scoredTarget]))
  return [...byKey.values()].sort((one, other) => one.area - other.area).map(({ target }) => target)
}

function meansPicture(rect: SlideRect, picture: SlideRect): boolean {
  const shared = rectIntersection(rect, picture)
  if (!shared) return false
  const area = rectArea(shared)
  return area / rectArea(picture) >= MOSTLY_COVERED || area / rectArea(rect) >= MOSTLY_COVERED
}
