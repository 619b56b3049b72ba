import { EventEmitter } from 'node:events'
import type { NativeTheme } from 'electron'

const drawn = {
  /** What the person chose for the whole computer. */
  systemIsDark: process.env.VEMRA_HOST_THEME === 'dark',
  chosen: 'system' as NativeTheme['themeSource'],
}
const events = new EventEmitter()
const isDark = () => (drawn.chosen === 'system' ? drawn.systemIsDark : drawn.chosen === 'dark')

/** Told also when nothing looks different now, as on a Mac. */
function change(next: Partial<typeof drawn>) {
  Object.assign(drawn, next)
  events.emit('updated')
}

export const nativeTheme = Object.defineProperties(events, {
  themeSource: { get: () => drawn.chosen, set: (chosen: NativeTheme['themeSource']) => change({ chosen }) },
  shouldUseDarkColors: { get: isDark },
}) as unknown as NativeTheme

export const changeSystemTheme = (theme: 'light' | 'dark') => change({ systemIsDark: theme === 'dark' })

/** What a page is told of the person's choices. */
export const mediaFeatures = () => [
  { name: 'prefers-color-scheme', value: isDark() ? 'dark' : 'light' },
  ...(process.env.VEMRA_HOST_REDUCED_MOTION === '1' ? [{ name: 'prefers-reduced-motion', value: 'reduce' }] : []),
]
