/*
 * Asks for a new name of a saved view and sends it as a PATCH. Submitting trims the text, closes
 * without a request if nothing changed, and shows a refusal under the field if the name can't be
 * used. Otherwise the request runs while the modal can't be dismissed. Success is left to the
 * parent through `onRenamed`; a failure keeps the modal open with the typed text, so that it can
 * be sent again.
 */
import { type FormEvent, useState } from 'react'
import { TASK_SAVED_FILTER_NAME_MAX } from '../../../bridge/tasks/saved-views'
import { selectText, TextField } from '../../../renderer/shared/fields/text-field'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { Modal, ModalBody, ModalFooter, ModalHeader } from '../../kit/overlays/modal'
import { useToast } from '../../kit/overlays/toasts'
import { describeWriteOutcome } from '../../runtime/failures/describe-write-outcome'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { changeOk } from '../../runtime/relay/request-ok'
import { builtInLabelOf } from './built-in-tabs'
import { readSavedViewId, type SavedView } from './saved-view'

type RenameProps = {
  readonly view: SavedView
  readonly onClose: () => void
  readonly onRenamed: () => void
  /** No answer came, so it may have been renamed. */
  readonly onUnconfirmed: () => void
}

export function RenameSavedViewModal({ view, onClose, onRenamed, onUnconfirmed }: RenameProps) {
  const { showToast } = useToast()
  const [typed, setTyped] = useState(view.name)
  const [error, setError] = useState<string | null>(null)
  const [saving, setSaving] = useState(false)

  async function save(event: FormEvent) {
    event.preventDefault()
    // Enter in the field can submit the form again while a request is running.
    if (saving) return
    const name = typed.trim()
    // Comes before the checks, so an untouched name closes the modal even if it would be refused
    // as a new one.
    if (name === view.name) return onClose()
    const refusal = whyNot(name, view)
    if (refusal) return setError(refusal)

    setSaving(true)
    try {
      const response = await changeOk('PATCH', `/api/saved-views/${view.id}`, beginWork().workspaceId, { name })
      // A good status alone doesn't count. A body that isn't JSON becomes null, which holds no
      // view id, and so ends in the catch below like a failed request.
      if (!readSavedViewId(await response.json().catch(() => null))) throw new RequestFailure(response.status, null)
      showToast({ message: `View renamed to "${name}"`, tone: 'success' })
      onRenamed()
    } catch (failure) {
      const message = describeWriteOutcome(
        "Couldn't rename the view.",
        "We couldn't reach Vemra, so the view may or may not have been renamed. Check its tab before trying again.",
        "The view was probably renamed, but we couldn't confirm it. Check its tab before trying again.",
        failure,
        { context: 'saved_views.rename' },
      )
      setError(message)
      showToast({ message, tone: 'error' })
      onUnconfirmed()
    } finally {
      setSaving(false)
    }
  }

  return (
    <Modal open size="sm" dismissible={!saving} onClose={onClose}>
      <form onSubmit={save} className="flex min-h-0 flex-col">
        <ModalHeader title="Rename view" />
        <ModalBody>
          <TextField
            ref={selectText}
            label="Name"
            autoFocus
            autoComplete="off"
            value={typed}
            error={error}
            onChange={({ target }) => {
              // The error was about the earlier text, so it goes with the first change.
              setTyped(target.value)
              setError(null)
            }}
          />
        </ModalBody>
        <ModalFooter>
          <FoundationButton aria-disabled={saving} onClick={saving ? () => {} : onClose}>
            Cancel
          </FoundationButton>
          <FoundationButton type="submit" tone="primary" busy={saving}>
            {saving ? 'Saving…' : 'Save'}
          </FoundationButton>
        </ModalFooter>
      </form>
    </Modal>
  )
}

/** The field itself cuts nothing off, so that a pasted name is refused and not shortened. */
function whyNot(name: string, { viewType }: SavedView): string | null {
  // The name arrives trimmed, so one made of spaces alone is refused here too.
  if (name === '') return 'Name is required.'
  if (name.length > TASK_SAVED_FILTER_NAME_MAX) {
    return `Name must be ${TASK_SAVED_FILTER_NAME_MAX} characters or fewer.`
  }
  // A view named like the built-in tab of its own type gets no tab, so it would vanish from the
  // row. "Board" is refused for a board view, with "Board view" as the suggestion, but is allowed
  // for a list view. A null label falls through `&&` as "no refusal".
  const label = builtInLabelOf({ name, viewType })
  return label && `"${name}" is reserved for the built-in ${label} tab — try "${name} view" instead.`
}
