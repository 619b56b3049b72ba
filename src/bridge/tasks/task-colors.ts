/** The colour family of a status. */
export type StatusTone = 'gray' | 'red' | 'amber' | 'green' | 'blue' | 'purple'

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

export function namedStatusColor(color: string | null): StatusColor | null {
  return nameOf(STATUS_COLOR_HEX, color)
}

/** Null for a colour that was picked elsewhere and is none of ours. */
export function swatchOf(color: string | null): TaskSwatch | null {
  return nameOf(SWATCH_HEX, color)
}

function nameOf<Name extends string>(table: Readonly<Record<Name, string>>, color: string | null): Name | null {
  const wanted = color?.trim().toLowerCase()
  for (const name in table) if (table[name] === wanted) return name
  return null
}
