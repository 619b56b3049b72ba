import {
  CHART_AXIS_FONT_SIZE,
  CHART_AXIS_GLYPH_ASPECT,
  VALUE_AXIS_PAD,
  VALUE_AXIS_TICK_MARGIN,
  VALUE_AXIS_TICK_SIZE,
  VALUE_AXIS_WIDTH_MAX,
  VALUE_AXIS_WIDTH_MIN,
} from './chart-constants'

/**
 * Widths are estimated and never measured, so that the layout of a chart follows from its texts and numbers alone.
 */

/** In em. The first row that matches counts. */
const CHARACTER_WIDTHS: readonly (readonly [RegExp, number])[] = [
  [/[ .,:;'`]/, 0.32],
  [/[ijltIfr|!()[\]-]/, 0.4],
  [/[mwMW@%]/, 0.92],
  [/[\d$]/, 0.65],
  [/[A-Z]/, 0.75],
]
const OTHER_CHARACTER_WIDTH = 0.6
const ELLIPSIS = '…'

/** In px. */
export function estimateChartTextWidth(text: string, fontSize: number = CHART_AXIS_FONT_SIZE): number {
  let width = 0
  for (const character of text) width += characterWidth(character)
  return width * fontSize
}

const widthByCharacter = new Map<string, number>()

function characterWidth(character: string): number {
  const known = widthByCharacter.get(character)
  if (known !== undefined) return known
  const width = CHARACTER_WIDTHS.find(([shape]) => shape.test(character))?.[1] ?? OTHER_CHARACTER_WIDTH
  if (character.length === 1) widthByCharacter.set(character, width)
  return width
}

/** The text, or its longest start that fits the width. */
export function ellipsizeChartText(text: string, maxWidth: number): string {
  if (estimateChartTextWidth(text) <= maxWidth) return text
  const budget = maxWidth - estimateChartTextWidth(ELLIPSIS)
  let kept = ''
  let width = 0
  for (const character of text) {
    width += estimateChartTextWidth(character)
    if (width > budget) break
    kept += character
  }
  return kept.trimEnd() + ELLIPSIS
}

/** The words of a text on lines of this width. What has no room ends in an ellipsis: a long word, and the last line. */
export function wrapChartText(text: string, maxWidth: number, maxLines: number): readonly string[] {
  const lines: string[] = []
  for (const word of text.trim().split(/\s+/)) {
    const last = lines.at(-1)
    const joined = last === undefined ? word : `${last} ${word}`
    if (last !== undefined && (lines.length === maxLines || estimateChartTextWidth(joined) <= maxWidth)) {
      lines[lines.length - 1] = joined
    } else lines.push(word)
  }
  return lines.map((line) => ellipsizeChartText(line, maxWidth))
}

/** A category's label under a slot of this width. A slot of 0 hasn't been measured, and shortens nothing. */
export function truncateAxisLabel(label: string, slotWidth: number): string {
  if (slotWidth <= 0) return label
  const glyph = CHART_AXIS_FONT_SIZE * CHART_AXIS_GLYPH_ASPECT
  const fits = Math.floor((slotWidth - glyph) / glyph)
  if (label.length <= fits) return label
  if (fits < 2) return ELLIPSIS
  // The cut can go through an emoji. Half of one is no character.
  const start = label.slice(0, fits - 1).replace(/[\uD800-\uDBFF]$/, '')
  return start.trimEnd() + ELLIPSIS
}

/** The room for one label of a category axis. */
export function chartAxisSlotWidth(axisWidth: number, labelCount: number): number {
  return labelCount > 0 ? axisWidth / labelCount : 0
}

export function valueAxisWidth(labels: readonly string[]): number {
  const widest = Math.max(0, ...labels.map((label) => estimateChartTextWidth(label)))
  const width = Math.ceil(widest + VALUE_AXIS_PAD + VALUE_AXIS_TICK_SIZE + VALUE_AXIS_TICK_MARGIN)
  return Math.min(VALUE_AXIS_WIDTH_MAX, Math.max(VALUE_AXIS_WIDTH_MIN, width))
}

export function valueAxisTextBudget(axisWidth: number): number {
  return axisWidth - VALUE_AXIS_TICK_SIZE - VALUE_AXIS_TICK_MARGIN
}
