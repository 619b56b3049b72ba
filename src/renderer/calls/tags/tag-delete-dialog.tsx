/*
 * Asks for confirmation, deletes a tag and reports the end to its owner. `tagDeleteOutcome` turns
 * the answer into a message and a `gone` flag; `onDone` receives that for refusals and lost
 * answers too, so the dialog makes one attempt and leaves the message to the tab.
 */
import { useId } from 'react'
import type { CallTag } from '../../../bridge/calls/call-tags'
import { Button } from '../../shared/controls/button'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { useAction } from '../../shared/reads/use-action'
import type { PanelMessage } from '../../shared/states/review-message-line'
import { settle, unanswered } from '../../shared/writes/settle'
import { TAGS_COPY, tagDeleteConfirmTitle, tagDeletedMessage } from './tags-copy'

/**
 * `gone` is true when the tag was deleted now or was already missing. It stays false after a lost
 * answer, since the tag may still exist.
 */
export type TagDeleteOutcome = { readonly message: PanelMessage | null; readonly gone: boolean }

type TagDeleteDialogProps = {
  readonly tag: CallTag
  readonly onDone: (outcome: TagDeleteOutcome) => void
  readonly onCancel: () => void
  readonly returnFocus: (opener: HTMLElement | null) => void
}

/**
 * Statuses that have a text of their own; others fall back to the failure text in
 * `tagDeleteOutcome`.
 */
const REFUSAL_MESSAGES: Partial<Record<string, string>> = {
  'in-use': TAGS_COPY.deleteInUse,
  'not-found': TAGS_COPY.deleteGone,
  refused: TAGS_COPY.forbidden,
}
const FAILURE = { failed: TAGS_COPY.deleteFailed, logName: 'call_tags.delete_failed' }

/** Render it only while it is open. */
export function TagDeleteDialog({ tag, onDone, onCancel, returnFocus }: TagDeleteDialogProps) {
  const titleId = useId()
  const sayAfterLeaving = useSayAfterLeaving()
  // `busy` locks both buttons while the request is out. Only errors are passed to
  // `sayAfterLeaving`, with the tag's name, because the message must make sense without the dialog
  // around it.
  const { busy, run } = useAction(async () => {
    const outcome = await tagDeleteOutcome(tag)
    onDone(outcome)
    if (outcome.message?.tone === 'error') sayAfterLeaving(withSubject(outcome.message.text, tag.name))
  }, FAILURE)
  return (
    <ModalDialog open busy={busy} labelledBy={titleId} onRequestClose={onCancel} returnFocus={returnFocus}>
      <DialogContent
        titleId={titleId}
        title={tagDeleteConfirmTitle(tag.name)}
        text={TAGS_COPY.deleteConfirmBody}
        actions={
          <>
            <Button data-autofocus variant="secondary" size="bar" disabled={busy} onClick={onCancel}>
              {TAGS_COPY.deleteCancel}
            </Button>
            <Button variant="confirm-delete" size="bar" busy={busy} onClick={() => run()}>
              {TAGS_COPY.deleteConfirm}
            </Button>
          </>
        }
      />
    </ModalDialog>
  )
}

/** Deletes the tag, and says how that ended. */
async function tagDeleteOutcome({ id, name }: CallTag): Promise<TagDeleteOutcome> {
  const answer = await settle(FAILURE.logName, vemra.callTags.remove(id))
  const { status } = answer
  if (status === 'ok')
    return { message: { tone: 'success', text: tagDeletedMessage(name, answer.untaggedCalls) }, gone: true }
  if (status === 'forbidden') return { message: null, gone: false } // The next read shows the lost workspace.
  // A lost answer can't be called a failure, so its text says the tag may have been deleted.
  const failure = unanswered(answer) ? TAGS_COPY.mayHaveDeleted : FAILURE.failed
  // For example, 'in-use' gives `deleteInUse` with `gone` false, and 'not-found' gives
  // `deleteGone` with `gone` true.
  return { message: { tone: 'error', text: REFUSAL_MESSAGES[status] ?? failure }, gone: status === 'not-found' }
}
