/*
 * Takes in the sources of a brand kit, as files by drop or dialog and as the link of a slide deck.
 * The components keep only what belongs to the input itself, the drag highlight and the typed
 * text. Files and links go up through callbacks, and progress and errors come back as props. While
 * a request runs, both refuse new input but stay focusable, so the guards are in the handlers and
 * not in a `disabled` attribute.
 */
import { type DragEvent, type FormEvent, useId, useState } from 'react'
import { counted } from '../../../../bridge/counted'
import { preventClick } from '../../../../renderer/shared/controls/held-back'
import { cx } from '../../../../renderer/shared/cx'
import { FileInput } from '../../../../renderer/shared/fields/file-input'
import { CortexIcon } from '../../../../renderer/shared/icons/cortex-icon'
import { FoundationButton, foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../../kit/controls/foundation-fields'
import { BRAND_KIT_DROP_TYPES, BRAND_KIT_UPLOAD_ACCEPT } from '../record/brand-kit-files'

const BRAND_KIT_DROP_TITLE = 'Drop your brand’s files here'
const BRAND_KIT_DROP_HINT = 'Guidelines, slide decks and logos. The kit is generated from them.'
const BRAND_KIT_UPLOADING_HINT = 'You can add more when these are done.'
const BRAND_KIT_DROP_BROWSE_LABEL = 'Choose files'
const BRAND_KIT_DROP_BROWSE_BUSY_LABEL = 'Uploading…'
const BRAND_KIT_DROP_INPUT_LABEL = 'Choose files for the brand kit'
const BRAND_KIT_LINK_LABEL = 'Or add a deck by its link'
const BRAND_KIT_LINK_PLACEHOLDER = 'https://docs.google.com/presentation/…'
const BRAND_KIT_LINK_HINT = 'Paste the link of a Google Slides deck.'
const BRAND_KIT_LINK_ADD_LABEL = 'Add link'
const BRAND_KIT_LINK_ADDING_LABEL = 'Adding…'
/**
 * Used for both the visible title and the status line for screen readers, so the two can't drift
 * apart.
 */
const brandKitUploadingLabel = (count: number) => `Uploading ${counted(count, 'file')}…`

type DropzoneProps = {
  readonly onFiles: (files: File[]) => void
  /**
   * Above 0, the dropzone is busy and takes nothing more.
   */
  readonly uploadingCount: number
  /**
   * May hold several messages separated by line breaks, which are kept on screen.
   */
  readonly errorMessage: string | null
}

/**
 * The whole label is the drop target, and through `htmlFor` a click on it opens the file dialog.
 * The button inside is only drawn: it is a span hidden from assistive technology, which gets the
 * input instead.
 */
export function BrandKitDropzone({ onFiles, uploadingCount, errorMessage }: DropzoneProps) {
  const [isDragging, setIsDragging] = useState(false)
  // Prefix for the ids of the hint and the error, so that `aria-describedby` stays unique if the
  // component is on a page twice.
  const id = useId()
  const busy = uploadingCount > 0

  // Both ways in end here. Blocking the input's click doesn't stop a drop, so `busy` is checked
  // again. A drag of text or a closed dialog may bring no files, and then the caller isn't
  // bothered.
  function take(files: File[]) {
    if (!busy && files.length > 0) onFiles(files)
  }
  function onDragOver(event: DragEvent) {
    // Without this, the browser doesn't allow a drop here.
    event.preventDefault()
    setIsDragging(true)
  }
  function onDrop(event: DragEvent) {
    // Keeps the browser from opening the dropped file in place of the app.
    event.preventDefault()
    // A drop isn't followed by a dragleave, so the highlight has to be removed here, also when the
    // files are refused.
    setIsDragging(false)
    // The input's `accept` doesn't apply to a drop, so files of any kind can reach `onFiles`.
    take([...event.dataTransfer.files])
  }

  return (
    <div aria-busy={busy}>
      <label
        htmlFor={id}
        {...{ onDragOver, onDrop }}
        onDragLeave={() => setIsDragging(false)}
        className={cx(
          'relative grid justify-items-center gap-1 rounded-card border border-dashed px-6 py-8 text-center outline-primary outline-offset-2 transition-colors duration-80 has-focus-visible:outline-2',
          isDragging ? 'border-accent bg-accent/5' : 'border-edge',
          busy && 'cursor-progress',
        )}
      >
        <FileInput
          id={id}
          multiple
          name="brand-kit-files"
          accept={BRAND_KIT_UPLOAD_ACCEPT}
          aria-label={BRAND_KIT_DROP_INPUT_LABEL}
          aria-describedby={errorMessage ? `${id}-hint ${id}-error` : `${id}-hint`}
          // Not `disabled`, which would drop the focus.
          aria-disabled={busy}
          onClick={busy ? preventClick : undefined}
          className="sr-only"
          onFiles={take}
        />
        <CortexIcon name="upload" size={20} />
        <span className="mt-1 type-heading">
          {busy ? brandKitUploadingLabel(uploadingCount) : BRAND_KIT_DROP_TITLE}
        </span>
        <span id={`${id}-hint`} className="text-secondary">
          {busy ? BRAND_KIT_UPLOADING_HINT : BRAND_KIT_DROP_HINT}
        </span>
        <span className="mb-2 text-muted type-caption">{BRAND_KIT_DROP_TYPES}</span>
        <span aria-hidden aria-disabled={busy} className={foundationButtonClassName({ size: 'sm' })}>
          {busy ? BRAND_KIT_DROP_BROWSE_BUSY_LABEL : BRAND_KIT_DROP_BROWSE_LABEL}
        </span>
      </label>
      <p role="status" className="sr-only">
        {busy && brandKitUploadingLabel(uploadingCount)}
      </p>
      <IntakeError id={`${id}-error`} message={errorMessage} />
    </div>
  )
}

type LinkProps = {
  /**
   * Resolves to the message of the failure, or to null once the link is added.
   */
  readonly onAddLink: (url: string) => Promise<string | null>
  readonly isAdding: boolean
  readonly errorMessage: string | null
}

/**
 * The form has `noValidate`, so the browser doesn't hold back a malformed address with its own
 * bubble. What is wrong with a link is told by `errorMessage`.
 */
export function BrandKitLinkInput({ onAddLink, isAdding, errorMessage }: LinkProps) {
  const [text, setText] = useState('')
  const id = useId()
  // Only the sent value is trimmed. The field shows the text as typed, and blanks alone count as
  // empty.
  const url = text.trim()
  // Serves as the button's reason for being disabled, unless a link is being added, which takes
  // precedence.
  const emptyReason = url ? null : BRAND_KIT_LINK_HINT

  async function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault()
    // The checks come before the call, so an empty or second submit sends nothing. After a failure
    // the text stays, to be corrected or sent again. Clearing it after the wait loses no typing,
    // because the field is read-only while `isAdding` is set.
    if (url && !isAdding && (await onAddLink(url)) === null) setText('')
  }

  return (
    <form noValidate aria-busy={isAdding} onSubmit={submit}>
      <label htmlFor={id} className="type-strong">
        {BRAND_KIT_LINK_LABEL}
      </label>
      <div className="my-1.5 flex gap-2">
        <FoundationTextInput
          id={id}
          type="url"
          inputMode="url"
          name="brand-kit-slides-link"
          autoComplete="off"
          spellCheck={false}
          placeholder={BRAND_KIT_LINK_PLACEHOLDER}
          // Not `disabled`, which would drop the focus.
          readOnly={isAdding}
          aria-disabled={isAdding}
          aria-invalid={errorMessage !== null}
          aria-describedby={errorMessage ? `${id}-hint ${id}-error` : `${id}-hint`}
          value={text}
          onChange={({ target }) => setText(target.value)}
          field={{ size: 'h-9 min-w-0 flex-1' }}
        />
        <FoundationButton
          type="submit"
          size="lg"
          busy={isAdding}
          describedById={`${id}-hint`}
          disabledReason={isAdding ? BRAND_KIT_LINK_ADDING_LABEL : emptyReason}
        >
          {isAdding ? BRAND_KIT_LINK_ADDING_LABEL : BRAND_KIT_LINK_ADD_LABEL}
        </FoundationButton>
      </div>
      <p id={`${id}-hint`} className="text-muted type-caption">
        {BRAND_KIT_LINK_HINT}
      </p>
      <IntakeError id={`${id}-error`} message={errorMessage} />
    </form>
  )
}

/**
 * Renders nothing without a message. The `id` has to be the one that the field names in
 * `aria-describedby`, which it does only while there is an error.
 */
function IntakeError({ id, message }: { readonly id: string; readonly message: string | null }) {
  return (
    message && (
      <p id={id} role="alert" className="mt-2 whitespace-pre-line text-destructive wrap-anywhere">
        {message}
      </p>
    )
  )
}
