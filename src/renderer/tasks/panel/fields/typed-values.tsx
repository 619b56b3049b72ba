// The custom fields whose values are typed: texts, numbers and links.
import { type ReactNode, useState } from 'react'
import { isChatLink } from '../../../../bridge/is-chat-link'
import { isFieldLink } from '../../../../bridge/tasks/field-links'
import { numberText } from '../../../../bridge/tasks/field-numbers'
import type { FieldWrite, PanelField } from '../../../../bridge/tasks/task-fields'
import { cx } from '../../../shared/cx'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { CutText } from '../../pickers/picker-list'
import { fieldShown, type NumberField, readNumber } from '../../values/panel-field-values'
import { PanelIconButton } from '../panel-frame'
import { EmptyValue, FieldError, QUIET_INPUT_CLASS } from '../panel-parts'
import { useTypedText } from '../use-typed-text'

/**
 * The type parameter narrows the field to one variant, so each component below can read that
 * variant's own settings. `onSave` answers nothing: these components report what they can check
 * before the write, and don't wait for what becomes of it.
 */
type ValueProps<Field> = {
  readonly field: Field
  readonly canEdit: boolean
  readonly onSave: (value: FieldWrite) => void
}

/**
 * `save` answers a message to refuse the text and null to accept it, which is the contract
 * `TypedValue` hands on to its hook. A long text differs from a short one by its taller box alone;
 * both go through the same check.
 */
export function TextValue({ field, canEdit, onSave }: ValueProps<Extract<PanelField, { maxLength: number }>>) {
  function save(typed: string) {
    const text = typed.trim()
    // Measured after trimming, so spaces at the ends don't count: with a limit of 5, " hello "
    // passes and "hello!" is refused. `length` counts UTF-16 units, so an emoji can take two or
    // more.
    if (text.length > field.maxLength) return PANEL_COPY.tooLong(field.maxLength)
    // An empty text is written as null, which clears the field. The text "0" isn't falsy, so it is
    // kept.
    onSave(text || null)
    return null
  }
  if (!canEdit) return <ViewOnlyValue field={field} />
  return (
    <TypedValue
      field={field}
      label={field.name}
      multiline={field.type === 'long_text'}
      shown={field.value ?? ''}
      onSave={save}
    />
  )
}

export function NumberValue({ field, canEdit, onSave }: ValueProps<NumberField>) {
  function save(typed: string) {
    const read = readNumber(typed, field)
    if ('error' in read) return read.error
    // A money amount is wrapped in an object, while a cleared field is a bare null for both types:
    // 12 becomes `{ amount: 12 }`, and null stays null.
    onSave(field.type === 'money' && read.value !== null ? { amount: read.value } : read.value)
    return null
  }
  const progress = field.type === 'number' && field.progress && <ProgressBar field={field} />
  if (!canEdit) return <ViewOnlyValue field={field}>{progress}</ViewOnlyValue>
  return (
    <TypedValue field={field} label={field.name} shown={numberText(field.value)} onSave={save}>
      {field.type === 'money' ? <span className="text-muted type-caption">{field.currency}</span> : progress}
    </TypedValue>
  )
}

/**
 * Shows the link at rest and swaps it for a box once the pencil is pressed. A refused address
 * leaves the box open, because `save` returns before it gets to `setTyping(false)`.
 */
export function LinkValue({ field, canEdit, onSave }: ValueProps<Extract<PanelField, { type: 'url' }>>) {
  const [isTyping, setTyping] = useState(false)
  const link = field.value
  function save(typed: string) {
    const url = typed.trim()
    // The empty text skips the check, or a link could never be cleared.
    if (url !== '' && !isFieldLink(url, field.linear)) return PANEL_COPY.linkInvalid
    // The typed box holds the address alone, so the stored label is carried over to the new
    // address. Without a label, or with an empty one, the spread adds nothing and the key is left
    // out.
    onSave(url === '' ? null : { url, ...(link?.label && { label: link.label }) })
    setTyping(false)
    return null
  }
  if (isTyping) return <TypedValue autoFocus field={field} label={field.name} shown={link?.url ?? ''} onSave={save} />
  return (
    <span className="flex min-w-0 items-center gap-1">
      {link ? <OutsideLink url={link.url} label={link.label ?? link.url} /> : <EmptyValue />}
      {canEdit && <PanelIconButton icon="pencil" label={PANEL_COPY.editLink(field.name)} run={() => setTyping(true)} />}
    </span>
  )
}

/** Plain text for an address that the app wouldn't open, such as one with http. */
export function OutsideLink({ url, label }: { url: string; label: string }) {
  if (!isChatLink(url)) return <CutText>{label}</CutText>
  return (
    <a
      href={url}
      target="_blank"
      rel="noreferrer noopener"
      data-tip={url}
      className="truncate text-accent underline underline-offset-2 hover:text-primary"
    >
      {label}
    </a>
  )
}

type TypedValueProps = {
  readonly field: PanelField
  readonly label: string
  readonly multiline?: boolean
  readonly autoFocus?: boolean
  readonly shown: string
  /** Answers null when it took the text, else why not. */
  readonly onSave: (typed: string) => string | null
  /** What follows the box on its line. */
  readonly children?: ReactNode
}

/**
 * Joins a stored text to its box: the hook gets the shown text and the save function, and gives
 * back the box's handlers and the message to show under it. Callers differ in what they put in
 * `children`, such as a currency or a progress bar.
 */
function TypedValue({ field, label, multiline = false, autoFocus, shown, onSave, children }: TypedValueProps) {
  const { boxProps, error } = useTypedText(shown, onSave, multiline)
  const isNumber = field.type === 'number' || field.type === 'money'
  // A link's box closes as it saves, so a look at another window doesn't save it.
  const onLeave = field.type === 'url' && { onBlur: boxProps.onBlurCapture, onBlurCapture: undefined }
  // `onLeave` must be spread after `boxProps` so that its undefined `onBlurCapture` replaces the
  // hook's handler. For the other field types it is `false`, and spreading that changes nothing.
  const box = { ...boxProps, ...onLeave, autoFocus, dir: 'auto', 'aria-label': label, placeholder: PANEL_COPY.noDate }
  return (
    <>
      {multiline ? (
        <textarea
          {...box}
          rows={2}
          className={cx(QUIET_INPUT_CLASS, 'field-sizing-content max-h-64 grow basis-full resize-none')}
        />
      ) : (
        <input
          {...box}
          inputMode={isNumber ? 'decimal' : undefined}
          autoComplete="off"
          className={cx(
            QUIET_INPUT_CLASS,
            isNumber ? 'field-sizing-content max-w-40 min-w-10 tabular-nums' : 'grow basis-full truncate',
          )}
        />
      )}
      {children}
      {error && <FieldError>{error}</FieldError>}
    </>
  )
}

function ViewOnlyValue({ field, children }: { field: PanelField; children?: ReactNode }) {
  return (
    <>
      <span dir="auto" data-tip={PANEL_COPY.viewOnly} className="min-w-0 whitespace-pre-wrap py-1 pr-2 wrap-anywhere">
        {fieldShown(field, []) ?? <EmptyValue />}
      </span>
      {children}
    </>
  )
}

/** Hidden from screen readers: the number stands beside it. */
function ProgressBar({ field }: { field: Extract<PanelField, { type: 'number' }> }) {
  const min = field.min ?? 0
  // With a min of 10, a max of 60 and a value of 35, the share is 25 / 50, so the bar is 50% wide.
  // An empty value counts as the min and gives 0. A value under the min is raised to 0 below, and
  // one over the max passes 100%, where the track's hidden overflow cuts it.
  const share = ((field.value ?? min) - min) / ((field.max ?? min) - min)
  return (
    <span aria-hidden className="h-1.5 w-24 overflow-hidden rounded-full bg-border">
      <span className="block h-full bg-accent" style={{ width: `${Math.max(0, share) * 100}%` }} />
    </span>
  )
}
