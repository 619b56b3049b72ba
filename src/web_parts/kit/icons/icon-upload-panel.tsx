/*
 * Lets a person choose a picture file, uploads it and hands its address to the owner to be saved
 * as the icon. The hook runs the upload and holds the busy state and the message; the panel shows
 * both and passes the busy state up. An upload counts as done only when the owner has answered
 * that the icon was saved.
 */
import { Upload } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { FileInput } from '../../../renderer/shared/fields/file-input'
import { useLatest } from '../../../renderer/shared/use-latest'
import { FoundationButton } from '../controls/foundation-button'
import { EDITOR_IMAGE_MESSAGES } from '../pictures/editor-image-rules'
import { ICON_PICTURE_SHRINK } from '../pictures/prepare-editor-image'
import { uploadEditorImage } from '../pictures/upload-editor-image'
import { ICON_PICKER_COPY } from './icon-picker-copy'
import { makeIcon } from './make-icon'

const ICON_PICTURE_SURFACE = { task: 'task-icon', list: 'list-icon' } as const
export type IconOwnerKind = keyof typeof ICON_PICTURE_SURFACE

const UploadIcon = makeIcon(Upload)

interface IconPictureTarget {
  readonly kind: IconOwnerKind
  readonly ownerId: string
  /** Answers whether the picture was saved as the icon. */
  readonly onUploaded: (src: string) => boolean | Promise<boolean>
}

export function IconUploadPanel({
  onBusyChange,
  ...target
}: IconPictureTarget & { readonly onBusyChange: (busy: boolean) => void }) {
  const { busy, error, upload } = useIconPictureUpload(target)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const inputRef = useRef<HTMLInputElement>(null)

  // `onBusyChange` should keep its identity, as a state setter does, or this effect reports again
  // after every render.
  useEffect(() => {
    onBusyChange(busy)
  }, [busy, onBusyChange])
  // The button gets the focus back after a failure. Starting an upload clears the error, so the
  // same message twice in a row still runs this effect twice.
  useEffect(() => {
    if (error) buttonRef.current?.focus()
  }, [error])

  return (
    <div className="grid justify-items-center gap-3 px-4 py-6">
      <FoundationButton ref={buttonRef} size="sm" busy={busy} onClick={() => inputRef.current?.click()}>
        <UploadIcon size={12} />
        {ICON_PICKER_COPY.chooseImage}
      </FoundationButton>
      <FileInput ref={inputRef} hidden accept="image/*" onFiles={([file]) => file && void upload(file)} />
      {error && (
        <p role="alert" className="text-balance text-center text-destructive type-caption">
          {error}
        </p>
      )}
    </div>
  )
}

/** One upload at a time. Unmounting cancels it, without a message. */
function useIconPictureUpload({ kind, ownerId, onUploaded }: IconPictureTarget) {
  const [state, setState] = useState<{ busy: boolean; error?: string }>({ busy: false })
  const running = useRef<AbortController | null>(null)
  const newestOnUploaded = useLatest(onUploaded)
  useEffect(() => () => running.current?.abort(), [])

  async function upload(file: File) {
    // A ref, not the `busy` state, because a second call may come before React has rendered the
    // first one's state.
    if (running.current) return
    running.current = new AbortController()
    const { signal } = running.current
    setState({ busy: true })
    const surface = ICON_PICTURE_SURFACE[kind]
    const result = await uploadEditorImage({ file, surface, ownerId, signal, shrink: ICON_PICTURE_SHRINK })
    // After an unmount nothing may be reported: neither the owner nor the state is touched.
    if (signal.aborted) return

    // The callback is read after the upload, so the owner's newest one is used. It must not
    // reject, or the reset below would be skipped.
    const isSaved = result.ok && (await newestOnUploaded.current(result.src))
    // A failed upload brings its own message. An upload that succeeded but wasn't saved gets the
    // general one, and after a save the message is dropped.
    const message = result.ok ? EDITOR_IMAGE_MESSAGES.failed : result.message
    // Released only after the owner has answered, so no second upload can start while the first is
    // being saved.
    running.current = null
    setState({ busy: false, error: isSaved ? undefined : message })
  }
  return { ...state, upload }
}
