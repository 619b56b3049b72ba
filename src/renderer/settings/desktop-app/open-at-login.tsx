/*
 * Shows the switch for opening the app at login, with the reason when it can't be used and a
 * button when the system wants approval. Three sources are laid over each other: the state that
 * the bridge pushes, a fresh read made on window focus, and a choice that is still pending. The
 * pending choice wins for the switch's position, then a reread made over the current push, then
 * the push itself. `useOpenAtLogin` does this merging, and the row only draws the result.
 */
import { useEffect, useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import type { LoginItemAvailability, LoginItemState } from '../../../bridge/settings/login-item-state'
import { Button } from '../../shared/controls/button'
import { SwitchRow } from '../../shared/controls/setting-row'
import { useAction } from '../../shared/reads/use-action'
import { useRetryableRemoteState } from '../../shared/reads/use-remote-state'
import { RowError, StatusRow } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import { Section } from '../section'
import { type SettingsSwitch, usePendingChoice } from '../use-settings-choice'

const OPEN_AT_LOGIN_COPY = {
  title: 'General',
  loading: 'Loading…',
  loadFailed: "Couldn't load this setting.",
  label: 'Open Vemra at login',
  description: 'Starts in the background',
  unsupportedSystem: "Vemra can't open at login on this computer. It works on Mac and Windows.",
  devCopy: "This copy of Vemra isn't installed, so it can't open at login.",
  outsideApplications: 'Move Vemra to your Applications folder to open it when you log in.',
  needsApproval: 'macOS needs your approval to open Vemra when you log in. Allow Vemra in Login Items.',
  openLoginItems: 'Open Login Items',
  openingLoginItems: 'Opening…',
  openLoginItemsFailed: "Couldn't open System Settings. Open Login Items there yourself.",
}
/** Why the switch can't be used. */
const REASONS: Readonly<Record<LoginItemAvailability, string | null>> = {
  available: null,
  'unsupported-system': OPEN_AT_LOGIN_COPY.unsupportedSystem,
  'dev-copy': OPEN_AT_LOGIN_COPY.devCopy,
  'outside-applications': OPEN_AT_LOGIN_COPY.outsideApplications,
}

const openAtLoginArea = (bridge: DesktopApi) => bridge.openAtLogin

export function OpenAtLogin() {
  const item = useOpenAtLogin()
  return (
    <Section title={OPEN_AT_LOGIN_COPY.title}>
      {item.status === 'loading' && <StatusRow>{OPEN_AT_LOGIN_COPY.loading}</StatusRow>}
      {item.status === 'error' && <ReadFailed message={OPEN_AT_LOGIN_COPY.loadFailed} onRetry={item.retry} />}
      {item.status === 'ready' && <OpenAtLoginRow {...item} />}
    </Section>
  )
}

/** The person can also change the item in the system's settings, so it is read again whenever the window gets the focus. */
function useOpenAtLogin() {
  const { view: pushed, retry } = useRetryableRemoteState(openAtLoginArea)
  // `over` is the pushed view that was current when the read began. It is kept only to be compared
  // by identity.
  const [reread, setReread] = useState<{ readonly state: LoginItemState; readonly over: object } | null>(null)
  const { pending, saveError, choose } = usePendingChoice(pushed, {
    label: OPEN_AT_LOGIN_COPY.label,
    save: vemra.openAtLogin.set,
    logName: 'settings.open_at_login_failed',
  })

  // The listener is replaced at each push, so that `readAgain` closes over the latest view. A
  // failed reread is only logged, and what is shown stays.
  useEffect(() => {
    const readAgain = () =>
      vemra.openAtLogin.getState().then(
        (state) => setReread({ state, over: pushed }),
        (error) => console.error('settings.open_at_login_reread_failed', error),
      )
    window.addEventListener('focus', readAgain)
    return () => window.removeEventListener('focus', readAgain)
  }, [pushed])

  // If view A is shown and a focus reads state S, S has `over` A and is shown. When B is pushed, A
  // is no longer `pushed`, so B shows, even if the read that began under A ends after B came. This
  // needs the hook to return the same object between pushes. A reread can also take the place of a
  // loading or failed view.
  const view = reread?.over === pushed ? reread.state : pushed // A later push wins.
  if (view.status !== 'ready') return { ...view, retry }
  // The switch shows the pending value first, so it moves at the press and falls back to the known
  // state once the choice is dropped.
  return { ...view, on: pending ? pending.value : view.on, saveError, setOn: choose }
}

function OpenAtLoginRow({ availability, on, needsApproval, saveError, setOn }: LoginItemState & SettingsSwitch) {
  const copy = OPEN_AT_LOGIN_COPY
  // A null reason means that the switch can be used. Any other reason disables it and takes the
  // line, even before the request for approval.
  const reason = REASONS[availability]
  const [openError, setOpenError] = useState<string | null>(null)
  return (
    <>
      <SwitchRow
        label={copy.label}
        line={reason ?? (needsApproval ? copy.needsApproval : copy.description)}
        checked={on}
        onChange={setOn}
        disabled={reason !== null}
        before={needsApproval && <OpenLoginItemsButton onError={setOpenError} />}
      />
      <RowError>{openError}</RowError>
      <RowError>{saveError}</RowError>
    </>
  )
}

/** Its error shows under the row, and goes away with the button. */
function OpenLoginItemsButton({ onError }: { onError: (error: string | null) => void }) {
  const { busy, error, run } = useAction(() => vemra.openAtLogin.openLoginItems(), {
    failed: OPEN_AT_LOGIN_COPY.openLoginItemsFailed,
    logName: 'settings.open_login_items_failed',
  })
  // The button is mounted only while approval is needed, so the error is handed up to the row. The
  // cleanup clears it on unmount and before each new value. `onError` must keep its identity, as a
  // state setter does, or the effect would run at every render.
  useEffect(() => {
    onError(error)
    return () => onError(null)
  }, [error, onError])
  return (
    <Button variant="secondary" size="bar" busy={busy} onClick={() => run()}>
      {busy ? OPEN_AT_LOGIN_COPY.openingLoginItems : OPEN_AT_LOGIN_COPY.openLoginItems}
    </Button>
  )
}
