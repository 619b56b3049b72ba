import type { StatusColor } from '../../../bridge/tasks/task-colors'

// biome-ignore format: in the two lines in which they are shown
export const TASK_STATUS_COLORS: readonly StatusColor[] = [
  'default', 'gray', 'brown', 'orange', 'yellow',
  'green', 'blue', 'purple', 'pink', 'red',
]

export const STATUS_COLOR_NAMES: Readonly<Record<StatusColor, string>> = {
  default: 'Default',
  gray: 'Gray',
  brown: 'Brown',
  orange: 'Orange',
  yellow: 'Yellow',
  green: 'Green',
  blue: 'Blue',
  purple: 'Purple',
  pink: 'Pink',
  red: 'Red',
}

/** Each is painted in a tone's ink, so that it suits the theme. */
export const STATUS_COLOR_FILL: Readonly<Record<StatusColor, string>> = {
  default: 'bg-edge',
  gray: 'bg-(--t-gray)',
  brown: 'bg-(--t-brown)',
  orange: 'bg-(--t-orange)',
  yellow: 'bg-(--t-yellow)',
  green: 'bg-(--t-leaf)',
  blue: 'bg-(--t-blue)',
  purple: 'bg-(--t-purple)',
  pink: 'bg-(--t-pink)',
  red: 'bg-(--t-red)',
}
