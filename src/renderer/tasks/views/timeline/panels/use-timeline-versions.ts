import { useCallback, useMemo, useRef, useState } from 'react'
import { errorName } from '../../../../../bridge/error-name'
import type { TimelineChange, TimelineVersion } from '../../../../../bridge/tasks/saved-views'
import type { TaskDays, TaskScope } from '../../../../../bridge/tasks/task-view'
import { useLatest } from '../../../../shared/use-latest'
import { THROWN } from '../../../edits/save-failure'
import { previewDatesOf } from '../rows/task-dates'
import { VERSIONS_COPY } from '../timeline-copy'

export type TimelineVersionsControl = ReturnType<typeof useTimelineVersions>

type VersionsState =
  | { readonly status: 'loading' | 'not-available' | 'failed' }
  /** Newest first: the first version is the current state. */
  | { readonly status: 'ready'; readonly versions: readonly TimelineVersion[] }

const RESTORE_NOTES: Readonly<Record<string, string>> = {
  'changed-since': VERSIONS_COPY.changedSince,
  current: VERSIONS_COPY.isCurrent,
  refused: VERSIONS_COPY.refused,
}

/** Reads, names, previews and restores the versions of a place's timeline. Of overlapping reads the newest wins. */
export function useTimelineVersions(place: TaskScope, { from, to }: TaskDays, onRestored: () => void) {
  const { spaceId, folderId, listId } = place
  const scope = useMemo(() => ({ spaceId, folderId, listId }), [spaceId, folderId, listId])
  const [state, setState] = useState<VersionsState>({ status: 'loading' })
  // Apart from the state, so that a preview holds still while the versions are read again.
  const [changes, setChanges] = useState<readonly TimelineChange[]>([])
  const [previewing, preview] = useState<TimelineVersion | null>(null)
  const [restoring, setRestoring] = useState(false)
  const [note, setNote] = useState<string | null>(null)
  const reads = useRef(0)

  const read = useCallback(async () => {
    const number = ++reads.current
    setState({ status: 'loading' })
    const answer = await vemra.tasks
      .timelineVersions(scope, { from, to })
      .catch(logged('tasks.timeline_versions_failed'))
    if (number !== reads.current) return
    if (answer.status === 'ok') {
      setState({ status: 'ready', versions: answer.versions })
      setChanges(answer.changes)
    } else setState({ status: answer.status === 'not-available' ? 'not-available' : 'failed' })
  }, [scope, from, to])
  const latest = useLatest({ read, onRestored })

  /** Answers null, or the message to show. */
  async function name(version: TimelineVersion, text: string): Promise<string | null> {
    const answer = await vemra.tasks
      .nameTimelineVersion(scope, version.id, text.trim())
      .catch(logged('tasks.timeline_version_name_failed'))
    if (answer.status !== 'ok')
      return answer.status === 'refused' ? VERSIONS_COPY.nameRefused : VERSIONS_COPY.nameFailed
    const named = (one: TimelineVersion) => (one.id === answer.versionId ? { ...one, name: answer.name } : one)
    setState((now) => (now.status === 'ready' ? { ...now, versions: now.versions.map(named) } : now))
    preview((now) => now && named(now))
    return null
  }

  async function restore(version: TimelineVersion) {
    const newest = state.status === 'ready' ? state.versions[0] : undefined
    if (!newest) return
    setRestoring(true)
    setNote(null)
    const answer = await vemra.tasks
      .restoreTimelineVersion(scope, version.id, newest.lastSeq)
      .catch(logged('tasks.timeline_version_restore_failed'))
    setRestoring(false)
    if (answer.status === 'ok') {
      setNote(answer.restored ? VERSIONS_COPY.restored : VERSIONS_COPY.nothingRestored)
      preview(null)
      latest.current.onRestored()
    } else setNote(RESTORE_NOTES[answer.status] ?? VERSIONS_COPY.restoreFailed)
    if (answer.status === 'ok' || answer.status === 'changed-since') void latest.current.read()
  }

  const previewDates = useMemo(() => previewing && previewDatesOf(changes, previewing), [changes, previewing])
  return { state, read, previewing, preview, previewDates, name, restoring, restore, note }
}

const logged = (event: string) => (error: unknown) => {
  console.error(event, { error: errorName(error) })
  return THROWN
}
