/*
 * Gathers what a leadership board is worked out from: the month's input, the changes made on the
 * board, the month before, and the tracked hours. The month decides the shape, since one that
 * isn't on the sheet is carried from the newest that is. Changes and hours are made up from the
 * same company state as the input, so that they refer to clients and people who exist there. The
 * results are plain data, and the board's figures are left to whoever reads them.
 */
import { nextMonthOf, previousMonthOf } from '../../../../src/web_parts/board/contract/board-months'
import type {
  LeadershipBoardSource,
  LeadershipMonthSource,
} from '../../../../src/web_parts/board/leadership/payload/leadership-source'
import { formatHours } from '../../../../src/web_parts/board/leadership/view/figure-texts'
import type { BoardHarvestHours } from '../../../../src/web_parts/board/leadership/view/leadership-board-view'
import { PEOPLE } from '../../company/people'
import type { PlatformState } from '../../state'
import { agencyMonthInput, runningMonth, sheetMonths, workedDays } from '../agency-month-input'
import { agencyMonths } from '../agency-months'
import { grouped } from '../shop/shop-figures'

type Override = LeadershipMonthSource['overrides'][number]

/** What the leadership board of a month is worked out from. `changes` are those that were made on the board. */
export function leadershipSource(
  state: PlatformState,
  month = sheetMonths(state)[0] ?? '',
  changes: readonly Override[] = leadersChanges(state),
): LeadershipBoardSource {
  const onSheet = sheetMonths(state)
  // `sheetMonths` has the newest month first. With an empty sheet the month that was asked for
  // stands in as the newest.
  const [newest = month] = onSheet
  // With January and February on the sheet, March is carried from February and has no previous
  // month. February has January before it, and January has none, as December isn't on the sheet.
  const isCarried = !onSheet.includes(month)
  const before = previousMonthOf(month)
  // Copies the changes, so that a caller can't alter the list that was passed in. Every month but
  // the newest, a carried one included, names `goalDevCostFactor` as defaulted.
  const monthSource = (of: string, overrides: readonly Override[]): LeadershipMonthSource => {
    return {
      month: of,
      input: agencyMonthInput(state, of),
      overrides: [...overrides],
      defaulted: of === newest ? [] : ['goalDevCostFactor'],
    }
  }
  return {
    // A carried month has the newest month's rows, and what was changed in them.
    current: monthSource(month, isCarried || month === newest ? changes : []),
    previous: isCarried || !onSheet.includes(before) ? null : monthSource(before, []),
    notices: [],
    months: [nextMonthOf(newest), ...onSheet],
    harvest: harvestHours(state, month),
    ...(isCarried && { carriedFrom: newest }),
    carriedMonths: [runningMonth(state)],
    sheetRead: { at: new Date(state.now()).toISOString(), kept: false },
  }
}

/** One of each kind: in force, overtaken by the sheet, on a row that moved, and rows that were added and removed. */
function leadersChanges(state: PlatformState): readonly Override[] {
  // Looked up by name, because changes to a client are keyed by its id. Without that client the
  // key is empty.
  const alameda = agencyMonths(state).accounts.find(({ client }) => client.name === 'Alameda School')?.client.id ?? ''
  // A fixed id, so the added row keeps its key between reads. The boards' test looks for the
  // `added-` start.
  const added = 'added-6f1c2b1e-4f0a-4c58-9d5e-3b8f6a7c1d20'
  const advisor = {
    ...{ person: 'Yusuf Demir', role: 'Advisor' },
    ...{ pctOnDelivery: 10, pctOnRunningBusiness: 5, hourlyRate: 60 },
  }
  // `madeAgainst` is what the sheet said when the change was made, and it is null for rows that
  // were added or removed. People are keyed by their name in lower case, on the roster with the
  // role in front.
  const changes: readonly Pick<Override, 'entity' | 'key' | 'field' | 'value' | 'madeAgainst'>[] = [
    { entity: 'assumption', key: 'targetOperatingMarginPct', field: 'value', value: 25, madeAgainst: 20 },
    { entity: 'client', key: alameda, field: 'complexity', value: 3, madeAgainst: 2 },
    { entity: 'client', key: alameda, field: 'includedHours', value: 150, madeAgainst: 130 },
    { entity: 'roster', key: 'build_am:tomasz wierzba', field: 'accountsPlanned', value: 3, madeAgainst: 2 },
    { entity: 'leadership', key: added, field: 'added', value: advisor, madeAgainst: null },
    { entity: 'leadership', key: 'daniel whitcombe', field: 'removed', value: true, madeAgainst: null },
  ]
  const { id, name } = PEOPLE.noor
  // 26 hours before the start, and not before the current time, so the moment stays the same
  // however late the board is read.
  const updatedAt = new Date(state.startedAt - 26 * 60 * 60 * 1000).toISOString()
  return changes.map((change) => {
    const author = { version: 1, updatedBy: id, updatedByName: name, updatedAt }
    return { ...change, previousValue: change.madeAgainst, ...author }
  })
}

/** The company's own work is for no client of the sheet, and Maren isn't on its roster. */
function harvestHours(state: PlatformState, month: string): BoardHarvestHours {
  const work = agencyMonths(state).hours(workedDays(state, month))
  // Adds the hours before they are formatted, so entries of 2.5 and 3 are written as one figure of
  // 5.5.
  const hoursText = (of: typeof work) => `${formatHours(of.reduce((sum, { hours }) => sum + hours, 0))} hrs`
  const { roster } = agencyMonthInput(state, month)
  const ownWork = work.filter(({ client }) => client === null)
  // Names have to match the roster exactly. Work can be in both lists, when someone off the roster
  // works for no client, so the two can't be added up.
  const offRoster = work.filter(({ teammate }) => !roster.some(({ person }) => person === teammate.person.name))
  // The total covers all entries, matched or not. Without own work the list of clients is empty,
  // while its hours are still written out, as a sum of 0.
  return {
    ...{ status: 'read', month, entryCount: work.length, totalText: hoursText(work) },
    unmatchedClients: ownWork.length > 0 ? [{ name: 'Tidewell itself', text: hoursText(ownWork) }] : [],
    unmatchedPeople: [...grouped(offRoster, ({ teammate }) => teammate.person.name)].map(([name, of]) => {
      return { name, text: hoursText(of) }
    }),
    unmatchedClientHoursText: hoursText(ownWork),
  }
}
