import type { ToolOutcome } from '../../../bridge/answers/stream-piece'
import { cutText } from '../../../bridge/cut-text'
import { parseJson } from '../../../bridge/parse-json'

/** One line under an answer. */
const DETAIL_LIMIT = 160
const LIST_KEYS = ['data', 'result', 'items', 'results', 'rows']
const COUNT_KEYS = ['count', 'total']
const STATUS_WORD = /^[\w-]{1,20}$/
/** What a tool answers when the agent called it with the wrong arguments. The codes mean nothing to a person. */
const MALFORMED_CODES: readonly unknown[] = ['invalid_arguments', 'invalid_body', 'invalid_input']
const MALFORMED_DETAIL = 'the request was malformed'

type JsonObject = Readonly<Record<string, unknown>>

/** Tools answer in many shapes. This reduces a result to what one line can say; the result itself stays in main. */
export function classifyToolResult(content: string | null | undefined): ToolOutcome {
  if (!content) return { kind: 'running' }
  const result = parseJson(content)
  if (result === undefined) return { kind: 'used' }
  if (Array.isArray(result)) return { kind: 'count', count: result.length }
  if (!isObject(result)) return { kind: 'done' }

  if (result.ok === false || typeof result.error === 'string' || typeof result.reason === 'string') {
    return { kind: 'failed', detail: failureDetail(result) }
  }
  const count = findCount(result)
  if (count !== null) return { kind: 'count', count }
  const status = textOf(result.status)?.trim() ?? ''
  return STATUS_WORD.test(status) ? { kind: 'status', status: status.toLowerCase() } : { kind: 'done' }
}

function failureDetail(result: JsonObject): string | null {
  const code = textOf(result.error) ?? textOf(result.reason)
  const detail = textOf(result.message)?.trim() || (MALFORMED_CODES.includes(code) ? MALFORMED_DETAIL : code)
  if (!detail) return null
  return detail.length > DETAIL_LIMIT ? `${cutText(detail, DETAIL_LIMIT - 3)}…` : detail
}

function findCount(result: JsonObject): number | null {
  for (const key of [...LIST_KEYS, ...COUNT_KEYS]) {
    const value = result[key]
    if (Array.isArray(value)) return value.length
    if (COUNT_KEYS.includes(key) && typeof value === 'number' && Number.isFinite(value)) return value
  }
  return null
}

function isObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null
}

function textOf(value: unknown): string | null {
  return typeof value === 'string' ? value : null
}
