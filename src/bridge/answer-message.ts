/**
 * What crosses from main to a page: an answer without its long texts, and each of them once, with the places where it
 * belongs. Pictures travel as texts, a person's photo in up to 700,000 characters, and a structured clone writes a text
 * anew for each row that names it.
 */
export type AnswerMessage = {
  readonly answer: unknown
  readonly longTexts: readonly { readonly text: string; readonly places: readonly Place[] }[]
}
/** The keys that lead from the message to the text. */
type Place = readonly string[]
type Holder = Record<string, unknown>

const LONG = 1_000

/** Services keep what they answer with, so this changes copies only. */
export function packAnswer(answer: unknown): AnswerMessage {
  const placesOf = new Map<string, Place[]>()
  const place = ['answer']

  function withoutLongTexts(value: unknown): unknown {
    if (typeof value === 'string' && value.length >= LONG) {
      const places = placesOf.get(value) ?? []
      places.push([...place])
      placesOf.set(value, places)
      return ''
    }
    if (!isPlain(value)) return value
    let copy: Holder | null = null
    for (const key of Object.keys(value)) {
      place.push(key)
      const part = withoutLongTexts(value[key])
      place.pop()
      if (part === value[key]) continue
      copy ??= (Array.isArray(value) ? value.slice() : { ...value }) as Holder
      copy[key] = part
    }
    return copy ?? value
  }

  return {
    answer: withoutLongTexts(answer),
    longTexts: Array.from(placesOf, ([text, places]) => ({ text, places })),
  }
}

export function unpackAnswer(message: AnswerMessage): unknown {
  for (const { text, places } of message.longTexts) {
    for (const place of places) {
      let holder = message as Holder
      for (const key of place.slice(0, -1)) holder = holder[key] as Holder
      holder[place.at(-1) ?? ''] = text
    }
  }
  return message.answer
}

/** Bytes have a key for each of them. */
function isPlain(value: unknown): value is Holder {
  return Array.isArray(value) || (value instanceof Object && Object.getPrototypeOf(value) === Object.prototype)
}
