import { z } from 'zod'

/** The mark of a payload that the server has cut short. */
const CUT_MARK = /(?:…|\.{3})$/

/** One step of a run. */
export const runEventSchema = z.object({
  /** Rises with each step of a run. */
  id: z.number(),
  type: z.string(),
  /** JSON text, possibly cut short. */
  payload: z.string().nullish(),
  ts: z.string(),
  /** On an "error": it only marks that the server has dropped steps. */
  overflow: z.boolean().optional(),
  dropped: z.number().optional(),
})

export type RunEvent = Readonly<z.infer<typeof runEventSchema>>
export type Payload = Readonly<Record<string, unknown>>

/** The payload's fields, or null when it is no JSON object. */
export function parsePayload(payload: unknown): Payload | null {
  if (typeof payload !== 'string') return null
  try {
    const value: unknown = JSON.parse(payload.replace(CUT_MARK, ''))
    return typeof value === 'object' && value !== null ? { ...value } : null
  } catch {
    return null
  }
}

/** A field's text, trimmed. Null when it is empty or no text. */
export function textIn(payload: Payload | null, field: string): string | null {
  const value = payload?.[field]
  return (typeof value === 'string' && value.trim()) || null
}

/** Null unless the step is the marker for dropped steps. */
export function overflowDroppedCount(event: RunEvent): number | null {
  if (event.type !== 'error') return null
  const marker = event.overflow ? event : parsePayload(event.payload)
  if (marker?.overflow !== true) return null
  return typeof marker.dropped === 'number' ? marker.dropped : 0
}

/** The marker for dropped steps has the type "error" too, but a healthy run has it once it is long. */
export const isFailure = (event: RunEvent) => event.type === 'error' && overflowDroppedCount(event) === null

export const isModelCallStart = ({ type, payload }: RunEvent) =>
  type === 'model_call' && parsePayload(payload)?.phase === 'start'

/** The steps in order, each once. A page that adds nothing gives `held` itself, so that nothing renders again. */
export function mergeRunSteps(held: readonly RunEvent[], page: readonly RunEvent[]): readonly RunEvent[] {
  if (page.length === 0) return held
  const lastId = held.at(-1)?.id ?? Number.NEGATIVE_INFINITY
  if (page.every(({ id }, index) => id > (page[index - 1]?.id ?? lastId))) return [...held, ...page]

  const byId = new Map(held.map((event) => [event.id, event]))
  for (const event of page) if (!byId.has(event.id)) byId.set(event.id, event)
  return byId.size === held.length ? held : [...byId.values()].sort((a, b) => a.id - b.id)
}
