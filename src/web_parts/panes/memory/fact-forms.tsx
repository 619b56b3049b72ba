/*
 * Lets a person type a fact, and keeps what is typed from getting lost. `FactForm` holds the text
 * in its own state, hands each change to `onText`, and after a submit closes only when `onSubmit`
 * resolves true. `CortexMemoryAddFact` swaps a button for that form and keeps the text in the
 * `drafts` map. The draft leaves the map while a save runs, comes back if the save fails, and
 * opens the form again at the next mount.
 */
import { type FormEvent, type KeyboardEvent, useState } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { CortexIcon } from '../../../renderer/shared/icons/cortex-icon'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationTextarea } from '../../kit/controls/foundation-fields'
import { useInlineForm } from '../use-inline-form'
import { MEMORY_CONTENT_MAX } from './learnings-api'
import * as copy from './memory-copy'
import { type FactDrafts, NEW_FACT } from './use-fact-drafts'

type FactFormProps = {
  readonly label: string
  readonly submitLabel: string
  readonly initialText?: string
  readonly autoFocus?: boolean
  /**
   * Makes the field read-only and the submit button busy. Cancel and Escape still close the form.
   */
  readonly busy: boolean
  readonly testId?: string
  readonly inputId?: string
  /** Resolves true when the text was saved. Otherwise the form stays as it is. */
  readonly onSubmit: (text: string) => Promise<boolean>
  /**
   * Gets the text as typed, before any trimming, so a draft comes back exactly as it was left.
   */
  readonly onText?: (text: string) => void
  readonly onClose: () => void
}

export function FactForm({
  label,
  submitLabel,
  initialText = '',
  autoFocus = true,
  busy,
  testId,
  inputId,
  onSubmit,
  onText,
  onClose,
}: FactFormProps) {
  // `initialText` counts only at the first render. The add form passes a changed draft after each
  // key, which has no effect on the open field.
  const [text, setText] = useState(initialText)

  async function submit(event: FormEvent) {
    event.preventDefault()
    // " We close at five " is sent without its outer spaces. When the answer is false, `text` is
    // untouched, so the person can send it again.
    if (await onSubmit(text.trim())) onClose()
  }

  function closeOnEscape(event: KeyboardEvent) {
    // While an input method is composing, Escape belongs to it, and closing here would throw away
    // the text.
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
    event.preventDefault()
    onClose()
  }

  return (
    <form data-testid={testId} onSubmit={submit} className="grid w-full gap-2">
      <FoundationTextarea
        ref={placeCaretAtEnd}
        autoFocus={autoFocus}
        id={inputId}
        name="fact"
        aria-label={label}
        rows={3}
        maxLength={MEMORY_CONTENT_MAX}
        placeholder={copy.MEMORY_ADD_PLACEHOLDER}
        value={text}
        readOnly={busy}
        onChange={({ target }) => {
          setText(target.value)
          onText?.(target.value)
        }}
        onKeyDown={closeOnEscape}
        field={{ padding: 'px-3 py-2', className: 'resize-none' }}
      />
      <div className="flex gap-2">
        <FoundationButton type="submit" tone="primary" busy={busy} disabled={!text.trim()}>
          {submitLabel}
        </FoundationButton>
        <FoundationButton onClick={onClose}>{copy.MEMORY_ADD_CANCEL_LABEL}</FoundationButton>
      </div>
    </form>
  )
}

/** Once, when the field appears. */
const placeCaretAtEnd = (field: HTMLTextAreaElement | null) =>
  field?.setSelectionRange(field.value.length, field.value.length)

type AddFactProps = {
  readonly canManageMemory: boolean
  readonly isCreating: boolean
  readonly drafts: FactDrafts
  readonly onCreate: FactFormProps['onSubmit']
}

export function CortexMemoryAddFact({ canManageMemory, isCreating, drafts, onCreate }: AddFactProps) {
  // Read once, at the mount: a draft left behind opens the form, and later changes of the map
  // neither open nor close it.
  const form = useInlineForm({ startsOpen: drafts.has(NEW_FACT) })
  const isMounted = useIsMounted()
  /** Somebody who leaves the pane and returns meanwhile must not be offered the same text to add it twice. */
  async function create(text: string) {
    drafts.delete(NEW_FACT)
    const isCreated = await onCreate(text)
    // This also runs after the pane was left, since the map outlasts it. A draft typed meanwhile
    // wins over the text that failed.
    if (!isCreated && !drafts.has(NEW_FACT)) drafts.set(NEW_FACT, text)
    return isCreated
  }
  function closeForm() {
    if (isMounted.current) drafts.delete(NEW_FACT) // Or it may be the next fact, typed after a return.
    form.close()
  }
  // A form that opens because of a kept draft doesn't take the focus, as nobody has just asked for
  // it. One opened by the button has no draft yet, and does.
  if (form.isOpen) {
    return (
      <FactForm
        testId="cortex-memory-add-form"
        inputId="cortex-memory-add-input"
        label={copy.MEMORY_ADD_INPUT_LABEL}
        submitLabel={copy.MEMORY_ADD_SUBMIT_LABEL}
        initialText={drafts.get(NEW_FACT)}
        autoFocus={!drafts.has(NEW_FACT)}
        busy={isCreating}
        onSubmit={create}
        onText={(text) => drafts.set(NEW_FACT, text)}
        onClose={closeForm}
      />
    )
  }
  // `form.close` needs `triggerRef` here: it gives this button the focus when the closing form has
  // let it fall to the body.
  return (
    <button
      ref={form.triggerRef}
      type="button"
      data-testid="cortex-memory-add-trigger"
      onClick={form.open}
      className="flex min-h-11 items-center justify-center gap-2 rounded-card border border-edge border-dashed text-secondary type-strong usable:hover:bg-hover unusable:cursor-not-allowed unusable:opacity-50"
      {...heldBack(canManageMemory ? null : copy.MEMORY_MANAGE_DENIED_HINT)}
    >
      <CortexIcon name="plus" />
      {copy.MEMORY_ADD_LABEL}
    </button>
  )
}
