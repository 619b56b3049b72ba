/*
 * Supplies the shared frame and rows of the picker dialogs: a form with a search field, a
 * scrolling list and a footer. The pieces keep no picks or search text; the callers own those and
 * pass them in with callbacks. The form handles the keyboard for whatever rows it is given, by
 * looking for enabled inputs in its DOM. Rows take either an agent or a person and tell them apart
 * by the `userId` field.
 */
import { type KeyboardEvent, type ReactNode, useId } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { CloseButton } from '../../shared/controls/close-button'
import { AgentFace } from '../../shared/faces/agent-face'
import { FormError } from '../../shared/fields/form-error'
import { SearchField } from '../../shared/fields/search-field'
import { TickBox } from '../../shared/fields/tick-box'
import { FailedNote } from '../../shared/states/failed-state'
import { CHAT_COPY } from '../chat-copy'
import { PersonFace } from '../faces/chat-faces'

// The pieces of the dialogs in which agents and people are ticked.

type PickerFormProps = {
  /**
   * Set on the heading, so that the dialog around the form can name itself by it.
   */
  readonly titleId: string
  readonly title: string
  readonly search: string
  readonly onSearch: (text: string) => void
  /**
   * Runs for the submit button and for Enter on a tick box. The form checks nothing first, so the
   * caller must refuse a submit that isn't ready.
   */
  readonly onSubmit: () => void
  /** Without it there is no close button, and the footer holds Cancel. */
  readonly onClose?: () => void
  /** Between the search field and the list. */
  readonly chips?: ReactNode
  readonly error?: string | null
  readonly footer: ReactNode
  readonly children: ReactNode
}

export function PickerForm(props: PickerFormProps) {
  const { titleId, title, search, onSearch, onSubmit, onClose, chips, error, footer, children } = props
  return (
    <form
      onSubmit={(event) => {
        // Without this the browser would send the form itself and load a new page.
        event.preventDefault()
        onSubmit()
      }}
      onKeyDown={onPickerKeyDown}
      // A fixed height: the dialog doesn't jump while the search narrows the list.
      className="flex h-[min(34rem,100dvh-2.25rem)] flex-col"
    >
      <div className="flex flex-col gap-3 px-5 pt-4 pb-2">
        <div className="flex min-h-8 items-center justify-between">
          <h2 id={titleId} className="type-title">
            {title}
          </h2>
          {onClose && <CloseButton onClose={onClose} className="-me-2" />}
        </div>
        <SearchField
          data-autofocus
          label={CHAT_COPY.searchAgents}
          placeholder={CHAT_COPY.searchAgents}
          value={search}
          onChange={onSearch}
        />
        {chips}
      </div>
      <div className="relative min-h-0 flex-1 overflow-y-auto px-3 pb-2">{children}</div>
      <div className="flex flex-col gap-3 border-border border-t px-5 py-3">
        {error && <FormError>{error}</FormError>}
        <div className="flex items-center justify-end gap-2">{footer}</div>
      </div>
    </form>
  )
}

/** The arrow keys walk the search field and the tick boxes. Enter submits from a tick box, but not from the field. */
function onPickerKeyDown(event: KeyboardEvent<HTMLFormElement>) {
  const { key, target, currentTarget: form } = event
  // Read anew at each key press, since the search adds and removes rows. Inputs inside a disabled
  // fieldset don't match `:enabled`, so a disabled group drops out of the walk.
  const stops = [...form.querySelectorAll<HTMLInputElement>('input:enabled:not([aria-disabled])')]
  // Keys pressed while an input method composes belong to it. React also passes on events from
  // portals rendered within the form, whose nodes lie outside its DOM; `contains` leaves those to
  // their own handlers.
  if (event.nativeEvent.isComposing || !(target instanceof HTMLInputElement) || !form.contains(target)) return
  if (key === 'Enter') {
    // Stops the browser's own submit on Enter, which would also fire from the search field.
    event.preventDefault()
    // `requestSubmit` fires the submit event, so `onSubmit` runs; `form.submit()` would skip it.
    if (target.type === 'checkbox') form.requestSubmit()
  } else if (key === 'ArrowDown' || key === 'ArrowUp') {
    event.preventDefault()
    // The walk doesn't wrap. With the field at 0 and two boxes at 1 and 2, Down from the field
    // goes to 1, while Up from the field (-1) and Down from the last box (3) find nothing and
    // leave the focus where it is.
    stops[stops.indexOf(target) + (key === 'ArrowDown' ? 1 : -1)]?.focus()
  }
}

export function PickerGroup({
  legend,
  disabled,
  children,
}: {
  legend: string
  /**
   * Passes to the native fieldset, which disables the inputs inside it at once.
   */
  disabled?: boolean
  children: ReactNode
}) {
  return (
    <fieldset disabled={disabled} className="min-w-0">
      <legend className="px-2 pt-2.5 pb-1 text-muted type-label">{legend}</legend>
      {children}
    </fieldset>
  )
}

export function PickerNote({ children }: { readonly children: string }) {
  return (
    <p role="status" className="px-2 py-1.5 text-muted">
      {children}
    </p>
  )
}

type ListStateProps = {
  /**
   * A plain string, so each list can pass its own set of statuses. Those other than the two
   * handled below, such as "ready" or "closed", show nothing.
   */
  readonly status: string
  readonly loading: string
  readonly failed: string
  readonly onRetry: () => void
}

/** What a list says while its status is "loading" or "failed". */
export function ListState({ status, loading, failed, onRetry }: ListStateProps) {
  if (status === 'loading') return <PickerNote>{loading}</PickerNote>
  if (status !== 'failed') return null
  return (
    <FailedNote className="px-2 py-1.5" onRetry={onRetry}>
      {failed}
    </FailedNote>
  )
}

type PickRowProps = {
  readonly who: ChatAgent | ChatPerson
  readonly checked: boolean
  /**
   * Given a text, the row shows it as its tip and hands it to the tick box as the reason it is
   * off.
   */
  readonly blockedWhy?: string | null
  readonly onToggle: () => void
}

export function PickRow({ who, checked, blockedWhy, onToggle }: PickRowProps) {
  // Ties the label to its box, so a click anywhere on the row toggles it.
  const id = useId()
  return (
    <label
      htmlFor={id}
      data-tip={blockedWhy || undefined}
      className="list-row flex min-h-9 select-none items-center gap-2.5 rounded-control px-2 has-unusable:text-muted any-pointer-coarse:min-h-11"
    >
      <PickFace who={who} size={22} />
      <span dir="auto" data-tip-cut className="grow truncate text-left">
        {pickName(who)}
      </span>
      <TickBox id={id} checked={checked} disabledReason={blockedWhy} onChange={onToggle} />
    </label>
  )
}

export function PickFace({ who, size }: { readonly who: ChatAgent | ChatPerson; readonly size: 16 | 22 }) {
  return 'userId' in who ? (
    <PersonFace userId={who.userId} name={who.displayName} size={size} />
  ) : (
    <AgentFace face={who} size={size} />
  )
}

/**
 * Agents and people keep their names in different fields; the presence of `userId` decides which
 * one is read.
 */
export const pickName = (who: ChatAgent | ChatPerson) => ('userId' in who ? who.displayName : who.name)
