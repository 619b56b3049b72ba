/*
 * Turns the text behind "@" into the date and the reminder that the menu can offer. A lone "@"
 * gets today and a reminder for tomorrow without the parser. A typed phrase must first pass the
 * length limit and the check against people, and is parsed once the parser is ready. An error in
 * parsing is logged and gives an empty offer, so the menu's other sections still work.
 */
import type { DateTarget } from '../../../bridge/markdown/chip-links'
import { addDays } from '../../../renderer/shared/dates/day-text'
import { createLogger } from '../../runtime/failures/create-logger'
import { pickedReminderAt, stillToCome, todayIn } from '../dates/chip-times'
import type { DateParserState } from '../dates/date-parser'
import { MAX_DATE_QUERY_LENGTH, whenForQuery } from '../dates/when-for-query'
import { nameMatches } from './name-matches'
import type { PeopleAnswer } from './people/mention-people-store'

export const MENTION_DATE_COPY = {
  label: 'Date',
  loading: 'Loading dates…',
  failed: "Typed dates aren't available. Pick one instead.",
  today: 'Today',
  remindMe: 'Remind me',
  tomorrowMorning: 'Tomorrow, 9:00 AM',
  pickDate: 'Pick a date…',
}

export type DateOffer = {
  /** For a lone "@". */
  readonly bare: boolean
  /** There is no reminder for a time that has passed. */
  readonly choices: { readonly date: DateTarget; readonly remindAt: string | null } | null
  readonly timeZone: string
  readonly note?: string
}

const log = createLogger('mention-menu')

/** The date and the reminder that a query names. A person wins over a date: "@May" is the colleague. */
export function offerFor(
  query: string,
  people: PeopleAnswer,
  nowMs: number,
  timeZone: string,
  parser: DateParserState,
): DateOffer {
  if (query === '') {
    const today = todayIn(nowMs, timeZone)
    const remindAt = pickedReminderAt({ day: addDays(today, 1), time: '' }, timeZone)
    const note = parser.status === 'failed' ? MENTION_DATE_COPY.failed : undefined
    return { bare: true, choices: { date: { kind: 'day', day: today }, remindAt }, timeZone, note }
  }

  const none = { bare: false, choices: null, timeZone }
  const phrase = query.trim()
  if (phrase === '' || phrase.length > MAX_DATE_QUERY_LENGTH || someoneAnswers(people, query)) return none
  // No note here: it would hold the menu open for a single word that nothing answers.
  if (parser.status === 'failed') return none
  if (parser.status !== 'ready') return { ...none, note: MENTION_DATE_COPY.loading }

  try {
    const date = whenForQuery(phrase, (text) => parser.parse(text, { nowMs, timeZone }))
    if (!date) return none
    const dueAt = date.kind === 'moment' ? date.at : pickedReminderAt({ day: date.day, time: '' }, timeZone)
    // A date whose time has passed keeps its row and loses the reminder: a day whose 9:00 AM is
    // over gets `remindAt: null`.
    return { ...none, choices: { date, remindAt: stillToCome(dueAt, nowMs) ? dueAt : null } }
  } catch (error) {
    log.error('mention_menu.date_parse_failed', { queryLength: phrase.length, error: String(error) })
    return none
  }
}

/**
 * A query of marks alone, such as "?", leaves an empty name. That matches each person, so no date
 * is offered once anyone is loaded.
 */
function someoneAnswers(answer: PeopleAnswer, query: string): boolean {
  const name = query.replace(/[^\p{L}\p{N}]+$/u, '') // "Ask @may, " is about May, not about the month.
  return answer.status === 'ready' && answer.people.some((person) => nameMatches(person.name, name))
}
