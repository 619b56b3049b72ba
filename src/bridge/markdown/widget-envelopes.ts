import { isLowerCaseUuid } from '../is-uuid'

const ENVELOPE = /^<!-- vemra:widget:(\S+) -->$/
const INDENTED = /^(?: {4}| {0,3}\t)/
const OPENING_FENCE = /^ {0,3}(`{3,}(?=[^`]*$)|~{3,})/
const CLOSING_FENCE = /^ {0,3}(`+|~+)[ \t\r]*$/
/** A heading, a heading's underline, a rule or a comment: the next line can't continue it. */
const ONE_LINE_BLOCK = /^ {0,3}(?:#{1,6}(?:\s|$)|[-=*_][-=*_\s]*$|<!--)/
const TABLE_DELIMITER_ROW = /^(?=.*\|)(?=.*-)[-|:\s]+$/

export type ScannedLine = { readonly line: string; readonly widgetId: string | null }
export type BodySegment =
  { readonly type: 'markdown'; readonly text: string } | { readonly type: 'widget'; readonly widgetId: string }

/** The line that stands for a widget in a document's text. */
export function buildWidgetEnvelope(widgetId: string): string {
  if (!isLowerCaseUuid(widgetId)) throw new RangeError('buildWidgetEnvelope: widgetId is not a lowercase uuid')
  return `<!-- vemra:widget:${widgetId} -->`
}

/** Accepts nothing but a UUID, since the id ends up in markup and in addresses. */
export function parseWidgetEnvelopeLine(line: unknown): string | null {
  const widgetId = typeof line === 'string' ? ENVELOPE.exec(line.trim())?.[1] : null
  return isLowerCaseUuid(widgetId) ? widgetId : null
}

/** Every line of the text, with the widget it stands for. An envelope inside fenced or indented code is just code. */
export function* scanWidgetLines(markdown: string): Generator<ScannedLine> {
  let openFence: string | null = null
  // An indented line is code unless it continues a paragraph.
  let openBlock: 'paragraph' | 'table' | null = null

  for (const line of markdown.split('\n')) {
    if (openFence !== null) {
      if (CLOSING_FENCE.exec(line)?.[1]?.startsWith(openFence)) openFence = null
      yield { line, widgetId: null }
    } else if (INDENTED.test(line) && openBlock !== 'paragraph') {
      openBlock = null
      yield { line, widgetId: null }
    } else {
      openFence = OPENING_FENCE.exec(line)?.[1] ?? null
      if (openFence !== null || line.trim() === '') openBlock = null
      else if (openBlock === 'table' || TABLE_DELIMITER_ROW.test(line)) openBlock = 'table'
      else openBlock = ONE_LINE_BLOCK.test(line) ? null : 'paragraph'
      yield { line, widgetId: parseWidgetEnvelopeLine(line) }
    }
  }
}

/** The text between the widgets, and the widgets. Blank text between them is left out. */
export function splitMarkdownByWidgetEnvelopes(markdown: string): BodySegment[] {
  const segments: BodySegment[] = []
  let lines: string[] = []

  function endText() {
    const text = lines.join('\n')
    if (text.trim() !== '') segments.push({ type: 'markdown', text })
    lines = []
  }

  for (const { line, widgetId } of scanWidgetLines(markdown)) {
    if (widgetId === null) {
      lines.push(line)
    } else {
      endText()
      segments.push({ type: 'widget', widgetId })
    }
  }
  endText()
  return segments
}
