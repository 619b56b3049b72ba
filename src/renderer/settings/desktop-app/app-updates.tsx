/*
 * Turns the pushed state of the app's updates into one settings row. A download shows its version,
 * a ready update offers a restart, and the idle and checking statuses share a row with a button to
 * check. Pressing a button only starts an action: what the row says next comes from the pushed
 * status, while the action adds its own busy mark and error. `recording` holds back the restart
 * during a call.
 */
import { type ReactNode, useState } from 'react'
import type { ReadyUpdate } from '../../../bridge/updates/update-state'
import { Button } from '../../shared/controls/button'
import { SettingRow } from '../../shared/controls/setting-row'
import { updatesArea } from '../../shared/reads/state-areas'
import { useAction } from '../../shared/reads/use-action'
import { useRetryableRemoteState } from '../../shared/reads/use-remote-state'
import { RestartProblemMessage, UPDATE_COPY, useRestartToUpdate } from '../../shared/updates/restart-to-update'
import { RowError, UnderRow } from '../page-pieces'
import { ReadFailed } from '../read-failed'

const UPDATE_ROW_COPY = {
  loading: 'Checking for updates…',
  error: "Couldn't read whether an update is available.",
  unavailable: "This copy of Vemra doesn't update itself.",
  check: 'Check for updates',
  alreadyChecking: 'Vemra is checking for updates.',
  checkFailed: "Couldn't check for updates. Try again.",
  downloading: (version: string) => `Downloading version ${version}…`,
  ready: (version: string) => `${version} is ready`,
}
const LOOK_COPY = {
  checking: 'Checking for updates…',
  'up-to-date': 'Up to date',
  failed: "Couldn't check for updates. Vemra tries again later.",
}

/** The row that says whether this copy is up to date, and offers the next step. */
export function AppUpdates({ label, recording }: { label: ReactNode; recording: boolean }) {
  const { view, retry } = useRetryableRemoteState(updatesArea)
  switch (view.status) {
    // Both statuses are also keys of `UPDATE_ROW_COPY`, so the status itself picks the line.
    // Renaming one means renaming the other.
    case 'loading':
    case 'unavailable':
      return <SettingRow label={label} line={UPDATE_ROW_COPY[view.status]} lineIsStatus />
    case 'error':
      return <ReadFailed label={label} message={UPDATE_ROW_COPY.error} onRetry={retry} />
    case 'downloading':
      return <SettingRow label={label} line={UPDATE_ROW_COPY.downloading(view.version)} lineIsStatus />
    case 'ready':
      // Keyed, so that a problem from before a call is gone after it.
      return <RestartRow key={String(recording)} label={label} update={view} recording={recording} />
    // What is left must be a key of `LOOK_COPY`, since `CheckForUpdates` accepts nothing else.
    default:
      return <CheckForUpdates label={label} status={view.status} />
  }
}

function CheckForUpdates({ label, status }: { label: ReactNode; status: keyof typeof LOOK_COPY }) {
  const { busy, error, run } = useAction(() => vemra.updates.check(), {
    failed: UPDATE_ROW_COPY.checkFailed,
    logName: 'settings.check_for_updates_failed',
  })
  // A status that arrives after a failed press says more than that press's error.
  const [seen, setSeen] = useState({ status, isErrorOutdated: false })
  // Setting state while rendering makes React render again at once, and the comparison stops it
  // after one round. If a press failed under 'up-to-date' and 'failed' then arrives, `busy` is
  // false, so the error is marked outdated and hidden. A status that arrives while the press is
  // still running leaves the mark off, so an error that follows still shows.
  if (status !== seen.status) setSeen({ status, isErrorOutdated: !busy })

  function check() {
    // A new press must clear the mark, or its own error would stay hidden.
    setSeen({ status, isErrorOutdated: false })
    run()
  }

  // `busy` covers the time between the press and the pushed 'checking' status, so the line and the
  // button change at once.
  const isChecking = busy || status === 'checking'
  const button = (
    <Button
      variant="secondary"
      size="bar"
      disabledReason={isChecking ? UPDATE_ROW_COPY.alreadyChecking : null}
      onClick={check}
    >
      {UPDATE_ROW_COPY.check}
    </Button>
  )
  return (
    <>
      <SettingRow label={label} line={LOOK_COPY[isChecking ? 'checking' : status]} lineIsStatus controls={button} />
      <RowError>{seen.isErrorOutdated ? null : error}</RowError>
    </>
  )
}

function RestartRow({ label, update, recording }: { label: ReactNode; update: ReadyUpdate; recording: boolean }) {
  const { busy, problem, run } = useRestartToUpdate(update.installFailed)
  // One text serves as the row's line and as the reason the button is disabled. When it is null,
  // the line names the ready version and the button works.
  const waits = recording ? UPDATE_COPY.waitForCall : null
  const button = (
    <Button size="bar" busy={busy} disabledReason={waits} onClick={run}>
      {busy ? UPDATE_COPY.restarting : UPDATE_COPY.restart}
    </Button>
  )
  return (
    <>
      <SettingRow label={label} line={waits ?? UPDATE_ROW_COPY.ready(update.version)} lineIsStatus controls={button} />
      {problem && !recording && (
        <UnderRow>
          <RestartProblemMessage problem={problem} />
        </UnderRow>
      )}
    </>
  )
}
