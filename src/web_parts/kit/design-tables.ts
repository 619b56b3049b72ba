// The web app's design values as data. Stored colours and brands are compared with them; the gallery shows all.
import { STATUS_COLOR_HEX, SWATCH_HEX } from '../../bridge/tasks/task-colors'
import { TONE_CLASS } from '../../renderer/shared/controls/tone-class'

/**
 * Colours as data: what is stored on a status or a label, or handed to a canvas or a frame. Screens take their colours
 * from `tokens.css`, which follows the theme.
 */
export const colors = {
  statusTint: {
    open: '#71717a',
    inProgress: '#f59e0b',
    needsScheduling: '#71717a',
    needsRevision: '#dc2626',
    done: '#10b981',
    cancelled: '#ef4444',
  },
  statusNamedColors: namedColors(STATUS_COLOR_HEX),
  /** Taken by a series' rank, never by its label. In CSS they are `--chart-series-0` to `--chart-series-9`. */
  chartSeriesPalette: [
    { key: 'blue', light: '#6b84b0', dark: '#9db1d5' },
    { key: 'amber', light: '#b08535', dark: '#d6af66' },
    { key: 'teal', light: '#5d9f95', dark: '#8cc7be' },
    { key: 'rose', light: '#b06b86', dark: '#d59db3' },
    { key: 'olive', light: '#8a9152', dark: '#b9c079' },
    { key: 'violet', light: '#8b7ab1', dark: '#b8acd6' },
    { key: 'gray', light: '#8a8a92', dark: '#b2b2c0' },
    { key: 'terracotta', light: '#b5715a', dark: '#d8a18e' },
    { key: 'slate', light: '#6c89a9', dark: '#9db5cf' },
    { key: 'green', light: '#5d9e66', dark: '#8bc693' },
  ],
  labelPalette: namedColors(SWATCH_HEX),
} as const

export const typography = { caption: { lineHeight: '17px' } } as const

/** `text` and `border` are the light theme's values; `badgeTone` and `typography` are classes. */
export const tw = {
  text: { primary: '#122219', secondary: '#484948', muted: '#6E6E6E', green: '#0E5241' },
  border: { divider: '#F4F4F2' },
  badgeTone: { green: TONE_CLASS.green, amber: TONE_CLASS.amber, red: TONE_CLASS.red, zinc: TONE_CLASS.gray },
  typography: {
    display: 'type-display',
    page: 'type-page',
    title: 'type-title',
    heading: 'type-heading',
    body: 'type-body',
    bodyStrong: 'type-strong',
    caption: 'type-caption',
    label: 'type-label',
  },
} as const

function namedColors(hexByKey: Readonly<Record<string, string>>) {
  return Object.entries(hexByKey).map(([key, color]) => ({
    key,
    name: key.charAt(0).toUpperCase() + key.slice(1),
    color,
  }))
}
