/*
 * Offers rename, duplicate, pin and delete for one saved view. Rename is handed to the parent, and
 * delete asks for confirmation first. The three changes made here go through `run`, which supplies
 * the workspace, shows a toast for either outcome and tells the parent when a failed change may
 * still have been made. Each change calls its own success callback before that toast.
 */
import { Copy, Pencil, Pin, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { watchPerson } from '../../../renderer/shared/navigation/watch-person'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { useToast } from '../../kit/overlays/toasts'
import { describeWriteOutcome, mayBeDone } from '../../runtime/failures/describe-write-outcome'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { changeOk } from '../../runtime/relay/request-ok'
import { ContextMenu, type MenuPosition } from './context-menu'
import { type CreatedView, readCreatedSavedView, readSavedViewId, type SavedView } from './saved-view'

type Done = 'duplicated' | 'pinned' | 'deleted'
/**
 * The toasts need both forms: "duplicated" when it worked, "Couldn't duplicate" when it didn't.
 */
const VERBS: Readonly<Record<Done, string>> = { duplicated: 'duplicate', pinned: 'pin', deleted: 'delete' }

type TabMenuProps = {
  readonly view: SavedView
  readonly position: MenuPosition
  readonly opener: HTMLElement
  readonly onClose: () => void
  readonly onDeleted: (view: SavedView) => void
  /** `hasGoneOn`: the person is busy with something else by now. */
  readonly onDuplicated: (created: CreatedView, hasGoneOn: boolean) => void
  readonly onPinned: () => void
  readonly onRequestRename: (view: SavedView) => void
  /** No answer came, so the change may have been made. */
  readonly onUnconfirmed: () => void
}

/** What can be done with a saved view. Its requests outlive the menu. */
export function SavedViewTabContextMenu({ view, position, opener, onClose, ...on }: TabMenuProps) {
  const confirm = useConfirm()
  const { showToast } = useToast()
  const path = `/api/saved-views/${view.id}`
  // Taken once, when the menu mounts. A delete that is confirmed later still goes to the workspace
  // in which the menu was opened.
  const [begun] = useState(beginWork)

  // `change` has to throw for anything that isn't a confirmed success, as returning normally shows
  // the success toast. The error is handled here, which is why callers can drop the promise.
  async function run(done: Done, change: (workspaceId: string) => Promise<void>) {
    try {
      await change(begun.workspaceId)
      showToast({ message: `View "${view.name}" ${done}`, tone: 'success' })
    } catch (error) {
      showToast({ message: outcomeText(view, done, error), tone: 'error' })
      // A plain refusal changed nothing, so the parent hears only of errors after which its views
      // may be out of date.
      if (mayBeDone(error)) on.onUnconfirmed()
    }
  }

  const duplicate = () => {
    // Starts before the request, so that whatever the person does while waiting counts. The result
    // is asked for only once the answer is there.
    const hasGoneOn = watchPerson()
    return run('duplicated', async (workspaceId) => {
      const response = await changeOk('POST', `${path}/duplicate`, workspaceId)
      const created = readCreatedSavedView(await response.json().catch(() => null))
      // Without a readable id and type there is no view to open, so the answer is treated as a
      // failure, even with a good status.
      if (!created) throw new RequestFailure(response.status, null)
      on.onDuplicated(created, hasGoneOn())
    })
  }
  const pin = () =>
    run('pinned', async (workspaceId) => {
      const response = await changeOk('POST', `${path}/pin`, workspaceId)
      if (!readSavedViewId(await response.json().catch(() => null))) throw new RequestFailure(response.status, null)
      on.onPinned()
    })
  async function askToDelete() {
    const isSure = await confirm({
      title: `Delete view "${view.name}"?`,
      description: 'This removes the custom view tab for you. The underlying tasks and lists stay unchanged.',
      confirmLabel: 'Delete',
      tone: 'danger',
    })
    if (!isSure) return
    await run('deleted', async (workspaceId) => {
      // No body is read here, unlike for the other two: the parent gets the view that this menu
      // already holds.
      await changeOk('DELETE', path, workspaceId)
      on.onDeleted(view)
    })
  }

  return (
    <ContextMenu
      position={position}
      opener={opener}
      ariaLabel={`${view.name} view actions`}
      onClose={onClose}
      items={[
        { label: 'Rename', icon: <Pencil strokeWidth={1.5} />, onClick: () => on.onRequestRename(view) },
        { label: 'Duplicate', icon: <Copy strokeWidth={1.5} />, onClick: () => void duplicate() },
        { label: 'Pin', icon: <Pin strokeWidth={1.5} />, onClick: () => void pin() },
        {
          label: 'Delete',
          icon: <Trash2 strokeWidth={1.5} />,
          onClick: () => void askToDelete(),
          destructive: true,
          separatorBefore: true,
        },
      ]}
    />
  )
}

/**
 * Picks the words for a refusal, for no answer and for an answer that confirms nothing. For
 * "pinned" and a view "Mine" the first reads: Couldn't pin "Mine". The verb also ends the context,
 * as in `saved_views.pin`.
 */
function outcomeText({ name }: SavedView, done: Done, error: unknown): string {
  return describeWriteOutcome(
    `Couldn't ${VERBS[done]} "${name}".`,
    `We couldn't reach Vemra, so "${name}" may or may not have been ${done}. Check its tab before trying again.`,
    `"${name}" was probably ${done}, but we couldn't confirm it. Check its tab.`,
    error,
    { context: `saved_views.${VERBS[done]}` },
  )
}
