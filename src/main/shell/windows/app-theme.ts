import { nativeTheme } from 'electron'
import type { ThemeChoice } from '../../../bridge/settings/settings-state'
import type { SettingsStore } from '../settings/create-settings-store'

type ShownTheme = { readonly choice: ThemeChoice; readonly dark: boolean }

/** What the system draws now, which follows the person's choice. */
export const systemTheme = {
  choose(choice: ThemeChoice) {
    // On a Mac every choice is told as an update, even the same again. Whoever chooses at updates would never end.
    if (nativeTheme.themeSource !== choice) nativeTheme.themeSource = choice
  },
  isDark: () => nativeTheme.shouldUseDarkColors,
  onUpdated(listener: () => void) {
    nativeTheme.on('updated', listener)
    return () => void nativeTheme.off('updated', listener)
  },
}

/** Tells at once, at every change of the settings and at every change of the system's theme. */
export function followShownTheme(
  settings: Pick<SettingsStore, 'get' | 'onChanged'>,
  theme: typeof systemTheme,
  onShown: (shown: ShownTheme) => void,
): () => void {
  const tell = () => onShown({ choice: settings.get().theme, dark: theme.isDark() })
  const stops = [settings.onChanged(tell), theme.onUpdated(tell)]
  tell()
  return () => {
    for (const stop of stops) stop()
  }
}
