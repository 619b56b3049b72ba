/*
 * Shows a stored link with a button to edit it, or a form with a box for the address and one for
 * the text. The form also appears by itself when there is no readable value. Typing is held in the
 * form together with a snapshot of the stored link, and Enter or leaving the form turns it into
 * one edit for onChange. A settled flag keeps the blur after Enter or Escape from saving again.
 * The cell decides where the focus goes when the form and the link change places.
 */
import { Pencil } from 'lucide-react'
import { type FocusEvent, type KeyboardEvent, useCallback, useRef, useState } from 'react'
import { isLinearField } from '../../../bridge/tasks/field-config'
import { isSafeHttpUrl } from '../../../bridge/tasks/field-links'
import { readUrlValue, type UrlValue } from '../../../bridge/tasks/field-values'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { cx } from '../../../renderer/shared/cx'
import { isEnter, takesEscape } from '../../../renderer/shared/fields/typing-keys'
import { keyboardStillIn } from '../../../renderer/shared/focus/restore-focus'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { type CellEdit, type CellProps, checkedEdit, useSaveOnRemoval } from './cell-edit'
import { CellError, WithRefusal } from './cell-error'
import { NoLink } from './link-card-cell'
import { linkDraftToValue, urlDisplayText } from './link-rules'
import { OutsideLink } from './outside-link'
import { CELL_BOX_CLASS } from './typed-cells'

const URL_COPY = {
  edit: (name: string) => `Edit ${name}`,
  url: (name: string) => `${name} URL`,
  urlPlaceholder: 'https://',
  text: (name: string) => `${name} link text`,
  textPlaceholder: 'Link text (optional)',
  needsUrl: 'a link needs a URL',
}

/** A link, which is edited with its text in a small form. */
export function UrlCell({ field, value: raw, onChange, disabled = false }: CellProps) {
  const [isEditing, setEditing] = useState(false)
  /** Where the focus goes once the form has gone, or has come. */
  const takesFocus = useRef(false)
  // Serves both the edit button and the address box, whichever is mounted next. It has to keep its
  // identity between renders, as React calls a changed ref callback again with null and then the
  // element.
  const focusRef = useCallback((control: HTMLElement | null) => {
    if (!control || !takesFocus.current) return
    // Used up at once, so a control that is mounted later for another reason doesn't pull the
    // focus to itself.
    takesFocus.current = false
    if (keyboardStillIn()) control.focus()
  }, [])
  const { value, error } = readUrlValue(field, raw)

  function showForm(isShown: boolean, byKey: boolean) {
    // Set before the state changes, because the ref callback reads it when the next control is
    // mounted.
    takesFocus.current = byKey
    setEditing(isShown)
  }
  if (disabled && error) return <CellError message={error} />
  if (disabled && !value) return <NoLink fieldName={field.name} />
  // Without a value this is passed by, so an editable empty cell shows its form even though
  // isEditing is false.
  if (disabled || (value && !isEditing)) {
    return (
      <span className="flex min-w-0 grow items-center gap-0.5 px-1.5">
        {value && <LinkText value={value} />}
        {!disabled && (
          <IconButton
            ref={focusRef}
            size="icon-small"
            label={URL_COPY.edit(field.name)}
            onClick={() => showForm(true, true)}
          >
            <StripIcon icon={Pencil} size={14} />
          </IconButton>
        )}
      </span>
    )
  }
  return (
    <UrlForm
      {...{ field, stored: value, readError: error, onChange }}
      urlRef={focusRef}
      onEnd={(byKey) => showForm(false, byKey)}
    />
  )
}

function LinkText({ value }: { readonly value: UrlValue }) {
  const text = urlDisplayText(value)
  // An address that fails this check is shown as plain text that can't be pressed.
  if (!isSafeHttpUrl(value.url)) return <span className="truncate">{text}</span>
  return (
    <OutsideLink
      href={value.url}
      dir="auto"
      data-tip={value.url}
      className="truncate text-accent underline underline-offset-2 hover:text-primary"
    >
      {text}
    </OutsideLink>
  )
}

type UrlFormProps = Pick<CellProps, 'field' | 'onChange'> & {
  readonly stored: UrlValue | null
  readonly readError: string | null
  readonly urlRef: (box: HTMLInputElement | null) => void
  /**
   * Tells whether a key ended the form. Only then should the focus move on to the edit button,
   * since after a blur it has already gone elsewhere.
   */
  readonly onEnd: (byKey: boolean) => void
}

function UrlForm({ field, stored, readError, onChange, urlRef, onEnd }: UrlFormProps) {
  const storedText = { url: stored?.url ?? '', label: stored?.label ?? '' }
  // Null means that the boxes show what is stored. The over part records which stored link the
  // typing was done on top of.
  const [typed, setTyped] = useState<(typeof storedText & { readonly over: string }) | null>(null)
  const [refusal, setRefusal] = useState<string | null>(null)
  const [hasFocus, setHasFocus] = useState(false)
  /** The form loses the focus after Enter and Escape too. */
  const isSettled = useRef(true)
  const over = JSON.stringify(storedText)
  // Typed text stays visible after a save until the stored link changes, and then gives way to it.
  // While the form has the focus it is kept, whatever is stored meanwhile. Calling reset during
  // the render is fine because it makes typed null, so the condition doesn't hold again.
  if (typed && !hasFocus && typed.over !== over) reset()
  const { url, label } = typed ?? storedText

  function reset() {
    setTyped(null)
    setRefusal(null)
  }
  function type(change: Partial<typeof storedText>) {
    isSettled.current = false
    // Starts from both texts as shown, so a change in one box keeps the other. The snapshot is
    // renewed with each change.
    setTyped({ url, label, ...change, over })
    setRefusal(null)
  }
  function pending(): CellEdit {
    // Nothing was typed since the last save or Escape, so there is nothing to write.
    if (isSettled.current) return null
    const link = linkDraftToValue(url, isLinearField(field.config))
    const text = label.trim()
    if (!link) {
      // An empty address clears a stored or unreadable link, even if a link text is left in the
      // other box. With nothing to clear, a text alone is refused.
      if (stored || readError) return { write: null }
      return text ? { refusal: URL_COPY.needsUrl } : null
    }
    // A link text that is empty or merely repeats the address is left out of the value.
    const next = { ...link, ...(text && text !== link.url && { label: text }) }
    // Compares the value as it would be written, so spaces typed around an unchanged address or
    // text are no edit.
    const isSame = next.url === storedText.url && (next.label ?? '') === storedText.label
    return isSame ? null : checkedEdit(field, next)
  }
  // When the form is removed, useSaveOnRemoval gets the address as its text, or the link text if
  // there is no address.
  useSaveOnRemoval(pending, onChange, () => url || label)

  function commit(byKey: boolean) {
    const edit = pending()
    // The form stays open and unsettled, even when the focus has already left it.
    if (edit && 'refusal' in edit) return setRefusal(edit.refusal)
    // Has to precede onEnd, as taking the form away can blur it and so lead back here.
    isSettled.current = true
    // After clearing, both boxes are emptied at once, without waiting for the stored link to
    // change. Either way the snapshot is brought up to date, so a link that was stored while the
    // form had the focus doesn't wipe out the text just committed.
    if (edit?.write === null) setTyped({ url: '', label: '', over })
    else if (typed) setTyped({ ...typed, over })
    onEnd(byKey)
    if (edit) onChange(edit.write)
  }
  function onKeyDown(event: KeyboardEvent) {
    if (takesEscape(event)) {
      // Settled first, so the blur that follows finds no edit and the dropped text isn't saved.
      isSettled.current = true
      reset()
      onEnd(true)
    } else if (isEnter(event)) {
      event.preventDefault()
      commit(true)
    }
  }
  function onBlur(event: FocusEvent) {
    // Moving between the address and the text box isn't leaving the form, so a half-entered link
    // isn't saved.
    if (event.currentTarget.contains(event.relatedTarget)) return
    setHasFocus(false)
    commit(false)
  }
  // Props that both boxes share. The address box sets its own autoComplete after them, which
  // therefore wins.
  const box = { autoComplete: 'off', onKeyDown, className: cx(CELL_BOX_CLASS, 'min-w-24!') }
  return (
    <WithRefusal refusal={refusal}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it watches the focus of its boxes. */}
      <span onFocus={() => setHasFocus(true)} onBlur={onBlur} className="flex min-w-0 grow flex-wrap">
        <input
          {...box}
          ref={urlRef}
          type="url"
          inputMode="url"
          autoComplete="url"
          name={`field-${field.id}-url`}
          aria-label={URL_COPY.url(field.name)}
          aria-invalid={refusal || readError ? true : undefined}
          placeholder={readError ?? URL_COPY.urlPlaceholder}
          value={url}
          onChange={({ target }) => type({ url: target.value })}
        />
        {(hasFocus || label !== '') && (
          <input
            {...box}
            type="text"
            dir="auto"
            name={`field-${field.id}-link-text`}
            aria-label={URL_COPY.text(field.name)}
            placeholder={URL_COPY.textPlaceholder}
            value={label}
            onChange={({ target }) => type({ label: target.value })}
          />
        )}
      </span>
    </WithRefusal>
  )
}
