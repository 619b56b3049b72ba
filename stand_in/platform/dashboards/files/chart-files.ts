/*
 * Makes two datasets whose rows hold the awkward cases a chart has to draw: null cells, a negative
 * result, very unequal sizes and a long label. The cases are tied to the place of a row, not to a
 * client or a day, so a change in the order of the clients moves them. Other figures are drawn
 * with `chance` from the client's name or the day.
 */
import { addDays } from '../../../../src/renderer/shared/dates/day-text'
import type { Dataset, DatasetRow } from '../../../../src/web_parts/board/data/datasets/tabular-dataset'
import type { PlatformState } from '../../state'
import { chance } from '../chance'

const LONG_NAME = 'Association for the sound of rehearsal rooms and small stages'
const VISIT_DAYS = 60
const CITIES = ['Bergen', 'Ostrava', 'Leeds', 'Lisbon', 'Rotterdam']

/** What each client brought in this year. It has a loss, a gap, a tiny figure and one that dwarfs the rest. */
export function clientResults({ company }: PlatformState): Dataset {
  // The long name comes after all clients, so the places used below fall on the same clients with
  // or without it.
  const names = [...company.clients.map(({ name }) => name), LONG_NAME]
  return {
    columns: [
      { key: 'client', label: 'Client', type: 'string' },
      { key: 'fees', label: 'Fees', type: 'number', format: 'currency', currency: 'EUR' },
      { key: 'costs', label: 'Costs', type: 'number', format: 'currency', currency: 'EUR' },
      { key: 'result', label: 'Result', type: 'number', format: 'currency', currency: 'EUR' },
      { key: 'licences', label: 'Licences', type: 'number', format: 'currency', currency: 'EUR' },
      { key: 'satisfaction', label: 'Satisfaction', type: 'number', format: 'percent' },
    ],
    rows: names.map((client, index): DatasetRow => {
      // The seventh name gets the tiny figure, 12.50 beside fees in the thousands.
      const fees = index === 6 ? 12.5 : Math.round(9000 + 40_000 * chance(`${client} fees`))
      // The third name spends 1.4 times its fees: fees of 20,000 give costs of 28,000 and a result
      // of -8,000. For the fifth, costs and result are both null, since the one follows from the
      // other.
      const costs = Math.round(index === 2 ? 1.4 * fees : (0.3 + 0.5 * chance(`${client} costs`)) * fees)
      return {
        client,
        fees,
        costs: index === 4 ? null : costs,
        result: index === 4 ? null : fees - costs,
        licences: index === 0 ? 480_000 : Math.round(800 + 3000 * chance(`${client} licences`)),
        satisfaction: index === 7 ? null : Math.round(60 + 38 * chance(`${client} satisfaction`)),
      }
    }),
  }
}

/** Visitors of the showrooms by day and city. Each showroom was closed for some days. */
export function dailyVisits({ startedAt }: PlatformState): Dataset {
  const today = new Date(startedAt).toISOString().slice(0, 10)
  const rows = Array.from({ length: VISIT_DAYS }, (_, index): DatasetRow => {
    // Oldest first: index 0 is 60 days ago and index 59 is yesterday. Each day has one row, for
    // one city in turn.
    const day = addDays(today, index - VISIT_DAYS)
    // Indexes 25 to 28, four days in a row. Their figures are null and not 0, so that they read as
    // missing.
    const isClosed = index > 24 && index < 29
    // Worked out for closed days as well, and hidden below. Demos are a share of it, so they can't
    // exceed the visits: 40 visits and a chance of 0.5 give 10. Weeks are counted from the first
    // row, not from a Monday, so index 9 belongs to the day of index 7.
    const visits = Math.round(20 + 60 * chance(`visits ${day}`))
    return {
      day,
      week: addDays(day, -(index % 7)),
      city: CITIES[index % CITIES.length] ?? null,
      visits: isClosed ? null : visits,
      demos: isClosed ? null : Math.round(visits * (0.1 + 0.3 * chance(`demos ${day}`))),
      rating: isClosed ? null : Math.round(70 + 28 * chance(`rating ${day}`)),
    }
  })
  return {
    columns: [
      { key: 'day', label: 'Day', type: 'date' },
      { key: 'week', label: 'Week from', type: 'date' },
      { key: 'city', label: 'City', type: 'string' },
      { key: 'visits', label: 'Visits', type: 'number' },
      { key: 'demos', label: 'Demos', type: 'number' },
      { key: 'rating', label: 'Rating', type: 'number', format: 'percent' },
    ],
    rows,
  }
}
