/*
 * Asks before a place is removed, sends the request and reports the outcome to the tree's owner. A
 * confirmed removal closes the dialog first and then hands over the item with a note; a failed one
 * leaves it open with the error, so that the person can try again or cancel. A list whose request
 * got no answer is remembered, because cancelling must then report that it may be gone.
 */
import { useId, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { withSubject } from '../../shared/navigation/late-notes'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { retireLiveUndo } from '../../shared/undo-offers'
import { NOT_KNOWN, unanswered } from '../../shared/writes/settle'
import { ownPlace } from '../screen/placed-scope'
import { ENTITY_OF, removeConfirm, STRUCTURE_COPY, structureDone } from '../structure/structure-copy'
import { useStructureRun } from '../structure/use-structure-run'
import type { TreeItem } from './tree-model'
import type { TreeChanges } from './use-tree-changes'

type TreeRemoveDialogProps = {
  readonly item: TreeItem
  readonly onClose: () => void
  readonly changes: TreeChanges
}

/** Confirms archiving a space or a list, or deleting a folder. */
export function TreeRemoveDialog({ item, onClose, changes }: TreeRemoveDialogProps) {
  const domId = useId()
  const { kind, id, name } = ownPlace(item)
  const entity = ENTITY_OF[kind]
  // Only a folder passes on how many lists it holds; a space or list passes 0.
  const { title, text, confirm } = removeConfirm(entity, name, item.kind === 'folder' ? item.folder.lists.length : 0)
  const { busy, error, run } = useStructureRun(name)
  // Stays set once a request went unanswered, even if a later try is refused, since the first may
  // have gone through.
  const [mayBeArchived, setMayBeArchived] = useState(false)

  async function send() {
    const answer = await vemra.tasks.remove({ kind, id })
    // Noted here because `run` hands back only whether it worked, as far as `remove` uses it.
    if (kind === 'list' && unanswered(answer)) setMayBeArchived(true)
    return answer
  }

  async function remove() {
    if (kind !== 'folder') retireLiveUndo() // Sends a delete that waits: in an archived place it would do nothing.
    const done = await run(send, entity, kind === 'folder' ? 'delete' : 'archive')
    if (!done) return
    onClose()
    changes.onRemoved(item, structureDone.removed(entity, name))
  }

  // Also runs when the dialog itself asks to close, so each way out without a success gives the
  // same report.
  function cancel() {
    onClose()
    if (mayBeArchived) changes.onMaybeArchived(id, withSubject(NOT_KNOWN, name))
  }

  const actions = (
    <>
      <Button data-autofocus variant="secondary" size="bar" disabled={busy} onClick={cancel}>
        {STRUCTURE_COPY.cancel}
      </Button>
      <Button variant="confirm-delete" size="bar" busy={busy} onClick={remove}>
        {confirm}
      </Button>
    </>
  )
  return (
    <ModalDialog open busy={busy} labelledBy={`${domId}-title`} describedBy={`${domId}-text`} onRequestClose={cancel}>
      <DialogContent titleId={`${domId}-title`} title={title} textId={`${domId}-text`} text={text} actions={actions}>
        {error && <FormError>{error}</FormError>}
      </DialogContent>
    </ModalDialog>
  )
}
