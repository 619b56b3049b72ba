import { nativeTheme } from 'electron'
import type { ThemeChoice } from '../../../bridge/settings/settings-state'
import type { SettingsStore } from '../settings/create-settings-store'

export type ShownTheme = { readonly choice: ThemeChoice; readonly dark: boolean }

/** The native theme, which follows the person's choice. */
export const systemTheme = {
  choose(choice: ThemeChoice) {
    // On a Mac every assignment fires "updated", even of the same value, so a listener that assigns would loop.
    if (nativeTheme.themeSource !== choice) nativeTheme.themeSource = choice
  },
  isDark: () => nativeTheme.shouldUseDarkColors,
  onUpdated(listener: () => void) {
    nativeTheme.on('updated', listener)
    return () => void nativeTheme.off('updated', listener)
  },
}

/** Calls `onShown` immediately, and whenever the settings or the system's theme change. */
export function followShownTheme(
  settings: Pick<SettingsStore, 'get' | 'onChanged'>,
  theme: typeof systemTheme,
  onShown: (shown: ShownTheme) => void,
): () => void {
  const notify = () => onShown({ choice: settings.get().theme, dark: theme.isDark() })
  const stops = [settings.onChanged(notify), theme.onUpdated(notify)]
  notify()
  return () => {
    for (const stop of stops) stop()
  }
}
