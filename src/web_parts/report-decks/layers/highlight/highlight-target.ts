import type { SlideRect } from '../../slide-rect'

/** A value on a slide that can become a spot. */
export interface HighlightTarget {
  /** The deck's element that prints it. */
  readonly objectId: string
  readonly slideIndex: number
  readonly boundingBox: SlideRect
  readonly text: string
  /** "fixed_text" for a value that stays as it is unless somebody binds it. */
  readonly defaultDisposition: string
  /** The value is one cell of a table. */
  readonly cellLocation?: { readonly rowIndex: number; readonly columnIndex: number }
  /** The value is one line of the element's text, or with "figure" one figure of that line. */
  readonly subRun?: { readonly kind: string; readonly lineIndex: number; readonly figureIndex?: number }
}

export function highlightTargetKey({ objectId, cellLocation, subRun }: HighlightTarget): string {
  if (cellLocation) return `${cellLocation.rowIndex}:${cellLocation.columnIndex}:${objectId}`
  if (!subRun) return objectId
  const line = `${objectId}#L${subRun.lineIndex}`
  return subRun.kind === 'figure' ? `${line}F${subRun.figureIndex ?? 0}` : line
}
