/*
 * Puts together the whole view of a board for one month. The current and previous months go into
 * one comparison context, which the section builders share, so they all compare with the same
 * month and use the same row keys. Notices, cell marks and removed rows are added beside the
 * sections. Optional parts are left out of the result when they weren't given.
 */
import { monthLabel } from '../../contract/board-days'
import { ASSUMPTION_LABELS } from '../model/assumptions'
import type { ModelMonth } from '../model/model-month'
import type { BoardRemovedRow, OverrideMark } from '../overrides/leadership-override'
import type { BoardRowKeys } from '../overrides/override-keys'
import { boardViewContext, rowKeysFor } from './board-comparison'
import { boardCellMarks } from './cell-marks'
import { clientsSection } from './clients-section'
import { COMPARE_NOUN } from './compare-notes'
import { kpiTiles } from './kpi-tiles'
import type { LeadershipBoardHeader, LeadershipBoardView } from './leadership-board-view'
import { buildsSection, costsSection, headlineFiguresOf, rolesSection, targetSection } from './model-sections'
import { productionSection } from './production-section'
import { rosterSection } from './roster-section'
import { waterfallSection } from './waterfall-section'

/**
 * What was changed by hand on the board. Without it the view has no marks and no removed rows, and
 * the row keys come from the input alone.
 */
type BoardChanges = {
  readonly marks: readonly OverrideMark[]
  readonly removed: readonly BoardRemovedRow[]
  /** Of the rows that are shown, in order. */
  readonly rowKeys?: Partial<BoardRowKeys>
}

export type BoardViewArguments = {
  readonly current: ModelMonth
  /**
   * With `null` the header still names the calendar month before, but the context's `change` gives
   * no changes.
   */
  readonly previous: ModelMonth | null
  readonly notices?: readonly string[]
  readonly months?: LeadershipBoardHeader['months']
  /**
   * Being set is what counts: it also tells the KPI tiles that the month is carried.
   */
  readonly carriedFrom?: string
  readonly carriedMonths?: LeadershipBoardHeader['carriedMonths']
  readonly sheetRead?: LeadershipBoardHeader['sheetRead']
  readonly harvest?: LeadershipBoardView['harvest']
  /** The rows of the month before couldn't be read. */
  readonly previousRefused?: boolean
  readonly changes?: BoardChanges
}

/** What the server sends for a month, and what the board draws while one of its cells is changed. */
export function buildLeadershipBoardView(given: BoardViewArguments): LeadershipBoardView {
  const { current, previous, notices = [], months, carriedFrom, carriedMonths, sheetRead, harvest, changes } = given
  // Keys that were handed in win by position, so they must be in the order of the input's rows. A
  // row without one uses its own key.
  const context = boardViewContext(current, previous, rowKeysFor(current.input, changes?.rowKeys))
  // Goes after the given notices, and is `null` when no assumption was defaulted.
  const defaulted = defaultedNotice(current.defaulted)
  return {
    header: {
      month: current.month,
      previousMonth: context.previousMonth,
      period: monthLabel(current.month),
      compareLabel: `vs ${COMPARE_NOUN}`,
      compareNoun: COMPARE_NOUN,
      hasPrevious: previous !== null,
      ...(months && { months: [...months] }),
      ...(carriedFrom !== undefined && { carriedFrom }),
      ...(carriedMonths && { carriedMonths: [...carriedMonths] }),
      ...(sheetRead && { sheetRead: { at: sheetRead.at, kept: sheetRead.kept } }),
    },
    kpis: kpiTiles(context, { carried: carriedFrom !== undefined, previousRefused: given.previousRefused }),
    clients: clientsSection(context),
    roster: rosterSection(context),
    waterfall: waterfallSection(context),
    target: targetSection(context),
    production: productionSection(context),
    builds: buildsSection(context),
    roles: rolesSection(context),
    costs: costsSection(context),
    notices: defaulted === null ? [...notices] : [...notices, defaulted],
    overrides: boardCellMarks(changes?.marks ?? []),
    removed: [...(changes?.removed ?? [])],
    headline: headlineFiguresOf(current.result),
    ...(harvest && { harvest }),
  }
}

/** Names the assumptions that have their built-in values. */
function defaultedNotice(defaulted: readonly string[]): string | null {
  const names = defaulted.map(assumptionName).join(', ')
  // An empty list has to end here, or the last sentence would be shown without names.
  if (defaulted.length === 0) return null
  if (defaulted.length === 1) return `${names} isn’t in the sheet, so the board uses its built-in value.`
  return `These aren’t in the sheet, so the board uses its built-in values: ${names}.`
}

/**
 * Allows any run of non-digits before the complexity, so the dot in "strategistCapacity.2"
 * matches. A complexity outside 1 to 3 doesn't match, and the id goes on to the label lookup.
 */
const CAPACITY_ID = /^(?<kind>accountManagerCapacity|strategistCapacity)\D*(?<complexity>[123])$/

/** The capacities have an id for each complexity: "strategistCapacity.2". */
function assumptionName(id: string): string {
  // This id and the capacities are handled before the label table, which is searched by exact key.
  if (id === 'defaultIncludedHours') return 'Default included hours per new client'
  // `exec` gives `null` without a match, so `capacity` is undefined then.
  const capacity = CAPACITY_ID.exec(id)?.groups
  if (capacity) {
    const who = capacity.kind === 'accountManagerCapacity' ? 'Account manager' : 'Strategist'
    return `${who} capacity - complexity ${capacity.complexity}`
  }
  // An id without a label is shown as it is, so the notice still names each defaulted assumption.
  return Object.entries(ASSUMPTION_LABELS).find(([key]) => key === id)?.[1].label ?? id
}
