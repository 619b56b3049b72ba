/*
 * Switches the workspace in a fixed order: the guarded screens save, then the kept text, then the
 * unsent work, and only then is main told. A step that throws leaves the later ones undone and
 * sets the error. Recordings are counted, too, to tell whether the switch was made during the one
 * still running.
 */
import { useState } from 'react'
import { saveKeptFirst } from '../kept-text/kept-saves'
import { useLeaveGuard } from '../navigation/leave-guard'
import { sendNow } from '../unsent/unsent-work'

const WORKSPACE_SWITCH_COPY = { failed: "Couldn't change the workspace. Try again." }

export type WorkspaceSwitch = ReturnType<typeof useWorkspaceSwitch>

/** Changes the workspace, once every screen with unsaved work has saved. */
export function useWorkspaceSwitch(recording: boolean) {
  const guard = useLeaveGuard()
  const [changing, setChanging] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // The count tells recordings apart: a switch during the first stores 1, and once a second starts
  // the count is 2, so `appliesNextCall` is false again.
  const [recordings, setRecordings] = useState({ running: recording, count: recording ? 1 : 0 })
  const [changedDuring, setChangedDuring] = useState<number | null>(null)
  if (recordings.running !== recording) {
    setRecordings({ running: recording, count: recordings.count + (recording ? 1 : 0) })
  }

  async function change(workspaceId: string) {
    // Taken from the render in which the choice was made, so a recording that starts during the
    // saves doesn't count.
    const during = recording ? recordings.count : null
    setError(null)
    setChangedDuring(null)
    setChanging(true)
    try {
      if (guard && !(await guard.saveFirst())) return // The screen that refused shows why.
      await saveKeptFirst()
      await sendNow()
      await vemra.workspace.choose(workspaceId)
      setChangedDuring(during)
    } catch (reason) {
      console.error('workspace.choose_failed', reason)
      setError(WORKSPACE_SWITCH_COPY.failed)
    } finally {
      setChanging(false)
    }
  }

  return {
    changing,
    error,
    /** The call that is being recorded stays in the workspace where it began. */
    appliesNextCall: recording && changedDuring === recordings.count,
    choose: (workspaceId: string) => void change(workspaceId),
  }
}
