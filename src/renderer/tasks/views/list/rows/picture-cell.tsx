/*
 * Shows a task's first picture as a small button with two larger views. Resting a pointer on it
 * starts a timer, after which the thumbnail is measured and a preview is placed beside it;
 * leaving, clicking or scrolling takes the preview away. A click opens the whole picture in a
 * modal dialog. The hover state lives in `useHoverPreview` and the open dialog in the cell, so a
 * click has to end the one before it starts the other.
 */
import { useEffect, useId, useRef, useState } from 'react'
import type { Task } from '../../../../../bridge/tasks/task'
import { IconButton } from '../../../../shared/controls/icon-button'
import { cx } from '../../../../shared/cx'
import { ModalDialog } from '../../../../shared/overlays/modal-dialog'
import { OverlayLayer } from '../../../../shared/overlays/overlay-layer'
import { FLOATING_LOOK } from '../../../../shared/overlays/overlay-look'
import { TaskIcon } from '../../../common/task-icon'
import { pictureOf } from '../../../common/task-labels'
import { PictureThumb } from '../../../pickers/value-marks'
import { CELL_CONTROL_CLASS } from '../list-look'

/** In pixels, but for the delay. `frame` is the height that the box adds around the picture. */
const PREVIEW = { width: 280, margin: 8, gap: 8, imageMax: 220, frame: 10, delayMs: 300 }

const PICTURE_COPY = {
  dialog: 'Picture',
  close: 'Close picture',
  morePictures: 'Open the task to see all its pictures.',
  open: (title: string) => `Open the picture of ${title}`,
}

/**
 * Holds one vertical edge, the one that faces the thumbnail. The preview's height depends on the
 * picture, so the box is pinned there and grows away from the thumbnail.
 */
type Placement = { readonly left: number } & ({ readonly top: number } | { readonly bottom: number })

/** A task's first picture: a preview while the pointer rests on it, and the whole picture on a click. */
export function PictureCell({ task }: { task: Task }) {
  const { title, picture, pictureCount } = task
  const preview = useHoverPreview()
  const [isOpen, setOpen] = useState(false)
  // Has to stay below the hooks, which React needs to run in the same order on every render, with
  // or without a picture.
  if (picture === null) return <PictureThumb task={task} />
  return (
    <>
      <button
        type="button"
        aria-label={PICTURE_COPY.open(title)}
        aria-haspopup="dialog"
        // A finger can't rest on it without pressing it.
        onPointerEnter={({ currentTarget, pointerType }) => pointerType !== 'touch' && preview.show(currentTarget)}
        onPointerLeave={preview.hide}
        onClick={() => {
          // Also cancels a preview that is still waiting, which would otherwise appear up to 300
          // ms after the dialog has opened.
          preview.hide()
          setOpen(true)
        }}
        className={cx(CELL_CONTROL_CLASS, 'shrink-0 cursor-zoom-in rounded-tick')}
      >
        <img src={picture} alt="" draggable={false} className="h-6 w-9 rounded-tick object-cover" />
      </button>
      {pictureCount > 1 && (
        <span data-tip={PICTURE_COPY.morePictures} className="text-muted type-caption">
          +{pictureCount - 1}
        </span>
      )}
      {preview.placement && (
        <OverlayLayer>
          <div
            aria-hidden
            style={{ ...preview.placement, width: PREVIEW.width }}
            className={cx(FLOATING_LOOK, 'pointer-events-none p-1')}
          >
            <img
              src={picture}
              alt=""
              style={{ maxHeight: PREVIEW.imageMax }}
              className="w-full rounded-control object-contain"
            />
          </div>
        </OverlayLayer>
      )}
      {isOpen && <PictureLightbox title={title} picture={picture} onClose={() => setOpen(false)} />}
    </>
  )
}

function useHoverPreview() {
  const [placement, setPlacement] = useState<Placement | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  function hide() {
    // Clearing the timer matters as much as clearing the placement: a pointer that only passes
    // over the thumbnail must not bring up a preview after it has left.
    clearTimeout(timer.current)
    setPlacement(null)
  }
  function show(thumbnail: Element) {
    clearTimeout(timer.current)
    // The thumbnail is measured when the delay ends, not when the pointer arrives, so a list that
    // scrolled in between still gets the right place.
    timer.current = setTimeout(
      () => setPlacement(previewPlacement(thumbnail.getBoundingClientRect(), window)),
      PREVIEW.delayMs,
    )
  }

  // A row can go away during the delay, and its timer must not outlive it.
  useEffect(() => () => clearTimeout(timer.current), [])
  useEffect(() => {
    if (!placement) return
    const onScroll = () => setPlacement(null)
    // Scroll events of an inner container don't bubble, so the window hears them only in the
    // capture phase. The placement is a one-time measurement and would be wrong after a scroll.
    window.addEventListener('scroll', onScroll, true)
    return () => window.removeEventListener('scroll', onScroll, true)
  }, [placement])

  return { placement, show, hide }
}

/** Centred above the thumbnail, or below it when there is no room above, and inside the window. */
function previewPlacement(box: DOMRect, { innerWidth, innerHeight }: Window): Placement {
  const { width, margin, gap, imageMax, frame } = PREVIEW
  // A 36 pixel wide thumbnail at left 20 would put the centred box at -102, so it moves to 8. The
  // outer `max` lets the left margin win in a window too narrow for both.
  const left = Math.max(margin, Math.min(box.left + (box.width - width) / 2, innerWidth - margin - width))
  // Reckons with the tallest picture, so the thumbnail's top must be at least 8 + 220 + 10 + 8 =
  // 246, even for a flat picture that would need less.
  const fitsAbove = box.top - gap - (imageMax + frame) >= margin
  // `bottom` counts from the window's lower edge: in a window 800 high, a thumbnail at top 300
  // gives 508, which ends the box at 292, a gap of 8 above it.
  return fitsAbove ? { left, bottom: innerHeight - box.top + gap } : { left, top: box.bottom + gap }
}

/**
 * The hidden heading names the dialog through `headingId`, while the picture's own text carries
 * the task's title. The backdrop, the dialog's close request and the button all end in `onClose`.
 */
function PictureLightbox({ title, picture, onClose }: { title: string; picture: string; onClose: () => void }) {
  const headingId = useId()
  return (
    <OverlayLayer>
      <ModalDialog open placement="lightbox" closeOnBackdrop labelledBy={headingId} onRequestClose={onClose}>
        <h2 id={headingId} className="sr-only">
          {PICTURE_COPY.dialog}
        </h2>
        <img
          src={picture}
          alt={pictureOf(title)}
          draggable={false}
          className="absolute inset-0 size-full object-scale-down p-12"
        />
        <IconButton data-autofocus label={PICTURE_COPY.close} onClick={onClose} className="absolute top-2 right-2">
          <TaskIcon name="close" />
        </IconButton>
      </ModalDialog>
    </OverlayLayer>
  )
}
