/*
 * Shows one clip with its title, facts, player and actions, and carries out renaming, deleting and
 * showing it in its folder. These actions go through `attempt`, which turns an error into the one
 * `problem` shown above the player. Renaming and deleting then wait for `onChanged`, so the screen
 * stays in its "saving" or "busy" state until the library has caught up. Sharing has its own state
 * in `link`, which the copy button and the status line both use.
 */
import { FileX } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { CLIP_TITLE_MAX, type ClipSharingAvailability, type LibraryClip } from '../../bridge/clips/clip'
import { Button } from '../shared/controls/button'
import { useLocalToday } from '../shared/dates/local-day'
import { FormError } from '../shared/fields/form-error'
import { InlineField } from '../shared/fields/inline-field'
import { useSayAfterLeaving, withSubject } from '../shared/navigation/late-notes'
import { EmptyState } from '../shared/states/empty-state'
import { ClipDeleteDialog } from './clip-delete-dialog'
import { metaOf } from './clip-facts'
import { ClipPlayer } from './clip-player'
import { CLIPS_COPY } from './clips-copy'
import { CopyLinkButton, CopyLinkStatus } from './copy-link'
import { useClipShare } from './use-clip-share'

type ClipViewProps = {
  clip: LibraryClip
  isMac: boolean
  availability: ClipSharingAvailability | null
  /** Resolves when the library shows the change. */
  onChanged: () => Promise<void>
}

/** The open clip. Give it the clip's id as its key. */
export function ClipView({ clip, isMac, availability, onChanged }: ClipViewProps) {
  const today = useLocalToday()
  const link = useClipShare(clip.id, clip.share)
  const [problem, setProblem] = useState<string | null>(null)
  const [isAsking, setAsking] = useState(false)
  const [isDeleting, setDeleting] = useState(false)
  const copyButton = useRef<HTMLButtonElement>(null)
  const deleteButton = useRef<HTMLButtonElement>(null)
  const isShared = link.share.status === 'shared'
  const sayAfterLeaving = useSayAfterLeaving()

  // The note for a user who has left names the clip by its title, since the message alone wouldn't
  // say which clip it is about.
  function fail(message: string) {
    setProblem(message)
    sayAfterLeaving(withSubject(message, clip.title))
  }

  // Clears the last problem, runs the action and catches its error. It doesn't reject when the
  // action fails, so the caller's next steps run either way.
  async function attempt(action: () => Promise<unknown>, failure: { logName: string; message: string }) {
    setProblem(null)
    try {
      await action()
    } catch (error) {
      console.error(failure.logName, error)
      fail(failure.message)
    }
  }

  async function rename(title: string) {
    const failure = { logName: 'clips.rename_failed', message: CLIPS_COPY.renameFailed }
    await attempt(() => vemra.clips.rename(clip.id, title), failure)
    // Also runs after a failed rename. `ClipTitle` waits for this promise before it goes back to
    // the title from the library, so the old name doesn't flash up after a successful one.
    await onChanged()
  }

  function showInFolder() {
    const failure = { logName: 'clips.show_failed', message: CLIPS_COPY.showFailed }
    void attempt(() => vemra.clips.showInFolder(clip.id), failure)
  }

  async function remove(fromVemra: boolean) {
    setDeleting(true)
    await attempt(
      async () => {
        const answer = await vemra.clips.remove({ clipId: clip.id, fromVemra })
        // This refusal comes as an answer and not as an error, so `attempt` wouldn't notice it.
        if (answer.status === 'failed-in-vemra') fail(answer.message)
      },
      { logName: 'clips.delete_failed', message: CLIPS_COPY.deleteFailed },
    )
    await onChanged() // Also after a failure: the shared copy may be gone already.
    setDeleting(false)
  }

  function copyLink() {
    // Copying and cancelling don't go through `attempt`, so an older problem has to be cleared
    // here.
    setProblem(null)
    return link.copy()
  }

  function cancelUpload() {
    setProblem(null)
    return link.cancel()
  }

  return (
    <>
      <header
        data-screen-header
        className="window-drag flex shrink-0 flex-wrap items-start gap-x-4 gap-y-2 pt-5 pb-3 pr-[max(2rem,var(--window-controls)+0.5rem)] pl-4 sm:pl-8"
      >
        <div className="min-w-64 flex-1 pt-0.5">
          <ClipTitle title={clip.title} onRename={rename} />
          <p data-tip-cut className="truncate text-muted type-caption">
            {metaOf(clip, today)}
          </p>
        </div>
        <div className="flex flex-wrap items-center gap-2">
          <Button
            ref={deleteButton}
            variant="secondary"
            size="bar"
            busy={isDeleting}
            onClick={() => (clip.fileMissing && !isShared ? remove(false) : setAsking(true))}
          >
            {clip.fileMissing ? CLIPS_COPY.removeFromClips : CLIPS_COPY.delete}
          </Button>
          {!clip.fileMissing && (
            <Button variant="secondary" size="bar" onClick={showInFolder}>
              {isMac ? CLIPS_COPY.showInFinder : CLIPS_COPY.showInFolder}
            </Button>
          )}
          {(!clip.fileMissing || isShared) && (
            <CopyLinkButton ref={copyButton} link={{ ...link, copy: copyLink }} availability={availability} />
          )}
        </div>
      </header>

      <div className="flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto px-4 pt-1 pb-6 sm:px-8">
        <CopyLinkStatus link={{ ...link, cancel: cancelUpload }} copyButton={copyButton} />
        {problem && <FormError>{problem}</FormError>}
        {clip.fileMissing ? (
          <EmptyState
            framed
            icon={<FileX aria-hidden strokeWidth={1.5} />}
            title={CLIPS_COPY.fileMissing}
            description={CLIPS_COPY.fileMissingHint}
          />
        ) : (
          // A clip that a crash cut off is measured when it is first played.
          <ClipPlayer clipId={clip.id} onLoaded={() => clip.durationMs === null && void onChanged()} />
        )}
      </div>

      <ClipDeleteDialog
        open={isAsking}
        isShared={isShared}
        onClose={() => setAsking(false)}
        onDelete={remove}
        returnFocus={() => deleteButton.current?.focus()}
      />
    </>
  )
}

/**
 * The title, as a button that turns into a field when pressed. While a new title is being saved it
 * covers the one from the library, and then gives way to it, whether or not the rename worked.
 */
function ClipTitle({ title, onRename }: { title: string; onRename: (title: string) => Promise<void> }) {
  const [isEditing, setEditing] = useState(false)
  /** Shown while it is being saved. */
  const [newTitle, setNewTitle] = useState<string | null>(null)
  const shownTitle = newTitle ?? title
  const button = useRef<HTMLButtonElement>(null)
  // A ref, because it only carries the last key from the field to the effect below and needs no
  // new render.
  const endedByKey = useRef(false)

  // Enter and Escape return the focus to the title. Leaving the field has already put it elsewhere.
  useLayoutEffect(() => {
    // The button exists again only after the render that ends the editing, so the focus can't be
    // set in the key handler. On the first render the ref is false, and the title takes no focus.
    if (!isEditing && endedByKey.current) button.current?.focus()
    endedByKey.current = false
  }, [isEditing])

  async function save(typed: string) {
    setEditing(false)
    // Compared with the title on screen, not the one in the library. While "A" is being changed to
    // "B", typing "B" again does nothing, but typing "A" is saved as a new rename.
    if (typed === '' || typed === shownTitle) return
    setNewTitle(typed)
    await onRename(typed)
    // If "B" is being saved and then "C" is typed, the end of the first save finds "C" here and
    // leaves it. Only the save of "C" clears it.
    setNewTitle((now) => (now === typed ? null : now)) // It may have been renamed again since.
  }

  return (
    <h1 className="-ms-1.5 flex type-page">
      {isEditing ? (
        <InlineField
          aria-label={CLIPS_COPY.titleLabel}
          defaultValue={shownTitle}
          maxLength={CLIP_TITLE_MAX}
          onKeyDownCapture={({ key }) => {
            // Each key overwrites the last, so an Enter counts only if it was the final key before
            // the field closed. The capture phase sets this before handlers that run while the
            // event bubbles.
            endedByKey.current = key === 'Enter' || key === 'Escape'
          }}
          onSave={save}
          onCancel={() => setEditing(false)}
          className="type-page! h-7 w-full px-1.25!"
        />
      ) : (
        <button
          ref={button}
          type="button"
          dir="auto"
          data-tip={CLIPS_COPY.rename}
          aria-description={CLIPS_COPY.rename}
          onClick={() => setEditing(true)}
          className="min-w-0 truncate rounded-control px-1.5 text-start outline-offset-0 transition-colors duration-80 hover:bg-hover"
        >
          {shownTitle}
        </button>
      )}
    </h1>
  )
}
