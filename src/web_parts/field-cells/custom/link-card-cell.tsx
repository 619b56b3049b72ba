/*
 * Shows a stored link as a card and swaps the card for a text box while it is edited. The cell
 * decides what a typed text means for the stored value, and the box decides when that is asked: on
 * Enter, on leaving, or on removal. A refused text keeps the box open with the reason. As card,
 * box and empty button replace each other, the cell keeps track of whether the focus must move to
 * the next button.
 */
import { ExternalLink } from 'lucide-react'
import { type KeyboardEvent, type Ref, useCallback, useRef, useState } from 'react'
import { isLinearField } from '../../../bridge/tasks/field-config'
import { readUrlValue } from '../../../bridge/tasks/field-values'
import { cx } from '../../../renderer/shared/cx'
import { isEnter, takesEscape } from '../../../renderer/shared/fields/typing-keys'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { NamedFace } from '../attribute-picker'
import { type CellEdit, type CellProps, checkedEdit, useSaveOnRemoval } from './cell-edit'
import { CellError, WithRefusal } from './cell-error'
import { type LinkCardView, linkCardView, linkDraftToValue, rawUrlText } from './link-rules'
import { OutsideLink } from './outside-link'
import { CELL_BOX_CLASS } from './typed-cells'

const OPEN_LABEL = 'Open in new tab'
const CARD_HEIGHT = 'min-h-6 any-pointer-coarse:min-h-11'

/** A link in a table's row. A click anywhere in the cell edits it. */
export function LinkCardCell({ field, value: raw, onChange, disabled = false }: CellProps) {
  const [isEditing, setEditing] = useState(false)
  const refocuses = useRef(false)
  const editButton = useRef<HTMLElement | null>(null)
  /** The card and the empty cell have buttons of their own, and the focus moves from one to the other. */
  const editRef = useCallback((button: HTMLElement | null) => {
    // React calls this with null while the old button is still in the document, so it can still be
    // the active element. The next button then takes the focus. The callback has to stay the same
    // between renders, or React would detach and attach it on each one.
    if (!button && editButton.current === document.activeElement) refocuses.current = true
    editButton.current = button
    if (!button || !refocuses.current) return
    // Used up at once, so that a later button doesn't take the focus unasked.
    refocuses.current = false
    button.focus()
  }, [])
  const { value, error } = readUrlValue(field, raw)
  const linear = isLinearField(field.config)

  // A value that can't be read is offered as text, to be corrected in the box.
  const seed = value?.url ?? rawUrlText(raw)
  // Null means that there is nothing to write, and { write: null } clears the field. A text that
  // gives no link clears a stored or unreadable value, but leaves an empty field alone. A text
  // that leads to the stored address again writes nothing either.
  function editOf(typed: string): CellEdit {
    const link = linkDraftToValue(typed, linear)
    if (link && typed.trim() === seed.trim()) return null
    if (!link) return value || error ? { write: null } : null
    if (link.url === value?.url) return null
    // The label outlives a change of address: a link labelled "A" is still "A" afterwards. It is
    // dropped only when it equals the new address and so would add nothing.
    const label = value?.label !== link.url && value?.label
    return checkedEdit(field, { ...link, ...(label && { label }) })
  }

  if (isEditing && !disabled) {
    return (
      <LinkBox
        {...{ field, seed, editOf, onChange }}
        onEnd={(byKey) => {
          // Opening the box removed the focused button, which may have set this to true. It is
          // overwritten here, so that a click elsewhere keeps the focus where the user put it, and
          // only Enter and Escape bring it back.
          refocuses.current = byKey
          setEditing(false)
        }}
      />
    )
  }
  const edit = () => setEditing(true)
  if (value) {
    return (
      <LinkCard
        view={linkCardView(value, linear)}
        fieldName={field.name}
        onEdit={disabled ? undefined : edit}
        editRef={editRef}
      />
    )
  }
  if (disabled) return error ? <CellError message={error} /> : <NoLink fieldName={field.name} />
  return (
    <span className="flex min-w-0 grow items-center">
      <button
        ref={editRef}
        type="button"
        aria-label={field.name}
        onClick={edit}
        className={cx('min-w-6 grow rounded-control -outline-offset-2 hover:bg-hover', CARD_HEIGHT)}
      />
      {error && <CellError message={error} />}
    </span>
  )
}

/** The read-only look of a field without a link. */
export function NoLink({ fieldName }: { readonly fieldName: string }) {
  return (
    <span className="px-1.5 text-muted">
      <span className="sr-only">{fieldName}: </span>—
    </span>
  )
}

type LinkBoxProps = Pick<CellProps, 'field' | 'onChange'> & {
  readonly seed: string
  readonly editOf: (typed: string) => CellEdit
  readonly onEnd: (byKey: boolean) => void
}

function LinkBox({ field, seed, editOf, onChange, onEnd }: LinkBoxProps) {
  // Null until something is typed, which tells an untouched box from one that was emptied.
  const [typed, setTyped] = useState<string | null>(null)
  const [refusal, setRefusal] = useState<string | null>(null)
  /** The box loses the focus after Enter and Escape too. */
  const isClosed = useRef(false)
  // Nothing is pending once the box is closed. Otherwise its removal would save again what Enter
  // has saved, or save what Escape gave up.
  const pending = () => (isClosed.current || typed === null ? null : editOf(typed))
  useSaveOnRemoval(pending, onChange, () => typed)

  function end(byKey: boolean) {
    isClosed.current = true
    onEnd(byKey)
  }
  function commit(byKey: boolean) {
    if (isClosed.current) return
    const edit = pending()
    // The box stays open and its text stays pending, so it can be corrected.
    if (edit && 'refusal' in edit) return setRefusal(edit.refusal)
    // Closes before it writes, so that a blur caused by the change finds the box closed and
    // doesn't write a second time.
    end(byKey)
    if (edit) onChange(edit.write)
  }
  function onKeyDown(event: KeyboardEvent) {
    // Escape ends without asking for an edit, so the typed text is dropped.
    if (takesEscape(event)) return end(true)
    if (!isEnter(event)) return
    event.preventDefault()
    commit(true)
  }
  return (
    <WithRefusal refusal={refusal}>
      <input
        ref={selectAll}
        type="text"
        inputMode="url"
        name={`field-${field.id}-url`}
        aria-label={field.name}
        autoComplete="off"
        spellCheck={false}
        aria-invalid={refusal ? true : undefined}
        value={typed ?? seed}
        onChange={({ target }) => {
          setTyped(target.value)
          setRefusal(null)
        }}
        onKeyDown={onKeyDown}
        onBlur={() => commit(false)}
        className={CELL_BOX_CLASS}
      />
    </WithRefusal>
  )
}

/**
 * This is a ref callback outside the component, so it stays the same function and runs once when
 * the box appears. A new function on each render would select everything again after each key, and
 * the next key would replace it.
 */
function selectAll(box: HTMLInputElement | null) {
  box?.focus()
  box?.select()
}

type LinkCardProps = {
  readonly view: LinkCardView
  readonly fieldName: string
  /** Without it the card is read-only. */
  readonly onEdit?: () => void
  readonly editRef?: Ref<HTMLButtonElement>
}

function LinkCard({ view, fieldName, onEdit, editRef }: LinkCardProps) {
  const { mark, title, host, href, linear } = view
  // The host is left out when it is the title already, so that it isn't read twice. A title "Plan"
  // is followed by a comma and its host.
  const name = `${fieldName}: ${title}${host && host !== title ? `, ${host}` : ''}`
  const face = (
    <NamedFace name={name}>
      <span
        className={cx(
          'grid size-4 shrink-0 place-items-center rounded-tick type-label',
          linear ? 'bg-selected text-primary' : 'bg-subtle text-secondary',
        )}
      >
        {mark}
      </span>
      <span dir="auto" className="truncate">
        {title}
      </span>
    </NamedFace>
  )
  const faceClass = cx('relative flex min-w-0 items-center gap-1.5 rounded-control px-1', CARD_HEIGHT)
  // The first button fills the cell, so that a click beside the card edits too. It is hidden from
  // the keyboard and from screen readers because the second button does the same. The card and the
  // outside link are positioned and come later, so they lie above it, and a click on the link
  // opens it instead of editing.
  return (
    <span
      data-testid="link-card"
      data-linear={linear || undefined}
      className="relative flex h-full min-w-0 grow items-center gap-0.5"
    >
      {onEdit ? (
        <>
          <button
            type="button"
            aria-hidden
            tabIndex={-1}
            data-testid="link-card-cell-area"
            onClick={onEdit}
            className="absolute inset-0"
          />
          <button
            ref={editRef}
            type="button"
            data-tip={href ?? title}
            onClick={onEdit}
            className={cx(faceClass, '-outline-offset-2 hover:bg-hover')}
          >
            {face}
          </button>
        </>
      ) : (
        <span data-tip={href ?? title} className={faceClass}>
          {face}
        </span>
      )}
      {href && (
        <OutsideLink
          href={href}
          aria-label={OPEN_LABEL}
          data-tip={OPEN_LABEL}
          className="relative grid size-6 shrink-0 place-items-center rounded-control text-secondary -outline-offset-2 hover:bg-hover hover:text-primary any-pointer-coarse:size-11"
        >
          <StripIcon icon={ExternalLink} size={14} />
        </OutsideLink>
      )}
    </span>
  )
}
