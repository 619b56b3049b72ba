/*
 * Shows a stored text as a one-line button and edits it in a popover with a text area. Opening
 * copies the stored text into a draft, and typing changes that draft alone. Leaving the popover by
 * other means than Escape compares the draft with the opening and the stored text, checks it and
 * hands the result to onChange. A refused text keeps the popover open with its message. While a
 * promise from onChange is unsettled, the button previews the text being saved instead of the
 * stored one.
 */
import { type KeyboardEvent, type Ref, useId, useRef, useState } from 'react'
import { collapseWhiteSpace } from '../../../bridge/collapse-white-space'
import { readStringValue } from '../../../bridge/tasks/field-values'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { isEnter } from '../../../renderer/shared/fields/typing-keys'
import { Popover } from '../../kit/overlays/anchored-popover'
import { type CellEdit, type CellProps, checkedEdit, useSaveOnRemoval } from './cell-edit'
import { CellError } from './cell-error'

const SAVE_HINT = 'Saved when you leave. Escape drops the change.'
const READ_ONLY_HINT = 'You can read this, but not change it.'

/** One line of a long text, which is edited in a panel. */
export function LongTextRowCell({ field, value: raw, onChange, disabled = false }: CellProps) {
  const { value, error: readError } = readStringValue(field, raw)
  const stored = value ?? ''
  const triggerRef = useRef<HTMLButtonElement>(null)
  const boxRef = useRef<HTMLTextAreaElement>(null)
  /** The text that the panel opened with, while it is open. */
  const opening = useRef<string | null>(null)
  const [isOpen, setOpen] = useState(false)
  const [draft, setDraft] = useState('')
  const [refusal, setRefusal] = useState<string | null>(null)
  // An object rather than a bare string, so that two saves of the same text can still be told
  // apart by identity.
  const [pending, setPending] = useState<{ readonly text: string } | null>(null)

  /** Only what the person changed: a text that somebody else saved meanwhile isn't put back. */
  function editOf(): CellEdit {
    // Blank space at the end is cut from both sides of the comparison, so a draft that differs
    // from the opening text only there is no edit.
    const text = draft.trimEnd()
    // If the panel opened with "a" and "b" was stored meanwhile, an untouched draft "a" still
    // equals the opening text and "b" stays. The last comparison skips a write when the stored
    // text has already become what was typed.
    if (disabled || opening.current === null || text === opening.current.trimEnd() || text === stored) return null
    // An emptied text is written as null, not as an empty string.
    return checkedEdit(field, text || null)
  }
  useSaveOnRemoval(editOf, onChange, () => draft)

  function open() {
    // Kept in a ref, so a stored text that changes while the panel is open doesn't move the
    // starting point of the comparison.
    opening.current = stored
    setDraft(stored)
    setRefusal(null)
    setOpen(true)
  }
  function close() {
    // From here on editOf returns null, so the draft that is still in state can't be saved a
    // second time.
    opening.current = null
    setRefusal(null)
    setOpen(false)
  }
  /** False when the text was refused: the panel stays. */
  function saveAndClose(): boolean {
    // The edit has to be taken before close, which clears the opening text that editOf depends on.
    const edit = editOf()
    if (edit && 'refusal' in edit) {
      setRefusal(edit.refusal)
      return false
    }
    close()
    if (edit) save(edit.write)
    return true
  }
  function save(next: unknown) {
    const answer = onChange(next)
    // Without a promise there is nothing to wait for, and the preview goes on showing the stored
    // text.
    if (!(answer instanceof Promise)) return
    const saving = { text: typeof next === 'string' ? next : '' }
    // Only the save that is still the latest may clear the preview. If "a" and then "b" are being
    // saved, the end of "a" finds the object of "b" and leaves it alone.
    const settle = () => setPending((now) => (now === saving ? null : now))
    setPending(saving)
    // A rejected save clears the pending text too, and the preview falls back to what is stored.
    answer.then(settle, settle)
  }
  function onKeyDown(event: KeyboardEvent) {
    // Tab, with or without Shift, and Enter with Ctrl or Cmd leave the panel. A plain Enter goes
    // on to the text area as a new line.
    if (event.key !== 'Tab' && !(isEnter(event) && (event.metaKey || event.ctrlKey))) return
    event.preventDefault()
    // The focus returns to the button only when the panel has closed. After a refusal it stays in
    // the text, and the key is kept from handlers further up.
    if (saveAndClose()) triggerRef.current?.focus()
    else event.stopPropagation()
  }

  // A pending empty text counts here, so a text being cleared already previews as empty.
  const text = pending?.text ?? stored
  const preview = readError ?? collapseWhiteSpace(text)
  const height = 'min-h-6 any-pointer-coarse:min-h-11'
  if (disabled && preview === '') {
    return (
      <span className={height}>
        <span className="sr-only">{field.name}: empty</span>
      </span>
    )
  }
  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-label={preview ? `${field.name}: ${preview}` : field.name}
        onClick={(event) => {
          // Keeps the click from the handlers of whatever surrounds the cell.
          event.stopPropagation()
          if (isOpen) saveAndClose()
          else open()
        }}
        className={cx(
          'flex w-0 min-w-0 grow items-center rounded-control px-1.5 -outline-offset-2 hover:bg-hover',
          height,
        )}
      >
        <span
          dir="auto"
          data-tip={readError ?? (text || undefined)}
          data-testid={`long-text-preview-${field.id}`}
          className={cx('truncate', readError && 'text-destructive')}
        >
          {preview}
        </span>
      </button>
      <Popover
        anchorRef={triggerRef}
        open={isOpen}
        onClose={(reason) => {
          // Escape skips editOf altogether, and the draft is dropped with its opening text.
          if (reason === 'escape') close()
          else saveAndClose()
        }}
        onReady={() => {
          // The cursor goes to the end of the text, so that typing adds to it rather than
          // replacing it.
          const box = boxRef.current
          box?.focus()
          box?.setSelectionRange(box.value.length, box.value.length)
        }}
        align="start"
        ariaLabel={field.name}
        testId={`long-text-popover-${field.id}`}
        placementNonce={draft}
      >
        <LongTextRowBox
          field={field}
          draft={draft}
          readOnly={disabled}
          saved={editOf() === null}
          message={refusal ?? readError}
          invalid={refusal !== null}
          boxRef={boxRef}
          onChange={(next) => {
            setDraft(next)
            setRefusal(null)
          }}
          onKeyDown={onKeyDown}
        />
      </Popover>
    </>
  )
}

type LongTextRowBoxProps = Pick<CellProps, 'field'> & {
  readonly draft: string
  readonly readOnly: boolean
  /** Nothing was typed that isn't stored. */
  readonly saved: boolean
  readonly message: string | null
  readonly invalid: boolean
  readonly boxRef: Ref<HTMLTextAreaElement>
  readonly onChange: (text: string) => void
  readonly onKeyDown: (event: KeyboardEvent) => void
}

function LongTextRowBox(props: LongTextRowBoxProps) {
  const { field, draft, readOnly, saved, message, invalid, boxRef, onChange, onKeyDown } = props
  const hintId = useId()
  return (
    <div className="flex w-80 max-w-full flex-col gap-1">
      <textarea
        ref={boxRef}
        dir="auto"
        name={`field-${field.id}-long-text`}
        aria-label={field.name}
        aria-describedby={hintId}
        aria-invalid={invalid || undefined}
        // Tells the window's report of unsaved work that this text is safe.
        data-saved={saved ? '' : undefined}
        readOnly={readOnly}
        value={draft}
        onChange={({ target }) => onChange(target.value)}
        onKeyDown={onKeyDown}
        className={cx(FIELD_CLASS, 'field-sizing-content max-h-80 min-h-20 resize-none')}
      />
      {message && <CellError message={message} className="whitespace-normal" />}
      <p id={hintId} className="text-muted type-caption">
        {readOnly ? READ_ONLY_HINT : SAVE_HINT}
      </p>
    </div>
  )
}
