import { parseWidgetEnvelopeLine } from '../../../bridge/markdown/widget-envelopes'

/**
 * How every editor parses a text, as the server does. With markup off, nothing pasted can inject any, and a widget's
 * envelope reaches its block rule as plain text.
 */
export const DOCUMENT_MARKDOWN_OPTIONS = { html: false, linkify: false, breaks: false } as const

export const WIDGET_ENVELOPE_TOKEN = 'widget_envelope'

/** What the rule uses of markdown-it's block state. */
type BlockState = {
  readonly src: string
  /** For each line: where it begins, where it ends, and how long its indentation is. */
  readonly bMarks: readonly number[]
  readonly eMarks: readonly number[]
  readonly tShift: readonly number[]
  line: number
  push(type: string, tag: string, nesting: 0): { meta: unknown; map: [number, number] | null }
}

/** Turns an envelope line into a token whose `meta` holds `widgetId`. Register it right before the paragraph rule. */
export function widgetEnvelopeBlockRule(state: BlockState, startLine: number, _endLine: number, silent: boolean) {
  const textStart = (state.bMarks[startLine] ?? 0) + (state.tShift[startLine] ?? 0)
  const widgetId = parseWidgetEnvelopeLine(state.src.slice(textStart, state.eMarks[startLine]))
  if (widgetId === null) return false
  if (silent) return true

  const token = state.push(WIDGET_ENVELOPE_TOKEN, '', 0)
  token.meta = { widgetId }
  token.map = [startLine, startLine + 1]
  state.line = startLine + 1
  return true
}
