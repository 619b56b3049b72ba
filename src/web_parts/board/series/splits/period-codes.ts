/*
 * Fills the holes in a sorted list of period codes by stepping from each code to its successor
 * until the next given code is reached. A successor of null ends the filling of that gap, so a
 * code that can't be read leaves a hole and no error.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { compareGa4PeriodCodes, ga4DayLabel } from '../trends/ga4-periods'
import { MOST_PERIODS } from '../weeks/calendar-days'
import { isoWeekMonday, isoWeekOf } from '../weeks/iso-weeks'

/** Which period of Google Analytics follows another, so that an axis has no holes. */

const YEAR_AND_PART = /^(\d{4})(\d\d)$/

/** Every period from the first code to the last. Nothing is added outside of them. */
export function withEveryPeriodBetween(sorted: readonly string[], timeDimension: string): string[] {
  const filled: string[] = []
  for (const [place, code] of sorted.entries()) {
    filled.push(code)
    const following = sorted[place + 1]
    let next = following === undefined ? null : nextPeriodCode(code, timeDimension)
    // The limit stops only the filling, so given codes are kept even beyond it. Without it, two
    // codes far apart would add millions of days.
    while (next && following && compareGa4PeriodCodes(next, following) < 0 && filled.length < MOST_PERIODS) {
      filled.push(next)
      next = nextPeriodCode(next, timeDimension)
    }
  }
  return filled
}

export function nextPeriodCode(code: string, timeDimension: string): string | null {
  if (timeDimension === 'date') {
    const day = ga4DayLabel(code)
    return day && addDays(day, 1).replaceAll('-', '')
  }
  const [, yearText, partText] = YEAR_AND_PART.exec(code) ?? []
  const [year, part] = [Number(yearText), Number(partText)]
  // A code that isn't six digits has no year text, and the NaN numbers above go unused.
  if (!yearText) return null
  if (timeDimension === 'yearMonth') {
    if (part < 1 || part > 12) return null
    return part === 12 ? codeOf(year + 1, 1) : codeOf(year, part + 1)
  }
  // Its week 53 ends with the year.
  if (timeDimension === 'yearWeek') return part < 53 ? codeOf(year, part + 1) : null
  // Going through the Monday settles whether a year has 52 or 53 weeks: 202652 leads to 202653,
  // and 202653 to 202701.
  const monday = timeDimension === 'isoYearIsoWeek' ? isoWeekMonday(year, part) : null
  const next = monday && isoWeekOf(addDays(monday, 7))
  return next ? codeOf(next.isoYear, next.week) : null
}

function codeOf(year: number, part: number): string {
  return `${String(year).padStart(4, '0')}${String(part).padStart(2, '0')}`
}
