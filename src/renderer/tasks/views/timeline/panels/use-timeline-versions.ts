import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import type { TimelineChange, TimelineVersion } from '../../../../../bridge/tasks/saved-views'
import type { TaskDays, TaskScope } from '../../../../../bridge/tasks/task-view'
import { beginUndoableChange } from '../../../../shared/undo-offers'
import { useLatest } from '../../../../shared/use-latest'
import { NOT_KNOWN } from '../../../../shared/writes/settle'
import { useSayIfGone } from '../../../common/use-say-if-gone'
import { logged, mayBeDone } from '../../../edits/save-failure'
import { previewDatesOf } from '../rows/task-dates'
import { VERSIONS_COPY, versionLabel } from '../timeline-copy'

export type TimelineVersionsControl = ReturnType<typeof useTimelineVersions>

type VersionsState =
  | { readonly status: 'loading' | 'not-available' | 'failed' }
  /** Newest first: the first version is the current state. */
  | { readonly status: 'ready'; readonly versions: readonly TimelineVersion[] }

type VersionsOptions = {
  readonly isPanelOpen: boolean
  /** A read of the view is in flight. */
  readonly pending: boolean
  /** Changes whenever an edit has been saved. */
  readonly savesKey: unknown
  readonly onRestored: () => void
}

const RESTORE_NOTES: Readonly<Record<string, string>> = {
  'changed-since': VERSIONS_COPY.changedSince,
  current: VERSIONS_COPY.isCurrent,
  refused: VERSIONS_COPY.refused,
}

/** Reads, names, previews and restores the versions of a place's timeline. Of overlapping reads the newest wins. */
export function useTimelineVersions(place: TaskScope, { from, to }: TaskDays, options: VersionsOptions) {
  const { isPanelOpen, pending, savesKey, onRestored } = options
  const { spaceId, folderId, listId } = place
  const scope = useMemo(() => ({ spaceId, folderId, listId }), [spaceId, folderId, listId])
  const [state, setState] = useState<VersionsState>({ status: 'loading' })
  // Apart from the state, so that a preview holds still while the versions are read again.
  const [changes, setChanges] = useState<readonly TimelineChange[]>([])
  const [previewing, preview] = useState<TimelineVersion | null>(null)
  const [restoring, setRestoring] = useState(false)
  const [note, setNote] = useState<string | null>(null)
  const reads = useRef(0)
  const sayIfGone = useSayIfGone()

  /** Answers the versions, also when a newer read is shown in place of this one. */
  const readQuietly = useCallback(async () => {
    const number = ++reads.current
    const answer = await vemra.tasks
      .timelineVersions(scope, { from, to })
      .catch(logged('tasks.timeline_versions_failed'))
    const versions = answer.status === 'ok' ? answer.versions : null
    if (number !== reads.current) return versions
    if (answer.status === 'ok') {
      setState({ status: 'ready', versions: answer.versions })
      setChanges(answer.changes)
    } else setState({ status: answer.status === 'not-available' ? 'not-available' : 'failed' })
    return versions
  }, [scope, from, to])
  const read = useCallback(() => {
    setState({ status: 'loading' })
    void readQuietly()
  }, [readQuietly])
  const latest = useLatest({ read, onRestored })

  // A preview outlasts the panel, and needs the changes of every window that it is scrolled to.
  const isShown = isPanelOpen || previewing !== null
  useEffect(() => {
    if (isShown) read()
  }, [isShown, read])

  // Or the list would lack the person's own changes, and a restore would be refused for them. Never during a preview:
  // a restore must be based on what the person has seen.
  const followView = useEffectEvent(() => {
    if (isPanelOpen && previewing === null && state.status === 'ready') void readQuietly()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: a save is a moment at which to look again.
  useEffect(() => {
    if (!pending) followView()
  }, [pending, savesKey])

  /** Answers null, or the message to show. */
  async function name(version: TimelineVersion, text: string): Promise<string | null> {
    beginUndoableChange()
    const answer = await vemra.tasks
      .nameTimelineVersion(scope, version.id, text.trim())
      .catch(logged('tasks.timeline_version_name_failed'))
    if (mayBeDone(answer)) {
      const stored = (await readQuietly())?.find(({ id }) => id === version.id)
      return stored && (stored.name ?? '') === text.trim() ? null : NOT_KNOWN
    }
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
    beginUndoableChange()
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
    } else {
      const failure = RESTORE_NOTES[answer.status] ?? VERSIONS_COPY.restoreFailed
      setNote(failure)
      sayIfGone(failure, versionLabel(version))
      if (mayBeDone(answer)) latest.current.onRestored()
    }
    if (answer.status === 'ok' || answer.status === 'changed-since' || mayBeDone(answer)) latest.current.read()
  }

  const previewDates = useMemo(() => previewing && previewDatesOf(changes, previewing), [changes, previewing])
  return { state, read, previewing, preview, previewDates, name, restoring, restore, note }
}
