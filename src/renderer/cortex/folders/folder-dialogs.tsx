/*
 * Two dialogs change one folder: one renames it, the other deletes it. Each hands its request to
 * `run` from `useCortexChange`, along with the words for a failure, what to do on success, and a
 * check that looks for the folder in the tree again. The `state` that comes back drives the busy
 * labels, the locked controls and the error text. `onChanged` follows a request however it ends,
 * while `onClose` follows a success or a cancel.
 */
import { type FormEvent, useId, useState } from 'react'
import { CORTEX_FOLDER_NAME_MAX_LENGTH } from '../../../bridge/cortex/cortex-limits'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { selectText, TextField } from '../../shared/fields/text-field'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { CORTEX_COPY } from '../cortex-copy'
import { findRowNow } from '../tree/find-row-now'
import { failureOf, useCortexChange } from '../use-cortex-change'

const RENAME_WORDS = {
  refused: CORTEX_COPY.renameFolderRefused,
  failed: CORTEX_COPY.renameFolderFailed,
  maybe: CORTEX_COPY.folderChangeMaybe,
}
const DELETE_WORDS = {
  refused: CORTEX_COPY.deleteFolderRefused,
  failed: CORTEX_COPY.deleteFolderFailed,
  maybe: CORTEX_COPY.folderChangeMaybe,
}

type FolderDialogProps = {
  /**
   * Identifies the folder in the request and in the tree check afterwards, since the name may
   * change.
   */
  folderId: string
  /**
   * The saved name. A rename starts from it and is compared with it; the delete dialog quotes it
   * in its text.
   */
  name: string
  /** Called after every attempt: a write without an answer may still have been made. */
  onChanged: () => void
  onClose: () => void
}

export function FolderNameDialog({ folderId, name: savedName, onChanged, onClose }: FolderDialogProps) {
  const titleId = useId()
  // Takes the saved name once. A new `name` prop while the dialog is open doesn't overwrite what
  // has been typed.
  const [text, setText] = useState(savedName)
  // Set by a submit and cleared by the next edit, so the field doesn't complain while someone
  // empties it to type a new name.
  const [isBlank, setIsBlank] = useState(false)
  const { state, run } = useCortexChange('folder', savedName)
  const busy = state.status === 'busy'

  function submit(event: FormEvent) {
    event.preventDefault()
    // A submit that arrives during a request is dropped, so a rename under way isn't sent a second
    // time.
    if (busy) return
    // Outer spaces don't count. With "Plans" saved, " Plans " becomes "Plans" and closes the
    // dialog without a request, and a name of spaces alone is refused as blank.
    const name = text.trim()
    if (name === '') return setIsBlank(true)
    if (name === savedName) return onClose()
    // `finally` calls `onChanged` after a rejection too, and still passes the rejection on to
    // `run`. The last argument answers ok when the tree now has this folder under the trimmed
    // name. A folder that is missing or still has its old name gives null, which doesn't count as
    // proof.
    void run(
      () => vemra.cortex.renameFolder({ folderId, name }).finally(onChanged),
      RENAME_WORDS,
      onClose,
      async () =>
        (await findRowNow((node) => node.folderId === folderId))?.name === name ? ({ status: 'ok' } as const) : null,
    )
  }

  return (
    <ModalDialog open busy={busy} labelledBy={titleId} onRequestClose={onClose}>
      <form onSubmit={submit}>
        <DialogContent
          titleId={titleId}
          title={CORTEX_COPY.renameFolder}
          actions={
            <>
              <Button variant="secondary" size="bar" disabled={busy} onClick={onClose}>
                {CORTEX_COPY.cancel}
              </Button>
              <Button type="submit" size="bar" busy={busy}>
                {busy ? CORTEX_COPY.saving : CORTEX_COPY.save}
              </Button>
            </>
          }
        >
          <TextField
            ref={selectText}
            data-autofocus
            label={CORTEX_COPY.folderName}
            value={text}
            maxLength={CORTEX_FOLDER_NAME_MAX_LENGTH}
            autoComplete="off"
            readOnly={busy}
            error={isBlank ? CORTEX_COPY.folderNameRequired : failureOf(state)}
            onChange={({ target }) => {
              setText(target.value)
              setIsBlank(false)
            }}
          />
        </DialogContent>
      </form>
    </ModalDialog>
  )
}

export function DeleteFolderDialog(props: FolderDialogProps & { onDeleted: () => void }) {
  const { folderId, name, onChanged, onDeleted, onClose } = props
  // One id is the stem of two, `-title` and `-text`, which tie the heading and the warning to the
  // dialog.
  const id = useId()
  const { state, run } = useCortexChange('delete_folder', name)
  const busy = state.status === 'busy'
  const failure = failureOf(state)

  // The check is the reverse of the one for a rename: a folder that can no longer be found counts
  // as deleted, and one that is still in the tree gives null.
  function remove() {
    const send = () => vemra.cortex.deleteFolder({ folderId }).finally(onChanged)
    void run(
      send,
      DELETE_WORDS,
      () => {
        // Cancel calls `onClose` as well, so `onDeleted` is what tells the owner that the folder
        // has gone.
        onDeleted()
        onClose()
      },
      async () => ((await findRowNow((node) => node.folderId === folderId)) ? null : ({ status: 'ok' } as const)),
    )
  }

  return (
    <ModalDialog open busy={busy} labelledBy={`${id}-title`} describedBy={`${id}-text`} onRequestClose={onClose}>
      <DialogContent
        titleId={`${id}-title`}
        title={CORTEX_COPY.deleteFolderTitle}
        textId={`${id}-text`}
        text={CORTEX_COPY.deleteFolderText(name)}
        actions={
          <>
            <Button data-autofocus variant="secondary" size="bar" disabled={busy} onClick={onClose}>
              {CORTEX_COPY.cancel}
            </Button>
            <Button variant="confirm-delete" size="bar" busy={busy} onClick={remove}>
              {busy ? CORTEX_COPY.deleting : CORTEX_COPY.delete}
            </Button>
          </>
        }
      >
        {failure && <FormError>{failure}</FormError>}
      </DialogContent>
    </ModalDialog>
  )
}
