/** A printed figure, and where it stands once line ends are line feeds. */
export interface FigureSpan {
  readonly find: string
  readonly start: number
  readonly end: number
}

export interface TextRange {
  readonly start: number
  readonly end: number
}

// Each begins where a number begins, so that a long row of digits is read once.
const FIGURE_REGEXES: readonly RegExp[] = [
  /\p{Sc}\s?\d[\d,]*(?:\.\d+)?(?:\s?[kmb]\b)?/giu,
  /(?<![\d.,])\d[\d,]*(?:\.\d+)?\s?%/g,
  /(?<![\d.,])\d[\d,]*(?:\.\d+)?\s?[kmbx]\b/gi,
  /(?<![\d.,])\d{1,3}(?:,\d{3})+(?:\.\d+)?(?!\d)/g,
]
const LABELED_BARE_DECIMAL_LINE_RE = /^[^:]+:\s*(\d+\.\d+)$/
const VERSION_LINE = /^[^:]*\b(?:v|version|release|build)\b[^:]*:/i

/** Amounts, percentages and grouped or shortened numbers. A bare "1200" may be anything. */
export function findFigureSpans(text: string | undefined): readonly FigureSpan[] {
  if (!text) return []
  const normalised = normalizeLineEndings(text)
  const spans = coreFigureSpans(normalised)
  return [...spans, ...findLabeledBareDecimalSpans(normalised, spans)].sort((one, other) => one.start - other.start)
}

export function normalizeLineEndings(text: string): string {
  return text.replace(/\r\n?/g, '\n')
}

export function overlapsAny({ start, end }: TextRange, claimed: readonly TextRange[]): boolean {
  return claimed.some((range) => start < range.end && end > range.start)
}

/** Earlier patterns win. */
function coreFigureSpans(text: string): readonly FigureSpan[] {
  const spans: FigureSpan[] = []
  for (const pattern of FIGURE_REGEXES) {
    for (const { 0: find, index: start } of text.matchAll(pattern)) {
      const span = { find, start, end: start + find.length }
      if (!overlapsAny(span, spans)) spans.push(span)
    }
  }
  return spans
}

/** "Average position: 12.4" on a line of its own. */
function findLabeledBareDecimalSpans(text: string, claimed: readonly TextRange[]): readonly FigureSpan[] {
  const spans: FigureSpan[] = []
  let lineStart = 0
  for (const line of text.split('\n')) {
    const find = LABELED_BARE_DECIMAL_LINE_RE.exec(line.trim())?.[1]
    // In this order: in a long line without a colon, the version pattern would search from every "v" to the end.
    if (find && !VERSION_LINE.test(line)) {
      const start = lineStart + line.indexOf(find, Math.max(line.indexOf(':'), 0))
      const span = { find, start, end: start + find.length }
      if (!overlapsAny(span, claimed)) spans.push(span)
    }
    lineStart += line.length + 1
  }
  return spans
}
