/** Pictures travel as texts, a person's face in up to 700,000 characters. */
const LONG = 1_000

/**
 * Leaves one copy of each long text in an answer. Main adds everybody's face to each row of a list, and texts are copied
 * on their way to the page: two hundred chats would hold the picture of one agent two hundred times.
 */
export function shareLongTexts<Answer>(answer: Answer): Answer {
  const texts = new Map<string, string>()
  const waiting: unknown[] = [answer]
  while (waiting.length > 0) {
    const holder = waiting.pop()
    if (!isPlain(holder)) continue
    for (const key of Object.keys(holder)) {
      const value = holder[key]
      if (typeof value === 'object') waiting.push(value)
      if (typeof value !== 'string' || value.length < LONG) continue
      const first = texts.get(value)
      if (first === undefined) texts.set(value, value)
      else holder[key] = first
    }
  }
  return answer
}

/** Bytes have a key for each of them. */
function isPlain(value: unknown): value is Record<string, unknown> {
  return Array.isArray(value) || (value instanceof Object && Object.getPrototypeOf(value) === Object.prototype)
}
