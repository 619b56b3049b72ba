/*
 * Shows files that are still at hand as `File` objects, both those waiting in the composer and
 * those of a message just sent. Both lists draw each file with `LocalFile`, and the presence of
 * `onRemove` decides which look it has. `useFilePreview` reads the picture into a data URL, and
 * whatever has no usable preview falls back to a `FileChip`.
 */
import { useEffect, useState } from 'react'
import { SHOWN_IMAGE_MIME_TYPES } from '../../../bridge/chat/attachments'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { ChatIcon } from '../faces/chat-icon'
import type { StagedFile } from '../store/staged-files'
import { FILE_LIST_CLASS, FileChip, PicturePlaceholder } from './file-chip'
import { FILE_COPY } from './file-copy'

/** In the composer the picture stands in a chip, with its remove button. */
const LOOKS = {
  composer: {
    chip: 'h-12 items-center gap-0.5 rounded-card border border-border bg-surface px-1',
    picture: 'size-9.5 rounded-control',
  },
  message: { chip: '', picture: 'size-32 rounded-card border border-border' },
}

/**
 * "none" covers both a type that isn't previewed and a read that failed, since both end in a chip.
 */
type Preview = { readonly status: 'none' | 'loading' } | { readonly status: 'ready'; readonly url: string }

type StagedFilesProps = { readonly files: readonly StagedFile[]; readonly onRemove: (staged: StagedFile) => void }

/** The files that wait in the composer. In a low window the list scrolls. */
export function StagedFiles({ files, onRemove }: StagedFilesProps) {
  if (files.length === 0) return null
  return (
    <ul aria-label={FILE_COPY.staged} className={cx(FILE_LIST_CLASS, 'max-h-32 min-h-12 overflow-y-auto')}>
      {files.map((staged) => (
        <li key={staged.id} className="min-w-0 max-w-fit grow basis-34">
          <LocalFile staged={staged} onRemove={() => onRemove(staged)} />
        </li>
      ))}
    </ul>
  )
}

/** The files of a message that was sent from this page. */
export function SentFiles({ files }: { readonly files: readonly StagedFile[] }) {
  if (files.length === 0) return null
  return (
    <ul aria-label={FILE_COPY.sent} className={FILE_LIST_CLASS}>
      {files.map((staged) => (
        <li key={staged.id} className="min-w-0">
          <LocalFile staged={staged} />
        </li>
      ))}
    </ul>
  )
}

function LocalFile({ staged, onRemove }: { readonly staged: StagedFile; readonly onRemove?: () => void }) {
  const { file, mimeType, failed } = staged
  const preview = useFilePreview(file, mimeType)
  // Set when the bytes were read but the browser couldn't draw them. It lasts as long as the list
  // item, which is keyed by the staged file's id.
  const [isBroken, setBroken] = useState(false)
  const removeButton = onRemove && (
    <IconButton size="icon-small" label={FILE_COPY.remove(file.name)} onClick={onRemove}>
      <ChatIcon name="close" size={14} />
    </IconButton>
  )

  // `failed` counts even when the preview is ready, because only the chip has room to say that the
  // file wasn't attached. A broken picture gets no such text, just its name and size.
  if (preview.status === 'none' || failed || isBroken) {
    const problem = failed ? FILE_COPY.notAttached : null
    return (
      <FileChip name={file.name} mimeType={mimeType} sizeBytes={file.size} problem={problem}>
        {removeButton}
      </FileChip>
    )
  }
  const look = LOOKS[onRemove ? 'composer' : 'message']
  return (
    <div className={cx('flex', look.chip)}>
      {preview.status === 'ready' ? (
        <img
          src={preview.url}
          alt={file.name}
          data-tip={file.name}
          decoding="async"
          draggable={false}
          onError={() => setBroken(true)}
          className={cx('object-cover', look.picture)}
        />
      ) : (
        <PicturePlaceholder className={look.picture} />
      )}
      {removeButton}
    </div>
  )
}

function useFilePreview(file: File, mimeType: string): Preview {
  const isShown = SHOWN_IMAGE_MIME_TYPES.includes(mimeType)
  // The file is kept beside its URL, so that a result can be matched to the file it was read from.
  const [read, setRead] = useState<{ readonly file: File; readonly url: string | null } | null>(null)

  useEffect(() => {
    if (!isShown) return
    const reader = new FileReader()
    // `result` is typed as text, a buffer or null. A data URL is text, so the check mainly narrows
    // the type.
    reader.onload = () => setRead({ file, url: typeof reader.result === 'string' ? reader.result : null })
    reader.onerror = () => {
      console.warn('chat.file_preview_failed', reader.error)
      setRead({ file, url: null })
    }
    reader.readAsDataURL(file)
    // Aborting fires neither `onload` nor `onerror`, so a file that was swapped or removed can't
    // set state afterwards.
    return () => reader.abort()
  }, [file, isShown])

  if (!isShown) return { status: 'none' }
  // After a change of file the state still holds the old picture for a while. Comparing by
  // identity shows the placeholder then, not the wrong picture.
  if (read?.file !== file) return { status: 'loading' }
  return read.url === null ? { status: 'none' } : { status: 'ready', url: read.url }
}
