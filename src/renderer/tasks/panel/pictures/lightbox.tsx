/*
 * Shows one picture of a set in a modal dialog and steps through the others with the arrow keys or
 * two buttons. It keeps no position itself: `at` comes from the caller and each step goes out
 * through `onMove`, so the picture changes only when the caller renders it again with the new
 * index. `WholePicture` is also used outside the dialog, and turns an entry of the picture map
 * into an image or a line of text.
 */
import { type KeyboardEvent, useId } from 'react'
import { IconButton } from '../../../shared/controls/icon-button'
import { ModalDialog } from '../../../shared/overlays/modal-dialog'
import { TaskIcon } from '../../common/task-icon'
import { pictureOf } from '../../common/task-labels'
import type { PictureMap } from './use-pictures'

export const PICTURES_COPY = {
  dialog: 'Pictures of this task',
  loading: 'Loading the picture…',
  unread: 'This picture couldn’t be read.',
  allUnread: 'This task’s pictures couldn’t be read.',
  // Takes an index that counts from 0: `image(0, 3)` reads "Picture 1 of 3".
  image: (index: number, count: number) => `Picture ${index + 1} of ${count}`,
  previous: 'Previous picture',
  next: 'Next picture',
  close: 'Close',
  cover: 'Open the picture',
  minimize: 'Hide the large picture',
  expand: 'Show the large picture',
}

type LightboxProps = {
  readonly title: string
  readonly ids: readonly string[]
  readonly pictures: PictureMap
  /**
   * An index into `ids`, kept in range by the caller.
   */
  readonly at: number
  readonly onMove: (at: number) => void
  readonly onClose: () => void
}

/** One picture as large as the window allows. Render it only while open. */
export function Lightbox({ title, ids, pictures, at, onMove, onClose }: LightboxProps) {
  const titleId = useId()
  const hasOthers = ids.length > 1
  // Adding the length before the remainder keeps a step back from going negative, so the ends join
  // up: with 3 ids, back from 0 is (0 - 1 + 3) % 3 = 2, and on from 2 is 6 % 3 = 0. Both callers
  // need `hasOthers`, so the length here is at least 2.
  const page = (step: number) => onMove((at + step + ids.length) % ids.length)

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Escape') event.stopPropagation() // Escape is for the stack of overlays, which closes only this.
    // This comes after the stop above, so that a single picture keeps its keys inside the dialog
    // too.
    if (!hasOthers || (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight')) return
    event.preventDefault()
    page(event.key === 'ArrowLeft' ? -1 : 1)
  }

  return (
    <ModalDialog open placement="lightbox" closeOnBackdrop labelledBy={titleId} onRequestClose={onClose}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it takes the focus of a click on the picture, so that the arrows go on working. */}
      <div tabIndex={-1} onKeyDown={onKeyDown} className="flex h-full flex-col gap-2 p-3 outline-hidden">
        <h2 id={titleId} className="sr-only">
          {PICTURES_COPY.dialog}
        </h2>
        <IconButton data-autofocus label={PICTURES_COPY.close} onClick={onClose} className="self-end">
          <TaskIcon name="close" />
        </IconButton>
        <div className="flex min-h-0 grow items-center justify-center">
          <WholePicture title={title} picture={pictures.get(ids[at] ?? '')} />
        </div>
        {hasOthers && (
          <div className="flex items-center justify-center gap-3">
            <IconButton label={PICTURES_COPY.previous} onClick={() => page(-1)}>
              <TaskIcon name="caret" className="size-4 rotate-90" />
            </IconButton>
            <p aria-live="polite" className="text-secondary tabular-nums">
              {PICTURES_COPY.image(at, ids.length)}
            </p>
            <IconButton label={PICTURES_COPY.next} onClick={() => page(1)}>
              <TaskIcon name="caret" className="size-4 -rotate-90" />
            </IconButton>
          </div>
        )}
      </div>
    </ModalDialog>
  )
}

/** The picture within its box, uncropped, or why it isn't there. */
export function WholePicture({ title, picture }: { title: string; picture: string | null | undefined }) {
  // No entry means still loading and null means the read failed, so the two must stay apart on the
  // way here; `?? null` on a map lookup would show a failure while loading.
  if (picture)
    return <img src={picture} alt={pictureOf(title)} draggable={false} className="size-full object-scale-down" />
  return <span className="text-muted">{picture === null ? PICTURES_COPY.unread : PICTURES_COPY.loading}</span>
}
