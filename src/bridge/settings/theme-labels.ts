/*
 * Gives each theme choice its label; the `Record` type demands all three.
 */
import type { ThemeChoice } from './settings-state'

export const THEME_LABELS: Record<ThemeChoice, string> = { light: 'Light', dark: 'Dark', system: 'System' }
