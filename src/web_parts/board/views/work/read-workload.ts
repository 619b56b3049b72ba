/*
 * Validates the workload payload and words the remarks that belong under it. One function narrows
 * unknown data into a reading or returns null, and the other turns that reading into a list of
 * captions. The captions trust the reading's types, so raw data has to go through the extraction
 * first. Unreadable figures stay null, apart from the counts that only feed captions, which become
 * 0.
 */
import { isRecord } from '../../contract/bound-answer'
import { numberOrNull, type PayloadRecord, recordsOf, textOrNull, textsOf } from '../../contract/payload-readers'

const CONFIDENCES = ['full', 'partial', 'unavailable'] as const

/** How people's hours and tasks spread over the teams. */
export type WorkloadDistributionReading = {
  readonly groupBy: 'team' | 'person'
  readonly value: number | null
  readonly rows: readonly WorkloadRow[]
  /** Over everybody, each person once: somebody in two teams stands in two rows. */
  readonly totals: Readonly<Record<'people' | 'projects' | 'hoursLogged' | 'openTasks', number | null>>
  /** The tools that it is based on. */
  readonly basis: readonly string[]
  /**
   * Required and checked, but no caption is derived from it.
   */
  readonly confidence: (typeof CONFIDENCES)[number]
  /** A tool that isn't connected. */
  readonly missing: { readonly connector: string; readonly message: string } | null
  /** Work of people whom nobody could match to a teammate. */
  readonly unmatched: Readonly<Record<UnmatchedKey, number>> | null
  readonly multiDivisionPeople: number
  readonly unassignedOpenTasks: number | null
  readonly windowDays: number | null
}

export type WorkloadFigureKey = 'loadRatio' | 'people' | 'projects' | 'hoursLogged' | 'capacityHours' | 'openTasks'

/**
 * Each figure can be null by itself, so a row with a label and no readable numbers is still kept.
 */
export type WorkloadRow = Readonly<Record<WorkloadFigureKey, number | null>> & {
  readonly label: string
  /** A person's teams. */
  readonly teams: readonly string[] | null
}

type UnmatchedKey = 'harvestPeople' | 'asanaPeople' | 'asanaUnknownAssignees' | 'hoursLogged' | 'openTasks'

export function extractWorkloadDistribution(data: unknown): WorkloadDistributionReading | null {
  // These four containers are required, though they may be empty: totals of {} pass and yield four
  // null figures.
  if (!isRecord(data) || !Array.isArray(data.rows) || !isRecord(data.totals) || !Array.isArray(data.basis)) return null
  const { groupBy, totals, missing, unmatched, window } = data
  const confidence = CONFIDENCES.find((known) => known === data.confidence)
  // An unknown grouping or confidence rejects the payload instead of falling back to a default,
  // since the grouping also names the field that holds each row's label.
  if ((groupBy !== 'team' && groupBy !== 'person') || !confidence) return null
  // A missing tool is reported only if both its message and its connector can be read; with one of
  // them alone, missing becomes null and no caption appears.
  const message = isRecord(missing) ? textOrNull(missing.message) : null
  const connector = isRecord(missing) ? textOrNull(missing.connector) : null
  return {
    ...{ groupBy, confidence },
    value: numberOrNull(data.value),
    rows: recordsOf(data.rows).flatMap((row) => workloadRow(row, groupBy) ?? []),
    totals: {
      people: numberOrNull(totals.people),
      projects: numberOrNull(totals.projects),
      hoursLogged: numberOrNull(totals.hoursLogged),
      openTasks: numberOrNull(totals.openTasks),
    },
    basis: textsOf(data.basis),
    missing: message !== null && connector !== null ? { connector, message } : null,
    unmatched: isRecord(unmatched) ? unmatchedWork(unmatched) : null,
    multiDivisionPeople: numberOrZero(data.multiDivisionPeople),
    unassignedOpenTasks: numberOrNull(data.unassignedOpenTasks),
    windowDays: isRecord(window) ? numberOrNull(window.days) : null,
  }
}

function workloadRow(row: PayloadRecord, groupBy: 'team' | 'person'): WorkloadRow | null {
  // The label sits under the grouping's own name: row.team for teams, row.person for people. A row
  // without that text returns null, which the caller's flatMap drops.
  const label = row[groupBy]
  if (typeof label !== 'string') return null
  return {
    label,
    teams: groupBy === 'person' && Array.isArray(row.teams) ? textsOf(row.teams) : null,
    loadRatio: numberOrNull(row.loadRatio),
    people: numberOrNull(row.people),
    projects: numberOrNull(row.projects),
    hoursLogged: numberOrNull(row.hoursLogged),
    capacityHours: numberOrNull(row.capacityHours),
    openTasks: numberOrNull(row.openTasks),
  }
}

/** Work that nobody reported needs no caption. */
function numberOrZero(value: unknown): number {
  return numberOrNull(value) ?? 0
}

function unmatchedWork(work: PayloadRecord): Readonly<Record<UnmatchedKey, number>> {
  return {
    harvestPeople: numberOrZero(work.harvestPeople),
    asanaPeople: numberOrZero(work.asanaPeople),
    asanaUnknownAssignees: numberOrZero(work.asanaUnknownAssignees),
    hoursLogged: numberOrZero(work.hoursLogged),
    openTasks: numberOrZero(work.openTasks),
  }
}

/** What was left out, counted twice or scaled. */
export function workloadCaptions(data: WorkloadDistributionReading): string[] {
  const { missing, multiDivisionPeople, unmatched, unassignedOpenTasks, windowDays } = data
  // Entries that don't apply come out as false, null or undefined, and the filter removes them
  // along with empty messages. What remains keeps this order on screen. Counts of 1 have their own
  // sentences because the verb changes too, and a count of 0 matches neither.
  return [
    missing?.message,
    multiDivisionPeople === 1 && '1 person is in more than one division and is counted in each',
    multiDivisionPeople > 1 &&
      `${countNoun(multiDivisionPeople, 'person', 'people')} are in more than one division and are counted in each`,
    unmatched && unmatchedCaption(unmatched),
    unassignedOpenTasks === 1 && '1 open Asana task has no assignee',
    unassignedOpenTasks !== null &&
      unassignedOpenTasks > 1 &&
      `${countNoun(unassignedOpenTasks, '', 'open Asana tasks')} have no assignee`,
    windowDays !== null && windowDays < 7 && `Over ${countNoun(windowDays, 'day', 'days')}, pro-rated to a week`,
  ].filter((caption): caption is string => typeof caption === 'string' && caption !== '')
}

function unmatchedCaption(work: Readonly<Record<UnmatchedKey, number>>): string | null {
  // Unmatched people without any hours or open tasks aren't worth a caption.
  if (work.hoursLogged <= 0 && work.openTasks <= 0) return null
  const harvest = work.harvestPeople
  // Both kinds of unmatched Asana people are told as one number: 1 and 1 become "2 Asana people".
  const asana = work.asanaPeople + work.asanaUnknownAssignees
  const sides = [
    ...(harvest > 0 ? [countNoun(harvest, 'Harvest person', 'Harvest people')] : []),
    ...(asana > 0 ? [countNoun(asana, 'Asana person', 'Asana people')] : []),
  ]
  // Hours or tasks can be there while neither side counts a person; then nobody can be named and
  // there is no caption.
  return sides.length > 0 ? `Work by ${sides.join(' and ')} could not be matched to a teammate` : null
}

function countNoun(count: number, one: string, many: string): string {
  // The fixed locale writes 1200 as "1,200" on every machine. The singular form is used for
  // exactly 1, so a caller that rules out 1 may pass an empty one.
  return `${count.toLocaleString('en-US')} ${count === 1 ? one : many}`
}
