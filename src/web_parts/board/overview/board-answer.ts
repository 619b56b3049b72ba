// What one card waits on. Answers are told apart by identity: a new object is a new answer.
import { type ZodType, z } from 'zod'

export type SettledAnswer<Value> =
  | { readonly status: 'ready'; readonly value: Value }
  | { readonly status: 'failed' }
  /** The app is never sent it. */
  | { readonly status: 'not-sent' }

export type BoardAnswer<Value> =
  SettledAnswer<Value> | { readonly status: 'pending'; readonly settles: Promise<SettledAnswer<Value>> }

export const NOT_SENT = { status: 'not-sent' } as const

const encodedAnswerSchema = z.discriminatedUnion('ok', [
  z.object({ ok: z.literal(true), value: z.unknown() }),
  z.object({ ok: z.literal(false) }),
])

/** An answer as the draw carries it: settled from the first. */
export function boardAnswerOf<Value>(encoded: unknown, schema: ZodType<Value>): SettledAnswer<Value> {
  if (encoded === undefined || encoded === null) return NOT_SENT
  const answer = encodedAnswerSchema.safeParse(encoded)
  if (!answer.success || !answer.data.ok) return { status: 'failed' }
  const read = schema.safeParse(answer.data.value)
  return read.success ? { status: 'ready', value: read.data } : { status: 'failed' }
}

const settled = new WeakMap<object, SettledAnswer<unknown>>()
const watched = new WeakSet<object>()
/** Called when any watched answer settles. */
const redraws = new Set<() => void>()

export const isPendingAnswer = (answer: BoardAnswer<unknown>) => answer.status === 'pending'

export const knownSettled = (answer: BoardAnswer<unknown>) => !isPendingAnswer(answer) || settled.has(answer)

/** Null while it is pending. */
export function settledAnswerOf<Value>(answer: BoardAnswer<Value>): SettledAnswer<Value> | null {
  if (answer.status !== 'pending') return answer
  return (settled.get(answer) as SettledAnswer<Value> | undefined) ?? null // `watch` stored its own result.
}

export function watch(answer: BoardAnswer<unknown>) {
  if (answer.status !== 'pending' || watched.has(answer)) return
  watched.add(answer)
  const settle = (result: SettledAnswer<unknown>) => {
    settled.set(answer, result)
    for (const redraw of redraws) redraw()
  }
  answer.settles.then(settle, () => settle({ status: 'failed' }))
}

export function onAnswerSettled(redraw: () => void) {
  redraws.add(redraw)
  return () => void redraws.delete(redraw)
}
