/*
 * Lays out a task's pictures as one cover, a strip of thumbnails and, on demand, the lightbox.
 * `PanelPictures` holds the chosen index and hands the same index and picture map to all three, so
 * paging in the lightbox also moves the cover and the pressed thumbnail behind it. `PictureCover`
 * does the same folding for one picture that it is given directly, without ids or reading.
 */
import { useState } from 'react'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { TaskIcon } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import { Lightbox, PICTURES_COPY, WholePicture } from './lightbox'
import { usePictures } from './use-pictures'

/** Its height is fixed, so that nothing jumps when the picture arrives. */
const COVER_CLASS = 'relative flex h-48 items-center justify-center overflow-hidden rounded-card bg-subtle'

type PanelPicturesProps = { readonly taskId: string; readonly title: string; readonly ids: readonly string[] }

/** A cover and a strip of thumbnails. The cover opens the lightbox. */
export function PanelPictures({ taskId, title, ids }: PanelPicturesProps) {
  // The hooks stand above the return for an empty list, because React needs the same hooks in the
  // same order on every render, and `ids` may be empty on one and filled on the next.
  const pictures = usePictures(taskId, ids)
  // A position in `ids`, not a picture's id, so it says nothing about which picture stands there
  // after the list changes.
  const [chosen, setChosen] = useState(0)
  const [isFolded, setFolded] = useState(false)
  const [isLarge, setLarge] = useState(false)
  if (ids.length === 0) return null
  // The list can shrink while a later picture is chosen: with `chosen` 4 and 3 ids left, `at` is
  // 2. Use `at` for reading, since `chosen` itself isn't corrected and may point past the end.
  const at = Math.min(chosen, ids.length - 1)

  return (
    <div className="grid grid-cols-1 gap-2">
      {!isFolded && (
        <button
          type="button"
          aria-label={PICTURES_COPY.cover}
          aria-haspopup="dialog"
          onClick={() => setLarge(true)}
          className={cx(COVER_CLASS, 'cursor-zoom-in')}
        >
          <WholePicture title={title} picture={pictures.get(ids[at] ?? '')} />
        </button>
      )}
      <div className="flex items-center justify-between gap-2">
        <div className="flex flex-wrap gap-1.5">
          {ids.map((id, index) => (
            <Thumbnail
              key={id}
              label={PICTURES_COPY.image(index, ids.length)}
              picture={pictures.get(id)}
              isPressed={index === at}
              onPress={() => {
                // A press both chooses and unfolds. While the cover is folded its thumbnail still
                // counts as pressed, and pressing it again brings the cover back.
                setChosen(index)
                setFolded(false)
              }}
            />
          ))}
        </div>
        <IconButton
          size="icon-small"
          label={isFolded ? PICTURES_COPY.expand : PICTURES_COPY.minimize}
          aria-expanded={!isFolded}
          onClick={() => setFolded(!isFolded)}
        >
          <TaskIcon name="caret" className={cx('size-3.5', !isFolded && 'rotate-180')} />
        </IconButton>
      </div>
      {isLarge && <Lightbox {...{ title, ids, pictures, at }} onMove={setChosen} onClose={() => setLarge(false)} />}
    </div>
  )
}

/** The cover of a single picture that is already read. */
export function PictureCover({ title, picture }: { title: string; picture: string }) {
  // Hiding the cover takes its minimize button away as well, so the thumbnail below stays rendered
  // in both states as the way back.
  const [isShown, setShown] = useState(true)
  return (
    <div className="grid w-full grid-cols-1 gap-2">
      {isShown && (
        <div className={COVER_CLASS}>
          <WholePicture title={title} picture={picture} />
          <span className="absolute top-2 right-2 flex rounded-control bg-elevated">
            <IconButton size="icon-small" label={TASKS_COPY.minimize} onClick={() => setShown(false)}>
              <TaskIcon name="caret" className="size-3.5 rotate-180" />
            </IconButton>
          </span>
        </div>
      )}
      <Thumbnail label={TASKS_COPY.showPicture} picture={picture} isPressed={isShown} onPress={() => setShown(true)} />
    </div>
  )
}

type ThumbnailProps = { label: string; picture: string | null | undefined; isPressed: boolean; onPress: () => void }

/**
 * Null and undefined both give the icon here, since the words for loading and failure belong to
 * the cover. The image has an empty `alt` because the button's `aria-label` already names it, and
 * a screen reader would otherwise have two names to deal with.
 */
function Thumbnail({ label, picture, isPressed, onPress }: ThumbnailProps) {
  return (
    <button
      type="button"
      aria-label={label}
      aria-pressed={isPressed}
      onClick={onPress}
      className="flex h-11 w-16 items-center justify-center overflow-hidden rounded-control border border-border bg-subtle text-muted hover:border-edge chosen:border-accent chosen:ring-1 chosen:ring-accent"
    >
      {picture ? (
        <img src={picture} alt="" draggable={false} className="size-full object-cover" />
      ) : (
        <TaskIcon name="image" />
      )}
    </button>
  )
}
