import { isLowerCaseUuid } from '../is-uuid'

const ENVELOPE = /^<!-- vemra:widget:(\S+) -->$/
const INDENTED = /^(?: {4}| {0,3}\t)/
const OPENING_FENCE = /^ {0,3}(`{3,}(?=[^`]*$)|~{3,})/
const CLOSING_FENCE = /^ {0,3}(`+|~+)[ \t\r]*$/
/** A heading, a heading's underline, a rule or a comment: the next line can't continue it. */
const ONE_LINE_BLOCK = /^ {0,3}(?:#{1,6}(?:\s|$)|[-=*_][-=*_\s]*$|<!--)/
const TABLE_DELIMITER_ROW = /^(?=.*\|)(?=.*-)[-|:\s]+$/
const QUOTE_MARKERS = /^(?: {0,3}> ?)+/
const RULE = /^ {0,3}([-*_])(?:[ \t]*\1){2,}[ \t\r]*$/
/** A marker with five blanks or more behind it begins an item of indented code. */
const LIST_MARKER = /^ {0,3}(?:[-+*]|\d{1,9}[.)])(?: {1,4}(?=\S)| |\r?$)/

/** Markers beyond these are text: reading ever more of them takes ever longer. */
const MAX_MARKERS_IN_LINE = 50

export type ScannedLine = {
  readonly line: string
  readonly widgetId: string | null
  /** Where the text of the list item around the line begins. */
  readonly start: number
}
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

/**
 * Every line of the text, with the widget it stands for. An envelope inside fenced or indented code is just code. One in
 * a list or a quote is a widget, whatever markers stand before it.
 */
export function* scanWidgetLines(markdown: string): Generator<ScannedLine> {
  const textOf = createContainerReader()
  let openFence: string | null = null
  // An indented line is code unless it continues a paragraph.
  let openBlock: 'paragraph' | 'table' | null = null

  for (const line of markdown.split('\n')) {
    const { text, start, isNewContainer } = textOf(line, openFence !== null)
    if (isNewContainer) [openFence, openBlock] = [null, null]
    if (openFence !== null) {
      if (CLOSING_FENCE.exec(text)?.[1]?.startsWith(openFence)) openFence = null
      yield { line, start, widgetId: null }
    } else if (INDENTED.test(text) && openBlock !== 'paragraph') {
      openBlock = null
      yield { line, start, widgetId: null }
    } else {
      openFence = OPENING_FENCE.exec(text)?.[1] ?? null
      if (openFence !== null || text.trim() === '') openBlock = null
      else if (openBlock === 'table' || TABLE_DELIMITER_ROW.test(text)) openBlock = 'table'
      else openBlock = ONE_LINE_BLOCK.test(text) ? null : 'paragraph'
      yield { line, start, widgetId: parseWidgetEnvelopeLine(text) }
    }
  }
}

/** Gives each line's own text, without the markers and the indentation of the quotes and list items around it. */
function createContainerReader() {
  let wasQuoted = false
  /** Where the text of each open list item begins, outermost first. */
  let items: number[] = []

  return function read(line: string, isInFence: boolean) {
    const markers = QUOTE_MARKERS.exec(line)?.[0] ?? ''
    const isQuoted = markers !== ''
    const isOtherQuote = isQuoted !== wasQuoted && !(isInFence && !wasQuoted)
    let text = isInFence && !wasQuoted ? line : line.slice(markers.length)
    if (isOtherQuote) {
      wasQuoted = isQuoted
      items = []
    }

    const indent = text.search(/[^ ]|$/)
    const open = text.trim() === '' ? items : items.filter((start) => start <= indent)
    const hasLeftItem = open.length < items.length
    items = open
    text = text.slice(Math.min(indent, items.at(-1) ?? 0))

    const outer = items.length
    const mayBegin = !isInFence || hasLeftItem
    for (let marker = mayBegin && markerOf(text); marker; marker = markerOf(text)) {
      items.push((items.at(-1) ?? 0) + marker.length)
      text = text.slice(marker.length)
      if (items.length - outer === MAX_MARKERS_IN_LINE) break
    }
    const isNewItem = items.length > outer
    return { text, start: items.at(-1) ?? 0, isNewContainer: isOtherQuote || isNewItem || (hasLeftItem && isInFence) }
  }
}

const markerOf = (text: string) => (RULE.test(text) ? null : (LIST_MARKER.exec(text)?.[0] ?? null))

/**
 * The widgets that `saved` has and `stored` lacks, or null if the texts differ in anything else. The blank lines around
 * those widgets don't count.
 */
export function missingWidgets(stored: string, saved: string): ReadonlySet<string> | null {
  const missing = new Set<string>()
  if (stored === saved) return missing
  for (const { widgetId } of scanWidgetLines(saved)) if (widgetId && !stored.includes(widgetId)) missing.add(widgetId)
  if (missing.size === 0) return null
  const linesOf = (text: string) =>
    [...scanWidgetLines(text)]
      .filter(({ line, widgetId }) => (widgetId === null ? line.trim() !== '' : !missing.has(widgetId)))
      .map(({ line }) => line)
      .join('\n')
  return linesOf(stored) === linesOf(saved) ? missing : null
}

/**
 * The text between the widgets, and the widgets. Blank text between them is left out. What follows a widget in a list item
 * loses the item's indentation: in a text of its own, that would make it code.
 */
export function splitMarkdownByWidgetEnvelopes(markdown: string): BodySegment[] {
  const segments: BodySegment[] = []
  let lines: string[] = []
  let indentation = 0

  function endText() {
    const text = lines.join('\n')
    if (text.trim() !== '') segments.push({ type: 'markdown', text })
    lines = []
  }

  for (const { line, start, widgetId } of scanWidgetLines(markdown)) {
    if (widgetId === null) {
      if (line.trim() !== '') indentation = Math.min(indentation, line.search(/[^ ]/))
      lines.push(line.slice(Math.min(indentation, line.search(/[^ ]|$/))))
    } else {
      endText()
      segments.push({ type: 'widget', widgetId })
      indentation = start
    }
  }
  endText()
  return segments
}
