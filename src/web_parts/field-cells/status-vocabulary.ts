// What a status of a task is called, how it is painted, and what a picker offers.
import type { CSSProperties } from 'react'
import type { TaskPriority } from '../../bridge/tasks/task'
import {
  HOUSE_TONES,
  ISSUE_STATUSES,
  type IssueStatus,
  isCanonicalIssueStatus,
  STATUS_COLOR_TONE,
  type StatusTone,
  statusColorNameFor,
} from '../../bridge/tasks/task-colors'
import { TONE_CLASS } from '../../renderer/shared/controls/tone-class'
import { STATUS_COLOR_FILL } from '../../renderer/shared/tasks/status-colors'
import { colors } from '../kit/design-tables'

const CATEGORIES = ['open', 'active', 'done', 'cancelled'] as const
export type StatusCategory = (typeof CATEGORIES)[number]

/** A status as its list defines it. `color` is "#RRGGBB", or empty. */
export type StatusColumn = {
  readonly key: string
  readonly label: string
  readonly color: string
  readonly category?: string | null
}
export type StatusColumns = readonly StatusColumn[] | null | undefined

const CANONICAL_STATUS_TINT: Readonly<Record<IssueStatus, string>> = {
  open: colors.statusTint.open,
  in_progress: colors.statusTint.inProgress,
  needs_revision: colors.statusTint.needsRevision,
  needs_scheduling: colors.statusTint.needsScheduling,
  done: colors.statusTint.done,
  cancelled: colors.statusTint.cancelled,
}

export const CANONICAL_STATUS_LABEL: Readonly<Record<IssueStatus, string>> = {
  open: 'To do',
  in_progress: 'In progress',
  needs_revision: 'Review',
  needs_scheduling: 'Waiting',
  done: 'Done',
  cancelled: 'Cancelled',
}

/** The looks of the pills in task rows. */
export const XELU_PILL_CLASS: Readonly<Record<StatusTone, string>> = TONE_CLASS

/** @public */
export const STATUS_NAMED_COLORS = colors.statusNamedColors

const PRIORITY_TONES: Readonly<Record<TaskPriority, StatusTone>> = {
  urgent: 'red',
  high: 'amber',
  medium: 'blue',
  low: 'gray',
  none: 'default',
}

const STATUS_ACRONYMS = new Set(['API', 'CMS', 'ETA', 'PPC', 'PR', 'QA', 'SEO', 'UAT', 'UI', 'UX'])
const HEX_COLOR = /^#[0-9a-f]{6}$/i
const STATUS_KEY = /^[a-z0-9_-]{1,64}$/

const columnOf = (key: string, columns: StatusColumns) => columns?.find((column) => column.key === key)

export function resolveStatusTint(key: string, columns?: StatusColumns) {
  const column = columnOf(key, columns)
  if (column) {
    const tint = HEX_COLOR.test(column.color) ? column.color : CANONICAL_STATUS_TINT.open
    return { tint, label: column.label, resolvedFromOverride: true }
  }
  return isCanonicalIssueStatus(key)
    ? { tint: CANONICAL_STATUS_TINT[key], label: CANONICAL_STATUS_LABEL[key], resolvedFromOverride: false }
    : { tint: CANONICAL_STATUS_TINT.open, label: key.toUpperCase(), resolvedFromOverride: false }
}

export function xeluStatusTone(key: string): StatusTone | undefined {
  return isCanonicalIssueStatus(key) ? HOUSE_TONES[key] : undefined
}

export function xeluPriorityTone(priority: TaskPriority): StatusTone {
  return PRIORITY_TONES[priority]
}

/** Undefined for a colour that is none of ours: such a pill is painted with `pillStyleFor`. */
export function statusToneFor(key: string, columns?: StatusColumns): StatusTone | undefined {
  const house = xeluStatusTone(key)
  if (house) return house
  const color = columnOf(key, columns)?.color
  if (!color || !HEX_COLOR.test(color)) return HOUSE_TONES.open
  const name = statusColorNameFor(color)
  return name ? STATUS_COLOR_TONE[name] : undefined
}

/** Any tint as a pill: its hue stays, its lightness follows the theme. */
export function pillStyleFor(key: string, columns?: StatusColumns): { style: CSSProperties; label: string } {
  const { tint, label } = resolveStatusTint(key, columns)
  const ink = `oklch(from ${tint} var(--tint) min(c, 0.1) h)`
  const ground = `oklch(from ${tint} var(--tl) min(c * var(--tk), var(--tc)) h)`
  return { style: { color: ink, backgroundColor: `var(--pill-ground, ${ground})` }, label }
}

export function pillLabelFor(key: string, columns?: StatusColumns): string {
  return resolveStatusTint(key, columns).label
}

/** The list's own statuses, the canonical ones that it lacks, and the task's own if it is neither. */
export function statusOptionsFor(columns: StatusColumns, current: string): string[] {
  const keys = new Set([...(columns ?? []).map(({ key }) => key), ...ISSUE_STATUSES])
  if (current) keys.add(current)
  return [...keys]
}

/** The list's new order after a move among those shown. Hidden ones keep their places. Null when nothing moves. */
export function reorderedStatusKeys(
  all: readonly string[],
  shown: readonly string[],
  moved: string,
  target: string,
): string[] | null {
  const [from, to] = [shown.indexOf(moved), shown.indexOf(target)]
  if (from < 0 || to < 0 || from === to) return null
  const arranged = shown.toSpliced(from, 1).toSpliced(to, 0, moved)
  const isShown = new Set(shown)
  let next = 0
  return all.map((key) => (isShown.has(key) ? (arranged[next++] ?? key) : key))
}

export function statusCategoryFor(key: string, columns?: StatusColumns): StatusCategory {
  const category = columnOf(key, columns)?.category
  return CATEGORIES.find((known) => known === category) ?? inferStatusCategory(key)
}

export function inferStatusCategory(key: string): StatusCategory {
  if (key === 'done' || key === 'cancelled') return key
  return key === 'in_progress' || key === 'needs_revision' ? 'active' : 'open'
}

export function isTerminalStatus(key: string, columns?: StatusColumns): boolean {
  const category = statusCategoryFor(key, columns)
  return category === 'done' || category === 'cancelled'
}

export function isCompleteStatus(key: string, columns?: StatusColumns): boolean {
  return statusCategoryFor(key, columns) === 'done'
}

/** "needs_review" becomes "Needs review". */
export function humanizeStatusKey(key: string): string {
  if (isCanonicalIssueStatus(key)) return CANONICAL_STATUS_LABEL[key]
  return sentenceCaseLabel(key.replace(/[_-]+/g, ' ').trim().toUpperCase())
}

export function isStatusKeyShape(text: string): boolean {
  return STATUS_KEY.test(text)
}

/** Only a label that is all in capitals changes: "IN PROGRESS" becomes "In progress". */
export function sentenceCaseLabel(label: string): string {
  if (!/\p{Lu}/u.test(label) || /\p{Ll}/u.test(label)) return label
  return label
    .toLowerCase()
    .replace(/\p{L}+/gu, (word) => (STATUS_ACRONYMS.has(word.toUpperCase()) ? word.toUpperCase() : word))
    .replace(/\p{L}/u, (first) => first.toUpperCase())
}

/**
 * The class of a swatch in one of the named colours.
 *
 * @public
 */
export function statusColorLook(color: string): string {
  const name = statusColorNameFor(color)
  return STATUS_COLOR_FILL[name ?? 'default']
}
