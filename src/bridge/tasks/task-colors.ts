/** The tone in which a status is painted. */
export type StatusTone = TaskSwatch | 'slate' | 'terra' | 'brown' | 'orange' | 'yellow' | 'leaf' | 'pink' | 'default'

/** The stored value only identifies the colour: each theme paints it in its own way. */
export const STATUS_COLOR_HEX = {
  default: '#6e6e6e',
  gray: '#5f5f68',
  brown: '#8a5a3c',
  orange: '#8a6a2e',
  yellow: '#5f6b3a',
  green: '#4c6b52',
  blue: '#31547a',
  purple: '#4b3e77',
  pink: '#8f3550',
  red: '#b42318',
} as const
export type StatusColor = keyof typeof STATUS_COLOR_HEX

export const STATUS_COLOR_TONE: Readonly<Record<StatusColor, StatusTone>> = {
  default: 'default',
  gray: 'gray',
  brown: 'brown',
  orange: 'orange',
  yellow: 'yellow',
  green: 'leaf',
  blue: 'blue',
  purple: 'purple',
  pink: 'pink',
  red: 'red',
}

/** The statuses that every list starts with, in the order of a picker. */
export const ISSUE_STATUSES = [
  'open',
  'in_progress',
  'needs_revision',
  'needs_scheduling',
  'done',
  'cancelled',
] as const
export type IssueStatus = (typeof ISSUE_STATUSES)[number]

/** They look the same everywhere, whatever colour is stored for them. */
export const HOUSE_TONES: Readonly<Record<IssueStatus, StatusTone>> = {
  open: 'slate',
  in_progress: 'amber',
  needs_revision: 'terra',
  needs_scheduling: 'slate',
  done: 'green',
  cancelled: 'gray',
}

/** The colours that the app offers for spaces and folders, in the picker's order. */
export const TASK_SWATCHES = ['gray', 'green', 'blue', 'purple', 'amber', 'red'] as const
export type TaskSwatch = (typeof TASK_SWATCHES)[number]

export const SWATCH_HEX: Readonly<Record<TaskSwatch, string>> = {
  gray: '#4b4c4b',
  green: '#0e5241',
  blue: '#31547a',
  purple: '#4b3e77',
  amber: '#8a5700',
  red: '#b42318',
}

export function isCanonicalIssueStatus(key: string): key is IssueStatus {
  return Object.hasOwn(HOUSE_TONES, key)
}

/** Null for a colour that was picked elsewhere and is none of ours. */
export function statusColorNameFor(color: string | null): StatusColor | null {
  return nameOf(STATUS_COLOR_HEX, color)
}

export function swatchOf(color: string | null): TaskSwatch | null {
  return nameOf(SWATCH_HEX, color)
}

function nameOf<Name extends string>(table: Readonly<Record<Name, string>>, color: string | null): Name | null {
  const wanted = color?.trim().toLowerCase()
  for (const name in table) if (table[name] === wanted) return name
  return null
}
