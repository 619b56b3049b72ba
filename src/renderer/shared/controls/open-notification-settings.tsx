/*
 * Asks the app to open the system's notification settings, and shows progress and failure beside
 * the button. The hook holds the action with its failure text and log name, so another control can
 * run it with a look of its own.
 */
import { FormError } from '../fields/form-error'
import { useAction } from '../reads/use-action'
import { Button } from './button'

export const OPEN_NOTIFICATION_SETTINGS_COPY = {
  open: 'Open notification settings',
  opening: 'Opening…',
  failed: "Couldn't open the settings. Try again.",
}

export function useOpenNotificationSettings() {
  return useAction(() => vemra.notifications.openSettings(), {
    failed: OPEN_NOTIFICATION_SETTINGS_COPY.failed,
    logName: 'notifications.open_settings_failed',
  })
}

/** Opens the system's notification settings. Render it only where `canOpenSettings` says that there are some. */
export function OpenNotificationSettings() {
  // While `busy`, the label changes too. An `error` appears below the button, which stays in place
  // for another try.
  const { busy, error, run } = useOpenNotificationSettings()
  return (
    <div className="grid justify-items-end gap-1">
      <Button variant="secondary" size="bar" busy={busy} onClick={() => run()}>
        {busy ? OPEN_NOTIFICATION_SETTINGS_COPY.opening : OPEN_NOTIFICATION_SETTINGS_COPY.open}
      </Button>
      {error && <FormError>{error}</FormError>}
    </div>
  )
}
