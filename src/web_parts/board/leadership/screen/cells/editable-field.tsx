/*
 * A text input that keeps a local draft from the first change until it is saved, dropped or reset.
 * Without a draft it shows the value from its props, or the empty text. Enter and blur share one
 * `commit`, which drops a draft that changes nothing, checks any other and passes it to
 * `onCommit`; the draft is cleared only once that accepts it. The handlers read `draftRef` and the
 * rendering reads `draft`.
 */
import { type FocusEvent, type KeyboardEvent, useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import type { TypedValue } from '../../editing/typed-values'
import { controlClass } from './cell-look'
import { goesToOwnPrompt } from './find-cells'
import { groupThousands, readDraft, withoutEmptyText } from './typed-drafts'
import { useAmountFocus } from './use-amount-focus'
import { useDraft } from './use-draft'

type EditableFieldProps = {
  readonly value: string | number | null
  readonly label: string
  readonly numeric?: boolean
  readonly check?: (draft: string) => TypedValue
  readonly fill?: boolean
  readonly changed?: boolean
  readonly className?: string
  readonly autoFocus?: boolean
  readonly selectOnFocus?: boolean
  readonly emptyText?: string | undefined
  /** Groups the digits in thousands while nobody edits them. */
  readonly grouped?: boolean
  readonly onFocused?: (() => void) | undefined
  readonly onBegin?: () => void
  readonly onCancel?: () => void
  /** Gives a sentence when the value is refused. */
  readonly onCommit: (value: string | number) => string | null
  readonly resetKey?: number
  /** The cell's id, which its conflict prompt carries too. */
  readonly promptId?: string
}

/** Saved by Enter or by leaving it, dropped by Escape. A refused value stays, with the reason under it. */
export function EditableField(props: EditableFieldProps) {
  const { value, label, numeric = false, check, fill = true, changed = false, autoFocus = false } = props
  const { selectOnFocus = false, emptyText, grouped = false, onBegin, onCancel, resetKey, onFocused } = props
  const ref = useRef<HTMLInputElement>(null)
  const errorId = useId()
  const [error, setError] = useState<string | null>(null)
  const { draft, draftRef, set, discard } = useDraft({
    control: ref,
    onCancel,
    resetKey,
    onReset: () => setError(null),
  })

  // Only null, or an empty string, counts as empty. A 0 becomes "0", so it doesn't bring up
  // `emptyText`.
  const valueText = value === null ? '' : String(value)
  const showsEmptyText = valueText === '' && Boolean(emptyText)
  const plainText = showsEmptyText && emptyText ? emptyText : valueText
  const amountFocus = useAmountFocus(draft ?? plainText)
  // The commas are there only at rest: "1,250.5" turns into "1250.5" once the field has the focus.
  const restingText = grouped && !amountFocus.isFocused ? groupThousands(plainText) : plainText

  const takeFocus = useEffectEvent(() => {
    ref.current?.focus()
    if (selectOnFocus) ref.current?.select()
    onFocused?.()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new request for the focus is followed.
  useEffect(() => {
    if (autoFocus) takeFocus()
  }, [autoFocus, selectOnFocus, onFocused])

  function onChange(typed: string) {
    setError(null)
    // Only the first change of a draft calls `onBegin` and takes out the empty text. With
    // `emptyText` "Not set", an input that now holds "Not set5" starts the draft as "5".
    if (draftRef.current !== null) return set(typed)
    onBegin?.()
    set(showsEmptyText && emptyText ? withoutEmptyText(typed, emptyText) : typed)
  }
  function drop() {
    discard()
    setError(null)
  }
  function commit() {
    // Undefined means that there is no draft, so leaving an untouched field saves nothing. A
    // cleared field gives an empty string and goes on to the comparison.
    const typed = draftRef.current?.trim()
    if (typed === undefined) return
    // A draft equal to the value in one of its shown forms is no edit: for 1250, both "1250" and
    // "1,250" are dropped without a save. The resting text covers `emptyText` too.
    if ([valueText, restingText, groupThousands(valueText)].some((text) => text.trim() === typed)) return drop()
    const read = check ? check(typed) : readDraft(typed, numeric)
    const refusal = 'error' in read ? read.error : props.onCommit(read.value)
    setError(refusal)
    if (refusal === null) set(null)
  }
  function onFocus(event: FocusEvent<HTMLInputElement>) {
    amountFocus.onFocus(event)
    // With the empty text selected, the first key replaces it.
    if (showsEmptyText && draftRef.current === null) event.currentTarget.select()
  }
  function onBlur(event: FocusEvent<HTMLInputElement>) {
    amountFocus.onBlur(event)
    // Saving on the way into the cell's own conflict prompt would commit the draft before the
    // choice there is made.
    if (!goesToOwnPrompt(event.relatedTarget, props.promptId)) commit()
  }
  function onKeyDown(event: KeyboardEvent) {
    // During input method composition, Enter and Escape belong to the composition and must not
    // save or drop the draft.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      event.preventDefault()
      commit()
    }
    if (event.key !== 'Escape') return
    event.preventDefault()
    drop()
  }

  return (
    <span className={cx('grid min-w-0', fill && 'flex-1')}>
      <input
        ref={ref}
        type="text"
        inputMode={numeric ? 'decimal' : undefined}
        autoComplete="off"
        spellCheck={false}
        aria-label={label}
        aria-invalid={error ? true : undefined}
        aria-describedby={error ? errorId : undefined}
        value={draft ?? restingText}
        onPointerDown={amountFocus.onPointerDown}
        onFocus={onFocus}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={onKeyDown}
        onBlurCapture={onBlur}
        className={cx(controlClass({ changed, numeric, fill }), showsEmptyText && 'text-muted', props.className)}
      />
      {error && (
        <p id={errorId} className="wrap-anywhere mt-1 px-1.5 text-left text-destructive type-caption">
          {error}
        </p>
      )}
    </span>
  )
}
