import { EventEmitter } from 'node:events'
import type { NativeTheme } from 'electron'

const theme = {
  /** What the person chose for the whole computer. */
  systemIsDark: process.env.VEMRA_HOST_THEME === 'dark',
  chosen: 'system' as NativeTheme['themeSource'],
}
const events = new EventEmitter()
const isDark = () => (theme.chosen === 'system' ? theme.systemIsDark : theme.chosen === 'dark')

/** Emits even when the effective theme stays the same, as macOS does. */
function change(next: Partial<typeof theme>) {
  Object.assign(theme, next)
  events.emit('updated')
}

export const nativeTheme = Object.defineProperties(events, {
  themeSource: { get: () => theme.chosen, set: (chosen: NativeTheme['themeSource']) => change({ chosen }) },
  shouldUseDarkColors: { get: isDark },
}) as unknown as NativeTheme

export const changeSystemTheme = (theme: 'light' | 'dark') => change({ systemIsDark: theme === 'dark' })

/** The media features that pages see. */
export const mediaFeatures = () => [
  { name: 'prefers-color-scheme', value: isDark() ? 'dark' : 'light' },
  ...(process.env.VEMRA_HOST_REDUCED_MOTION === '1' ? [{ name: 'prefers-reduced-motion', value: 'reduce' }] : []),
]
