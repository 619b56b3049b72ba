/*
 * Shows the attachments of a saved message, whose bytes are fetched over the bridge by thread and
 * attachment id. `SavedFile` joins two independent parts: `useSavedPicture` reads a preview and
 * `useOpenFile` tracks a press on the file. It shows a placeholder while the preview loads, then a
 * picture that can be pressed, or a chip with an open button when there is no picture or the
 * opening failed.
 */
import { ExternalLink } from 'lucide-react'
import { useState } from 'react'
import type { SavedAttachment } from '../../../bridge/answers/ask-row'
import { SHOWN_IMAGE_MIME_TYPES } from '../../../bridge/chat/attachments'
import { IconButton } from '../../shared/controls/icon-button'
import { StripIcon } from '../../shared/icons/strip-icon'
import { useRead } from '../../shared/reads/use-read'
import { FILE_LIST_CLASS, FileChip, PicturePlaceholder } from './file-chip'
import { FILE_COPY } from './file-copy'

/**
 * Stands for a failed preview as well as a failed opening; both are told by `status` alone.
 */
const FAILED = { status: 'failed' } as const

type SavedPicture = typeof FAILED | { readonly status: 'ready'; readonly url: string }

type Props = { readonly threadId: string | null; readonly attachments: readonly SavedAttachment[] | undefined }

/** The files of a saved message. Each opens outside the app. */
export function SavedFiles({ threadId, attachments }: Props) {
  if (!threadId || !attachments?.length) return null
  return (
    <ul aria-label={FILE_COPY.sent} className={FILE_LIST_CLASS}>
      {attachments.map((attachment) => (
        <li key={attachment.id} className="min-w-0">
          <SavedFile threadId={threadId} attachment={attachment} />
        </li>
      ))}
    </ul>
  )
}

function SavedFile({ threadId, attachment }: { readonly threadId: string; readonly attachment: SavedAttachment }) {
  const { id, fileName, mimeType, sizeBytes } = attachment
  const name = fileName ?? FILE_COPY.unnamed
  const picture = useSavedPicture(threadId, id, SHOWN_IMAGE_MIME_TYPES.includes(mimeType))
  const [isBroken, setBroken] = useState(false)
  const { state, open } = useOpenFile(threadId, id)
  const isOpening = state === 'opening'
  const label = isOpening ? FILE_COPY.opening(name) : FILE_COPY.open(name)
  // Shared by the picture and the chip's button. `aria-disabled` leaves the button focusable and
  // still lets clicks through, so `open` has to ignore them itself.
  const opens = { 'data-tip': FILE_COPY.open(name), 'aria-disabled': isOpening || undefined, onClick: open }

  if (picture.status === 'loading') return <PicturePlaceholder className="size-32" />
  // A failed opening swaps the picture for the chip, which can show the error. Pressing again sets
  // the state to "opening", and the picture comes back.
  if (picture.status === 'ready' && state !== 'failed' && !isBroken) {
    return (
      // As high as its placeholder, so that the messages don't move when it arrives.
      <button type="button" aria-label={label} {...opens} className="flex h-32 items-end rounded-card">
        <img
          src={picture.url}
          alt=""
          decoding="async"
          draggable={false}
          onError={() => setBroken(true)}
          className="max-h-32 max-w-56 rounded-card border border-border"
        />
      </button>
    )
  }
  return (
    <FileChip {...{ name, mimeType, sizeBytes }} problem={state === 'failed' ? FILE_COPY.openFailed : null}>
      <IconButton size="icon-small" label={label} {...opens}>
        <StripIcon icon={ExternalLink} size={14} />
      </IconButton>
    </FileChip>
  )
}

/**
 * The hook is called for all files, since hooks can't be skipped; a null key stands for a file
 * whose type isn't previewed.
 */
function useSavedPicture(threadId: string, attachmentId: string, wanted: boolean) {
  const { state } = useRead<SavedPicture>({
    key: wanted ? `${threadId} ${attachmentId}` : null,
    async read() {
      const answer = await vemra.chat.previewAttachment(threadId, attachmentId)
      return answer.status === 'ok' ? { status: 'ready', url: answer.dataUrl } : FAILED
    },
    rejected: FAILED,
    logName: 'chat.preview_attachment_failed',
  })
  // An unwanted preview counts as failed whatever the read reports, so a PDF gets its chip at once
  // and no placeholder.
  return wanted ? state : FAILED
}

function useOpenFile(threadId: string, attachmentId: string) {
  const [state, setState] = useState<'idle' | 'opening' | 'failed'>('idle')

  async function open() {
    if (state === 'opening') return
    setState('opening')
    // A rejected call becomes an ordinary failed answer. Uncaught, it would leave the state at
    // "opening", and every later press would be ignored.
    const answer = await vemra.chat.openAttachment(threadId, attachmentId).catch((error) => {
      console.error('chat.open_attachment_failed', error)
      return FAILED
    })
    // Success returns to "idle", so the same file can be opened again. Any other answer is a
    // failure.
    setState(answer.status === 'opened' ? 'idle' : 'failed')
  }

  return { state, open }
}
