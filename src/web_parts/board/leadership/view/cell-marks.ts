/*
 * Turns the overrides made on the board into the marks its cells show: who changed what and when,
 * with the new, source and previous values as text. boardCellMarks takes the whole list, settles
 * which mark a cell gets, and has cellMark build each one. Every value goes through
 * overrideValueText, which asks fieldFormat how that cell writes its figures, so a mark reads the
 * same as the cell it belongs to.
 */
import { ROSTER_ROLES, SERVICE_MIXES } from '../model/agency-input'
import { type AssumptionKey, isAssumptionKey, isCockpitAssumptionKey } from '../model/assumptions'
import {
  type OverrideEntity,
  type OverrideMark,
  type OverrideRowEntity,
  overrideCellId,
} from '../overrides/leadership-override'
import { ZELNOR_COMMISSIONS_SCALE_KEY } from '../overrides/override-fields'
import { formatHours, formatPct, formatPlain, formatUsd, NOT_AVAILABLE } from './figure-texts'
import type { BoardCellMark } from './leadership-board-view'
import { BOARD_ROSTER_ROLE_LABEL, SERVICE_MIX_LABEL } from './role-labels'

export const NOBODY = 'Nobody'
export const NO_CO_STRATEGIST = 'No co-strategist'
const ADDED_MARK_TEXT = 'Added on the board'
const REMOVED_MARK_TEXT = 'Removed on the board'

type NumberFormat = 'usd' | 'pct' | 'hours' | 'plain'
export type FieldFormat = 'person' | 'coPerson' | 'mix' | 'rosterRole' | 'text' | NumberFormat

/**
 * Keyed by entity and then by field. A field left out here isn't an error: fieldFormat falls back
 * to text for it, and a number then comes out through formatPlain, without a dollar or percent
 * sign.
 */
const ROW_FIELD_FORMAT: Readonly<Record<OverrideRowEntity, Readonly<Record<string, FieldFormat>>>> = {
  client: {
    mix: 'mix',
    complexity: 'plain',
    retainerPerMonth: 'usd',
    accountManager: 'person',
    croStrategist: 'person',
    coStrategist: 'coPerson',
    retentionStrategist: 'person',
    includedHours: 'hours',
    actualHours: 'hours',
  },
  roster: { role: 'rosterRole', accountsPlanned: 'plain', salaryPerMonth: 'usd' },
  production: { demandHours: 'hours', capacityHours: 'hours' },
  leadership: { pctOnDelivery: 'pct', pctOnRunningBusiness: 'pct', hourlyRate: 'usd' },
}

/**
 * The Record over AssumptionKey makes the compiler demand a format for a newly added key, which
 * the row formats above, keyed by plain strings, can't do.
 */
const ASSUMPTION_FORMAT: Readonly<Record<AssumptionKey, NumberFormat>> = {
  overageRatePerHour: 'usd',
  offshoreRatePerHour: 'usd',
  buildsPerMonth: 'plain',
  avgBuildPrice: 'usd',
  designHoursPerBuild: 'hours',
  designRatePerHour: 'usd',
  costPerOffshoreDev: 'usd',
  devsPerBuild: 'plain',
  projectedDesignHoursFactor: 'plain',
  goalBuilds: 'plain',
  goalDesignHours: 'hours',
  goalDevCostFactor: 'plain',
  accountsPerAccountManager: 'plain',
  accountsPerCroStrategist: 'plain',
  accountsPerRetentionStrategist: 'plain',
  targetOperatingMarginPct: 'pct',
  fixedDemandBuildAm: 'plain',
  fixedDemandBuildPm: 'plain',
  otherFixedCogs: 'usd',
  fixedOpex: 'usd',
  defaultAccountManagerCapacity: 'plain',
  defaultStrategistCapacity: 'plain',
  defaultIncludedHours: 'hours',
}

const NUMBER_TEXT: Readonly<Record<NumberFormat, (value: number) => string>> = {
  usd: formatUsd,
  pct: formatPct,
  hours: formatHours,
  plain: formatPlain,
}

function fieldFormat(entity: OverrideEntity, key: string, field: string): FieldFormat {
  if (entity !== 'assumption') {
    const formats = ROW_FIELD_FORMAT[entity]
    // The field is any string, so Object.hasOwn keeps an inherited name such as toString from
    // being taken for a format.
    return (Object.hasOwn(formats, field) && formats[field]) || 'text'
  }
  // For an assumption the key picks the format and the field is ignored. Cockpit keys and the
  // commissions scale are settled first, because ASSUMPTION_FORMAT has entries for AssumptionKey
  // alone. An unknown key is written as a plain number.
  if (isCockpitAssumptionKey(key)) return key === 'adminHoursPerMonth' ? 'hours' : 'usd'
  if (key === ZELNOR_COMMISSIONS_SCALE_KEY) return 'pct'
  return isAssumptionKey(key) ? ASSUMPTION_FORMAT[key] : 'plain'
}

/** A value as its cell shows it. */
export function overrideValueText(entity: OverrideEntity, key: string, field: string, value: unknown): string {
  const format = fieldFormat(entity, key, field)
  if (value === null || value === undefined) {
    // An emptied person cell is a real choice and reads as Nobody, while an emptied figure reads
    // as n/a.
    if (format === 'person') return NOBODY
    return format === 'coPerson' ? NO_CO_STRATEGIST : NOT_AVAILABLE
  }
  if (typeof value === 'number') return isNumberFormat(format) ? NUMBER_TEXT[format](value) : formatPlain(value)
  if (typeof value !== 'string') return NOT_AVAILABLE
  // A stored mix or role is shown by its label. A string that is no longer among the known ones
  // matches nothing and is shown as it stands.
  const mix = format === 'mix' && SERVICE_MIXES.find((known) => known === value)
  const role = format === 'rosterRole' && ROSTER_ROLES.find((known) => known === value)
  if (mix) return SERVICE_MIX_LABEL[mix]
  return role ? BOARD_ROSTER_ROLE_LABEL[role] : value
}

function isNumberFormat(format: FieldFormat): format is NumberFormat {
  return Object.hasOwn(NUMBER_TEXT, format)
}

function cellMark(mark: OverrideMark, state: BoardCellMark['state']): BoardCellMark {
  const { entity, key, field, version, movedToKey } = mark
  // Adding or removing a row has no cell value to compare, so the mark has a fixed sentence and
  // n/a for both the source and the previous text.
  const isRow = field === 'added' || field === 'removed'
  const textOf = (value: unknown) => (isRow ? NOT_AVAILABLE : overrideValueText(entity, key, field, value))
  const rowText = field === 'added' ? ADDED_MARK_TEXT : REMOVED_MARK_TEXT
  return {
    ...{ state, by: mark.updatedByName, at: mark.updatedAt, version },
    ...(movedToKey !== undefined && { movedFrom: key }),
    text: isRow ? rowText : textOf(mark.value),
    sourceText: textOf(mark.sourceValue),
    previousText: textOf(mark.previousValue),
  }
}

/** By cell. A change that was made on the cell itself wins over one that followed its row there. */
export function boardCellMarks(marks: readonly OverrideMark[]): Record<string, BoardCellMark> {
  const moved = marks.filter(({ movedToKey }) => movedToKey !== undefined)
  const own = marks.filter(({ movedToKey }) => movedToKey === undefined)
  // Object.fromEntries keeps the last entry for a repeated id. Moved marks therefore go first and
  // own marks after them; swapping the two would let a change that followed its row hide the one
  // made on the cell.
  const shown = [...moved, ...own].flatMap((mark) => {
    // An orphaned mark gets no cell. The check also narrows the state to the two that
    // BoardCellMark accepts.
    if (mark.state === 'orphaned') return []
    // The id uses the key the row has now, so the mark lands on the cell in view; cellMark keeps
    // the old key as movedFrom.
    const id = overrideCellId(mark.entity, mark.movedToKey ?? mark.key, mark.field)
    return [[id, cellMark(mark, mark.state)] as const]
  })
  return Object.fromEntries(shown)
}
