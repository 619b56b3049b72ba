/*
 * Gives a label another try when its first answer is uncertain, by taking the client's name or the
 * report's period out of it. withBrief looks for the phrase, has the given resolve function answer
 * for the remaining words, and words the reason around the phrase. The earlier answer comes back
 * unchanged when no phrase is found or the remaining words fit nothing.
 */
import type { LabelRun, Resolve } from './finish'
import { capAt, type DeckBrief, type LabelResolution } from './label-records'
import { normaliseMetricLabel, stripWordRun } from './label-words'
import { briefChromeReason, briefValueReason } from './reasons'

interface BriefMatch {
  readonly role: 'client' | 'period'
  /** As the brief writes it. */
  readonly phrase: string
  /**
   * Empty when the label is nothing but the phrase, which withBrief answers with no-fit.
   */
  readonly remainder: string
}

/** A shorter client's name could be any word. */
const MIN_BRIEF_PHRASE_CHARS = 3

/** Reads past the client's name or the report's period, which slides repeat in their labels. */
export function withBrief(answer: LabelResolution, run: LabelRun, resolve: Resolve): LabelResolution {
  const { input, reading, context } = run
  // An exact or strong match stands, so a client's name that is also a metric's word can't take it
  // apart.
  const isCertain = answer.best?.confidence === 'exact' || answer.best?.confidence === 'strong'
  const match = isCertain ? undefined : briefPhraseIn(reading.core, context.brief)
  if (!match) return answer
  const { role, phrase, remainder } = match
  if (remainder === '') {
    const reason = briefValueReason(input.label, role, phrase)
    return {
      verdict: 'no-fit',
      best: null,
      suggestions: [],
      normalised: reading,
      reason,
      demand: { label: input.label, context },
    }
  }
  const sign = reading.unitSigil === 'percentage' ? '% ' : ''
  // With a percentage sigil, the remainder "open rate" and the qualifier "email" give "% open rate
  // (email)".
  const label = [sign + remainder, ...reading.qualifiers.map((qualifier) => `(${qualifier})`)].join(' ')
  // Beside the client's name there may still be the name of a month.
  const period = role === 'client' ? context.brief?.period : undefined
  // The inner brief never has a client, and is left out after a period match, so a resolve that
  // comes back here runs out of phrases.
  const inner = resolve({
    label,
    universe: input.universe,
    facts: input.facts,
    ...(period && { context: { brief: { period } } }),
  })
  // Part of the label was set aside, so the suggestions are capped at likely.
  const suggestions = capAt(inner.suggestions, 'likely')
  const [best] = suggestions
  if (inner.verdict === 'no-fit' || !best) return answer
  const reason = briefChromeReason(role, phrase, inner.reason)
  const read = { suggestions, normalised: reading, reason }
  return inner.verdict === 'resolved'
    ? { verdict: 'resolved', best, ...read }
    : { verdict: 'ambiguous', best: null, ...read, ...(inner.refusal && { refusal: inner.refusal }) }
}

function briefPhraseIn(core: string, brief: DeckBrief | undefined): BriefMatch | undefined {
  for (const role of ['client', 'period'] as const) {
    const phrase = brief?.[role]
    const words = typeof phrase === 'string' ? normaliseMetricLabel(phrase).normalised : ''
    // The length is taken after normalising. A phrase that is absent or too short is skipped, and
    // the next role gets its turn.
    const remainder = words.length < MIN_BRIEF_PHRASE_CHARS ? undefined : stripWordRun(core, words)
    if (phrase !== undefined && remainder !== undefined) return { role, phrase: phrase.trim(), remainder }
  }
  return undefined
}
