import { useEffect, useMemo, useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { watchPerson } from '../../shared/navigation/watch-person'
import { toastsFromHere } from '../../shared/overlays/toast-list'
import { beginWork } from '../../shared/unsent/begin-work'
import { useLatest } from '../../shared/use-latest'
import { UNDO_COPY } from '../common/tasks-copy'
import type { TaskUndo } from '../data/use-task-undo'
import { folderScope, ownPlace, placeOf, scopeKey, spaceScope } from '../screen/placed-scope'
import { STRUCTURE_COPY } from '../structure/structure-copy'
import { type Answer, structureFailure, structureThrew } from '../structure/use-structure-run'
import type { SharePlace, TreeItem } from './tree-model'

/** How the parts of the tree report what they have done. */
export type TreeChanges = {
  readonly onChanged: (note: string) => void
  /** `hasGoneOn` is what `watchPerson` gave when the person asked for it. */
  readonly onCreated: (scope: TaskScope, note: string, hasGoneOn: () => boolean) => void
  readonly onShare: (place: SharePlace) => void
  /** With the message of a drop that failed. */
  readonly onMoved: (failure: string | null) => void
  readonly onRemoved: (item: TreeItem, note: string) => void
  /** No answer came to the archiving of a list. */
  readonly onMaybeArchived: (listId: string, note: string) => void
}

/** Shows a note. `about` names its place once another one is open, or none. */
export type SayNote = (text: string, about?: string) => void

/** A new place, which opens once the tree holds it, unless the person has gone on from `openedAt` by then. */
type PendingPlace = {
  readonly scope: TaskScope
  /** The place that was open when it was made, or null. */
  readonly openedAt: string | null
  readonly hasGoneOn: () => boolean
}

type TreeNote = {
  readonly id: number
  readonly text: string
  readonly isError: boolean
}

type TreeChangesOptions = {
  readonly share: (place: SharePlace) => void
  readonly spaces: SpaceTree | null
  readonly scope: TaskScope | null
  readonly open: (scope: TaskScope) => void
  readonly refreshTree: () => void
  /** Reads the open view again, where there is one. */
  readonly refreshView?: () => void
  readonly offerChange: TaskUndo['offerChange']
}

/**
 * What follows a change of the structure: a note, fresh reads, and sometimes another open place. Every function that
 * it returns is the same on every render, and acts on the newest options.
 */
export function useTreeChanges(options: TreeChangesOptions) {
  const [note, setNote] = useState<TreeNote | null>(null)
  const [pending, setPending] = useState<PendingPlace | null>(null)
  const latest = useLatest(options)
  const sayAfterLeaving = useSayAfterLeaving()

  const { spaces, open } = options
  useEffect(() => {
    if (!spaces || !pending || !placeOf(spaces, pending.scope)) return
    setPending(null)
    const { openedAt, hasGoneOn } = pending
    const { scope } = latest.current
    const isStillThere = openedAt === null || (scope && scopeKey(scope)) === openedAt
    if (isStillThere && !hasGoneOn()) open(pending.scope)
  }, [spaces, pending, open, latest])

  const actions = useMemo(() => {
    let noteCount = 0
    function show(text: string, { isError = false, about }: { isError?: boolean; about?: string } = {}) {
      const { spaces, scope } = latest.current
      const open = spaces && placeOf(spaces, scope)
      const isAboutOpen = open && ownPlace(open).name === about
      noteCount += 1
      setNote({ id: noteCount, text: isAboutOpen ? text : withSubject(text, about), isError })
      sayAfterLeaving(withSubject(text, about))
    }
    const sayFailure: SayNote = (text, about) => show(text, { isError: true, about })
    const closeNote = () => setNote(null)
    const refreshTree = () => latest.current.refreshTree()
    function refreshAll() {
      refreshTree()
      latest.current.refreshView?.()
    }

    /** Opens the place as soon as a read of the tree holds it. */
    function openWhenRead(scope: TaskScope, text: string, hasGoneOn = watchPerson()) {
      const { scope: opened } = latest.current
      setPending({ scope, openedAt: opened && scopeKey(opened), hasGoneOn })
      show(text)
      refreshTree()
    }

    /** Answers whether the list is back. */
    async function restoreList(listId: string, workspaceId: string) {
      closeNote()
      const answer = await vemra.tasks
        .restoreList(listId, workspaceId)
        .catch(structureThrew('tasks.list_restore_failed'))
      if (answer?.status === 'ok') show(STRUCTURE_COPY.listRestored)
      else sayFailure(restoreFailure(answer))
      refreshAll() // Also after a failure: the list may be back all the same.
      return answer?.status === 'ok' || answer?.status === 'not-archived'
    }

    /** The offer outlives the screen as a note of the frame, since nothing else here brings a list back. */
    function offerList(listId: string, message: string) {
      const { showToast } = toastsFromHere()
      const { workspaceId } = beginWork()
      const undo = async () => {
        if (!(await restoreList(listId, workspaceId))) leave()
      }
      const leave = () => void showToast({ message, action: { label: UNDO_COPY.undo, onClick: undo } })
      closeNote()
      latest.current.offerChange({ message, toast: true, undo, leave })
    }

    const changes: TreeChanges = {
      onChanged(text) {
        show(text)
        refreshAll()
      },
      onCreated: openWhenRead,
      onShare: (place) => latest.current.share(place),
      onMoved(failure) {
        refreshAll()
        if (failure !== null) sayFailure(failure)
      },
      onRemoved(item, text) {
        const { spaces, scope, open } = latest.current
        const parent = spaces && holdsScope(item, spaces, scope) && parentOf(item, spaces)
        if (parent) open(parent)
        refreshAll()
        if (item.list) offerList(item.list.id, text)
        else show(text)
      },
      onMaybeArchived: offerList,
    }
    const say: SayNote = (text, about) => show(text, { about })
    return { changes, refreshTree, sayFailure, closeNote, openWhenRead, say }
  }, [latest, sayAfterLeaving])

  return { note, ...actions }
}

function holdsScope(item: TreeItem, spaces: SpaceTree, scope: TaskScope | null): boolean {
  const placed = placeOf(spaces, scope)
  return placed?.[item.kind]?.id === ownPlace(item).id
}

/** The place to open instead of one that was removed. */
function parentOf({ kind, space, folder }: TreeItem, spaces: SpaceTree): TaskScope | null {
  if (kind === 'list' && folder) return folderScope(space.id, folder.id)
  const next = kind === 'space' ? spaces.find(({ id }) => id !== space.id) : space
  return next ? spaceScope(next.id) : null
}

function restoreFailure(answer: Answer | null): string {
  if (!answer) return STRUCTURE_COPY.listNotRestored
  if (answer.status === 'not-archived') return STRUCTURE_COPY.listAlreadyActive
  if (answer.status === 'changed-meanwhile') return STRUCTURE_COPY.listRestoreChanged
  return structureFailure(answer, 'List', 'restore')
}
