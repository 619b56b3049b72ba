/*
 * Finds what is wrong with the weekly grids of a board spec and returns each finding as a path
 * into the spec and a message. Nesting is judged first, and its findings are returned alone.
 * Otherwise the planned reads and the grid rows go through separate checks: entries shared with
 * other components, measures and kinds, params, and control dependence. No check throws or changes
 * the spec, and an empty list means that none of the rules was broken.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { isRecord } from '../../contract/bound-answer'
import {
  type A2uiSpecIssue,
  a2uiPointerKey,
  childIdsOf,
  dataPointerOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../../contract/surface-spec'
import {
  A2UI_WEEKLY_GRID_SOURCE_TABLE,
  type A2uiWeeklyGridSource,
  isA2uiWeeklyGridSource,
  weeklyGridMeasureUnit,
  weeklyGridSourceGrain,
  weeklyGridSourceHasMoney,
} from '../../data/sources/weekly-grid-sources'
import { isCalendarDate } from '../../series/weeks/calendar-days'
import { isIsoMonday } from '../../series/weeks/iso-weeks'
import type { A2uiSurface } from '../../spec/catalogue/component-schema'
import { sourceParamsIssues } from '../../spec/profile/source-params-issues'
import {
  isWeeklyGridRow,
  type PlannedGridRead,
  planA2uiWeeklyGridReads,
  referenceReadParams,
  type WeeklyGridRow,
} from './read-plan'

/** What whoever wrote a board got wrong about its weekly grids. */

type StatedRange = { readonly start_date: string; readonly end_date: string }

/**
 * Each of these splits a report by time alone, so an entry may list them under "dimensions"
 * without asking for a second split.
 */
const GA4_TIME_DIMENSIONS: readonly string[] = ['date', 'isoYearIsoWeek', 'yearMonth', 'year']

export function a2uiWeeklyGridIssues(spec: A2uiSurface): readonly A2uiSpecIssue[] {
  const structure = structureIssues(spec)
  // The other rules presume that each row sits in a grid.
  if (structure.length > 0) return structure
  // One read per map entry, so the param and control checks run once for each planned read, while
  // the row checks run once for each row.
  const reads = planA2uiWeeklyGridReads(spec)
  return [
    ...sharedEntryIssues(spec),
    ...spec.components.filter(isWeeklyGridRow).flatMap((row) => rowIssues(spec, row)),
    ...[...reads.values()].flatMap(paramsIssues),
    ...[...reads.values()].flatMap((read) => controlIssues(spec, read)),
  ]
}

/**
 * Looks at nesting from both sides: a grid must hold nothing but rows, and a row must have a grid
 * as its parent.
 */
function structureIssues({ components }: A2uiSurface): A2uiSpecIssue[] {
  const byId = new Map(components.map((node) => [node.id, node]))
  // A later pair replaces an earlier one in a Map, so a row listed by two components is judged by
  // the last of them.
  const parents = new Map(components.flatMap((node) => childIdsOf(node).map((id) => [id, node] as const)))
  return components.flatMap((node): A2uiSpecIssue[] => {
    if (node.component === 'WeeklyGrid') {
      return childIdsOf(node).flatMap((id) => {
        const child = byId.get(id)
        // An id that no component carries is passed over here, because there is no type to judge.
        if (!child || isWeeklyGridRow(child)) return []
        const message = `"${id}" is a ${child.component} — a WeeklyGrid holds only WeeklyGridRow ids`
        return [{ path: `components.${node.id}.children`, message }]
      })
    }
    // A row that no component lists has no parent in the map, so it is reported as well as one
    // inside another container.
    if (!isWeeklyGridRow(node) || parents.get(node.id)?.component === 'WeeklyGrid') return []
    const message = `a WeeklyGridRow only ever sits inside a WeeklyGrid's "children"`
    return [{ path: `components.${node.id}`, message }]
  })
}

/**
 * Rows may share an entry with each other. Only a component that isn't a row is reported, at its
 * own data path, when it points at a key that some row reads.
 */
function sharedEntryIssues({ components }: A2uiSurface): A2uiSpecIssue[] {
  // Keys are compared instead of pointers, so that two pointers leading to one entry count as the
  // same. The set may hold null for a row without a pointer, which is why the test below rules out
  // an undefined pointer first.
  const keyOf = (pointer: string | undefined) => (pointer === undefined ? null : a2uiPointerKey(pointer))
  const gridKeys = new Set(components.filter(isWeeklyGridRow).map((row) => keyOf(dataPointerOf(row))))
  return components.flatMap((node) => {
    const pointer = dataPointerOf(node)
    if (isWeeklyGridRow(node) || pointer === undefined || !gridKeys.has(keyOf(pointer))) return []
    const message = `"${pointer}" is read week by week by a WeeklyGridRow — give this ${node.component} its own /sources key`
    return [{ path: `components.${node.id}.data.path`, message }]
  })
}

function rowIssues(spec: A2uiSurface, row: WeeklyGridRow): A2uiSpecIssue[] {
  const entry = ownEntry(spec.dataModel.sources, a2uiPointerKey(row.data.path))
  // Without an entry of its own source that a grid can read, there is no table of measures to
  // judge the row by, so this check stays silent.
  if (!entry || isA2uiDerivedDescriptor(entry) || !isA2uiWeeklyGridSource(entry.source)) return []
  const { source } = entry
  // Up to three findings per row. An absent "per" gives null like a passed check, and the filter
  // drops both.
  const issues = [
    measureIssue(row, 'measure', row.measure, source),
    row.per === undefined ? null : measureIssue(row, 'per', row.per, source),
    kindIssue(row, source),
  ]
  return issues.filter((issue) => issue !== null)
}

function measureIssue(
  { id }: WeeklyGridRow,
  field: 'measure' | 'per',
  measure: string,
  source: A2uiWeeklyGridSource,
): A2uiSpecIssue | null {
  // A null unit is the sign that the source's table doesn't offer this measure to a grid.
  if (weeklyGridMeasureUnit(source, measure) !== null) return null
  // The wording follows the source's grain: weekly figures are shown as they come, others are
  // summed from days.
  const how = weeklyGridSourceGrain(source) === 'week' ? 'show week by week' : 'add up day by day'
  const list = Object.keys(A2UI_WEEKLY_GRID_SOURCE_TABLE[source].measures).join(', ')
  const message = `"${measure}" is not a measure of ${source} a weekly grid can ${how} — it has: ${list}`
  return { path: `components.${id}.${field}`, message }
}

/** The first reason why a row can't show its measure as its kind. */
function kindIssue({ id, kind, measure, per }: WeeklyGridRow, source: A2uiWeeklyGridSource) {
  // Findings point at "kind" unless the fault lies in the divisor, where "per" is named instead.
  const issue = (message: string, field = 'kind'): A2uiSpecIssue => ({ path: `components.${id}.${field}`, message })
  // Comes before the units are looked up, so a money row on such a source gets this message even
  // if its measure is unknown.
  if (kind === 'money' && !weeklyGridSourceHasMoney(source)) {
    return issue(`${source} reports carry no currency, so a money row cannot read it — use "count"`)
  }
  const unit = weeklyGridMeasureUnit(source, measure)
  // Null stands both for no "per" and for an unknown one. The next test tells them apart by
  // looking at "per" itself.
  const perUnit = per === undefined ? null : weeklyGridMeasureUnit(source, per)
  // The measure's own rule speaks of an unknown one.
  if (unit === null || (per !== undefined && perUnit === null)) return null
  // A reported rate is final: it needs the kind "rate" and must not be divided again, so a "per"
  // beside it is refused.
  if (unit === 'rate') {
    const reported = `a rate ${source} reports for each week`
    if (kind !== 'rate') return issue(`"${measure}" is ${reported}, so its row is "rate"`)
    return per === undefined ? null : issue(`"${measure}" is already ${reported} — leave "per" out`, 'per')
  }
  if (unit === 'ratio') {
    return kind === 'ratio'
      ? null
      : issue(`"${measure}" is a ratio ${source} reports for each week, so its row is "ratio"`)
  }
  // From here on the measure is neither a rate nor a ratio, so the kinds left to accept are money,
  // count and a rate worked out of two counts.
  if (kind === 'ratio') return issue(`"${measure}" is not a ratio ${source} reports, so its row is not "ratio"`)
  if (perUnit === 'rate' || perUnit === 'ratio') {
    return issue(`"${per}" is a ${perUnit}, and a rate row divides one count by another — use a count for "per"`, 'per')
  }
  if (kind === 'money' && unit !== 'money') return issue(`"${measure}" is a count, so its row is "count", not "money"`)
  if (kind === 'count' && unit !== 'count') return issue(`"${measure}" is money, so its row is "money", not "count"`)
  // Without a "per" the second unit is null, so a rate row over a plain count that divides by
  // nothing is also caught here.
  if (kind === 'rate' && (unit !== 'count' || perUnit !== 'count')) {
    return issue('a rate divides one count by another — money cannot be part of a rate row')
  }
  return null
}

/**
 * Joins two checks: params that the grid owns but the entry sets otherwise, and params that the
 * source's own schema refuses.
 */
function paramsIssues(read: PlannedGridRead): A2uiSpecIssue[] {
  const { key, source, params, weeks } = read
  const base = `dataModel.sources.${key}.params`
  const conflicts = A2UI_WEEKLY_GRID_SOURCE_TABLE[source].ownedParams.flatMap((param) => {
    // Only params written in the entry are judged. One written as undefined still counts as
    // written.
    if (!params || !Object.hasOwn(params, param)) return []
    const message = weeklyGridOwnedParamConflict(source, param, params[param], weeks)
    return message === null ? [] : [{ path: `${base}.${param}`, message }]
  })
  // The schema is applied to the params built for the read, not to the entry's raw ones. A refusal
  // at ["filters", 0] is reported under the entry's params as ".params.filters.0".
  const refused = sourceParamsIssues(source, referenceReadParams(read), { validateSchema: true })
  return [...conflicts, ...refused.map(({ path, message }) => ({ path: [base, ...path].join('.'), message }))]
}

/** Why an entry can't set a param that the grid sets by itself. What it may set is still replaced. */
function weeklyGridOwnedParamConflict(
  source: A2uiWeeklyGridSource,
  param: string,
  value: unknown,
  weeks: number,
): string | null {
  const setsItself = `a weekly grid sets "${param}" itself — leave it out of this entry`
  switch (param) {
    // A value that isn't a readable range gets the general message. A readable one is accepted if
    // it could be the grid's window, and otherwise told that it asks for another period.
    case 'date_range': {
      const range = weeklyGridStatedRange(value)
      if (!range) return setsItself
      return couldBeGridWindow(range, weeks) ? null : weeklyGridOtherPeriodMessage(weeks, param)
    }
    // Compared strictly: for a grid of 8 weeks the number 8 passes, while 7 or the text "8"
    // doesn't.
    case 'last_weeks':
      return value === weeks ? null : weeklyGridOtherPeriodMessage(weeks, param)
    case 'limit':
      return typeof value === 'number' ? null : setsItself
    case 'grain':
      return value === 'week' ? null : 'a weekly grid reads week by week — "grain" must be "week" or left out'
    case 'dimensions': {
      const { name } = A2UI_WEEKLY_GRID_SOURCE_TABLE[source]
      // ["date", "yearMonth"] passes and ["date", "country"] doesn't. An empty list passes too,
      // since it splits by nothing.
      const isByTime = isStringList(value) && value.every((dimension) => GA4_TIME_DIMENSIONS.includes(dimension))
      const advice = '"dimensions" must be ["date"] or left out'
      return isByTime ? null : `a weekly grid reads ${name} day by day, split by nothing else — ${advice}`
    }
    // The remaining owned params are accepted as any list of strings, an empty one included.
    default:
      return isStringList(value) ? null : setsItself
  }
}

/**
 * Null unless both ends are strings and real calendar dates. Other fields of the value are left
 * behind.
 */
function weeklyGridStatedRange(value: unknown): StatedRange | null {
  if (!isRecord(value)) return null
  const { start_date, end_date } = value
  const isStated = typeof start_date === 'string' && typeof end_date === 'string'
  return isStated && isCalendarDate(start_date) && isCalendarDate(end_date) ? { start_date, end_date } : null
}

/**
 * Both ends are inclusive, hence the minus one: 4 weeks from Monday 2024-01-01 must end 27 days
 * later, on 2024-01-28. Today's date isn't consulted, so any window of the right length that
 * starts on a Monday passes.
 */
function couldBeGridWindow({ start_date, end_date }: StatedRange, weeks: number): boolean {
  return isIsoMonday(start_date) && end_date === addDays(start_date, weeks * 7 - 1)
}

function weeklyGridOtherPeriodMessage(weeks: number, param: string): string {
  return `"${param}" asks for another period than the grid's last ${weeks} whole weeks — leave it out of this entry`
}

/**
 * An absent or empty "dependsOnControls" is fine; a list with at least one control is reported.
 */
function controlIssues(spec: A2uiSurface, { key }: PlannedGridRead): A2uiSpecIssue[] {
  const entry = ownEntry(spec.dataModel.sources, key)
  if (!entry || isA2uiDerivedDescriptor(entry) || !entry.dependsOnControls?.length) return []
  const message = `"${key}" is read by a WeeklyGrid, which shows its own weeks and cannot follow a board control yet — remove "dependsOnControls" from this entry`
  return [{ path: `dataModel.sources.${key}.dependsOnControls`, message }]
}

function isStringList(value: unknown): value is readonly string[] {
  return Array.isArray(value) && value.every((each) => typeof each === 'string')
}
