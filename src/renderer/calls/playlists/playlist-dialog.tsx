/*
 * Asks for a playlist's name, or for a confirmation, sends the change to the platform and turns
 * its answer into what the owner does next. One submit runs through send, settle and
 * playlistOutcome. The result goes both into local state, which shows the errors, and to
 * onOutcome, where the owner closes the dialog and rereads as told. The pieces share the
 * PlaylistChange union: its kind picks the texts, the call and the handling of a missing answer.
 */
import { type FormEvent, useId, useRef, useState } from 'react'
import type { PlaylistSummary } from '../../../bridge/calls/playlist'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { TextField } from '../../shared/fields/text-field'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { settle, unanswered } from '../../shared/writes/settle'
import {
  PLAYLIST_NAME_INPUT_MAX_LENGTH,
  PLAYLISTS_COPY,
  playlistDeleteConfirmText,
  playlistNameProblem,
} from './playlists-copy'
import type { NoticeOutcome } from './use-playlist-notice'

/**
 * A create carries no playlist, so code has to check the kind before it reads change.playlist.
 */
export type PlaylistChange =
  { readonly kind: 'create' } | { readonly kind: 'rename' | 'delete'; readonly playlist: PlaylistSummary }
/**
 * close and reread are independent: a rename without an answer keeps the dialog open and still has
 * the list read again.
 */
export type PlaylistOutcome = NoticeOutcome & { readonly close: boolean; readonly fieldError?: string }

type PlaylistDialogProps = {
  readonly change: PlaylistChange
  /** Called for every answer. The owner unmounts the dialog when the outcome says `close`. */
  readonly onOutcome: (outcome: PlaylistOutcome) => void
  readonly onCancel: () => void
  readonly returnFocus: (opener: HTMLElement | null) => void
}

const WORDS = {
  create: { title: PLAYLISTS_COPY.createTitle, submit: PLAYLISTS_COPY.create },
  rename: { title: PLAYLISTS_COPY.renameTitle, submit: PLAYLISTS_COPY.save },
  delete: { title: PLAYLISTS_COPY.deleteTitle, submit: PLAYLISTS_COPY.delete },
}

/** Creates, renames or deletes a playlist. */
export function PlaylistDialog({ change, onOutcome, onCancel, returnFocus }: PlaylistDialogProps) {
  const titleId = useId()
  // Taken from change at mount and not updated after that, so a new change needs a new mount. A
  // delete shows no field, so name stays the playlist's own name and serves the confirmation text.
  const [name, setName] = useState(change.kind === 'create' ? '' : change.playlist.name)
  const [outcome, setOutcome] = useState<PlaylistOutcome | null>(null)
  const [busy, setBusy] = useState(false)
  // A ref, because busy changes with the next render and a second submit before that would still
  // see false.
  const isSending = useRef(false)
  const sayAfterLeaving = useSayAfterLeaving()
  const isDelete = change.kind === 'delete'

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (isSending.current) return
    isSending.current = true
    setBusy(true)
    setOutcome(null)
    // The name is passed twice: once to be sent, and once so that an invalid-name answer can be
    // explained. The resets below run only if settle resolves.
    const next = playlistOutcome(change.kind, await settle('playlists.change_failed', send(change, name)), name)
    isSending.current = false
    setBusy(false)
    setOutcome(next)
    onOutcome(next)
    // onOutcome may already have led the owner to drop this dialog, so a failure is also handed on
    // with the name as its subject. A success has neither text and says nothing.
    const failure = next.notice ?? next.fieldError
    if (failure) sayAfterLeaving(withSubject(failure, name))
  }

  return (
    <ModalDialog open busy={busy} labelledBy={titleId} onRequestClose={onCancel} returnFocus={returnFocus}>
      <form onSubmit={submit}>
        <DialogContent
          titleId={titleId}
          title={WORDS[change.kind].title}
          text={isDelete && <span className="wrap-anywhere">{playlistDeleteConfirmText(name)}</span>}
          actions={
            <>
              <Button
                data-autofocus={isDelete || undefined}
                variant="secondary"
                size="bar"
                disabled={busy}
                onClick={onCancel}
              >
                {PLAYLISTS_COPY.cancel}
              </Button>
              <Button type="submit" variant={isDelete ? 'confirm-delete' : 'primary'} size="bar" busy={busy}>
                {WORDS[change.kind].submit}
              </Button>
            </>
          }
        >
          {!isDelete && (
            <TextField
              data-autofocus
              label={PLAYLISTS_COPY.nameLabel}
              placeholder={PLAYLISTS_COPY.namePlaceholder}
              autoComplete="off"
              maxLength={PLAYLIST_NAME_INPUT_MAX_LENGTH}
              readOnly={busy}
              value={name}
              onChange={(event) => setName(event.target.value)}
              error={outcome?.fieldError}
            />
          )}
          {outcome?.notice && <FormError>{outcome.notice}</FormError>}
        </DialogContent>
      </form>
    </ModalDialog>
  )
}

function send(change: PlaylistChange, name: string): Promise<{ readonly status: string }> {
  if (change.kind === 'create') return vemra.playlists.create({ name })
  const playlistId = change.playlist.id
  return change.kind === 'rename' ? vemra.playlists.rename({ playlistId, name }) : vemra.playlists.remove(playlistId)
}

function playlistOutcome(
  kind: PlaylistChange['kind'],
  answer: { readonly status: string },
  name: string,
): PlaylistOutcome {
  if (answer.status === 'ok') return { close: true, reread: true }
  if (answer.status === 'invalid-name') return { close: false, reread: false, fieldError: playlistNameProblem(name) }
  if (answer.status === 'not-found') return { close: true, reread: true, notice: PLAYLISTS_COPY.deletedElsewhere }
  // Reached by the statuses not named above. An unanswered change may have happened, so the list
  // is read again; another status closes the dialog with saveFailed and no read.
  return unanswered(answer) ? mayNotHaveLanded(kind) : { close: true, reread: false, notice: PLAYLISTS_COPY.saveFailed }
}

/** A rename can be repeated safely, so its dialog stays. Repeating a create could make a second playlist. */
function mayNotHaveLanded(kind: PlaylistChange['kind']): PlaylistOutcome {
  if (kind === 'rename') return { close: false, reread: true, notice: PLAYLISTS_COPY.mayHaveRenamed }
  // The second text is for a failed reread: mayHaveChanged points at the list, which then can't
  // show the result.
  return {
    close: true,
    reread: true,
    notice: PLAYLISTS_COPY.mayHaveChanged,
    noticeIfReadFails: PLAYLISTS_COPY.mayHaveChangedUnchecked,
  }
}
