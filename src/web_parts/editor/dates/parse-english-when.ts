/** Loaded on first need by `date-parser.ts`: the parser's tables are large. */
import { casual, type ParsedResult } from 'chrono-node/en'
import type { DateTarget } from '../../../bridge/markdown/chip-links'
import { instantForWallClock, zoneOffsetMinutes } from '../../../bridge/time/wall-clock'
import { daysInMonth, formatYmd, shiftMonth } from '../../../renderer/shared/dates/day-text'
import { chipMoment, isChipYear, todayIn } from './chip-times'

const THIS_BEFORE_PAST = /^this +(?=past\b)/i
const LETTER_OR_DIGIT = /[\p{L}\p{N}]/u
const LOOKS_BACK = /\b(?:last|past)\b/i
const PART_OF_TODAY = /\b(?:this +(?:morning|afternoon|evening)|tonight)\b/i

const parser = casual.clone()
// On 31 January, the parser's own "next month" is 3 March. This runs before the refiners that count from other days.
parser.refiners.unshift({
  refine(context, results) {
    const today = context.createParsingComponents().get('day')
    for (const { start } of results) {
      const keepsDay = start.tags().has('result/relativeDate') && !start.isCertain('day')
      if (!keepsDay || start.get('day') === today) continue
      const { year, month } = shiftMonth(start.get('year') ?? 0, start.get('month') ?? 0, -1)
      if (start.isCertain('month')) start.assign('year', year).assign('month', month)
      start.imply('month', month).imply('day', daysInMonth(year, month))
    }
    return results
  },
})

type ReadingOptions = { readonly nowMs: number; readonly timeZone: string }

/** The day or moment that a phrase names, or null unless the phrase is nothing but a date. */
export function parseEnglishWhen(text: string, { nowMs, timeZone }: ReadingOptions): DateTarget | null {
  const phrase = text.replace(THIS_BEFORE_PAST, '')
  const reference = { instant: new Date(nowMs), timezone: zoneOffsetMinutes(nowMs, timeZone) }
  const read = (forwardDate: boolean) => wholePhrase(phrase, parser.parse(phrase, reference, { forwardDate }))
  const reading = chooseReading(read(true), read(false), todayIn(nowMs, timeZone))
  return reading && whenOf(reading, timeZone)
}

function wholePhrase(phrase: string, [result]: readonly ParsedResult[]): ParsedResult | null {
  if (!result || result.end) return null
  const rest = phrase.slice(0, result.index) + phrase.slice(result.index + result.text.length)
  return LETTER_OR_DIGIT.test(rest) ? null : result
}

/** An ambiguous phrase names the coming date, unless it looks back or speaks of today. */
function chooseReading(ahead: ParsedResult | null, asSaid: ParsedResult | null, today: string): ParsedResult | null {
  if (!asSaid) return ahead
  const { text, start } = asSaid
  const namesToday = dayOf(asSaid)?.ymd === today && (!start.isCertain('hour') || start.isCertain('day'))
  return LOOKS_BACK.test(text) || PART_OF_TODAY.test(text) || namesToday ? asSaid : (ahead ?? asSaid)
}

function whenOf(result: ParsedResult, timeZone: string): DateTarget | null {
  const { start } = result
  const day = dayOf(result)
  if (!day) return null
  if (!start.isCertain('hour')) return { kind: 'day', day: day.ymd }

  const wall = { ...day, hour: start.get('hour') ?? 0, minute: start.get('minute') ?? 0 }
  // The parser knows only today's offset, and the clocks may change before that day.
  const instantMs = start.isCertain('timezoneOffset') ? start.date().getTime() : instantForWallClock(wall, timeZone)
  const at = chipMoment(instantMs)
  return at === null ? null : { kind: 'moment', at }
}

function dayOf({ start }: ParsedResult) {
  const [year, month, day] = [start.get('year'), start.get('month'), start.get('day')]
  return year && month && day && isChipYear(year) ? { year, month, day, ymd: formatYmd(year, month, day) } : null
}
