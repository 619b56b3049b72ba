/*
 * Saves a theme choice through the bridge and gives a failure back as a passing message.
 */
import { useRef } from 'react'
import type { ThemeChoice } from '../../../bridge/settings/settings-state'
import { useTransientMessage } from '../../shared/use-transient-message'

const SAVE_FAILED = "Couldn't change the theme. Try again."

/** One save at a time. The new look arrives with the pushed settings. */
export function useSaveTheme() {
  // A ref and not state, because a second call before the next render must already see it. A
  // choice made during a save is dropped, not queued.
  const saving = useRef(false)
  const { message, say } = useTransientMessage()

  async function saveTheme(look: ThemeChoice) {
    if (saving.current) return
    saving.current = true
    say(null)
    try {
      await vemra.settings.setTheme(look)
    } catch (error) {
      console.error('logo_menu.save_theme_failed', error)
      say(SAVE_FAILED)
    } finally {
      saving.current = false
    }
  }
  return { message, save: (look: ThemeChoice) => void saveTheme(look) }
}
