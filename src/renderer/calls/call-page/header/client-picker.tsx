/*
 * Lets a person choose which client a call belongs to. useClientRoster reads the active clients
 * and supplies the roster and retry props of ClientPickerPanel, while the choice prop holds the
 * client shown, the error and the save itself. Confirming, picking and clearing go through the
 * panel's own save function, which calls onSaved after a save that succeeded. ClientOptions draws
 * the list as one radio group with a single tab stop, and hands a pressed client back to the
 * panel.
 */
import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import { Button } from '../../../shared/controls/button'
import { cx } from '../../../shared/cx'
import { FormError } from '../../../shared/fields/form-error'
import { nextRovingIndex } from '../../../shared/focus/next-roving-index'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { CallIcon } from '../../../shared/icons/call-icon'
import { MENU_ROW_LOOK } from '../../../shared/overlays/overlay-look'
import { useRead } from '../../../shared/reads/use-read'
import { FailedNote } from '../../../shared/states/failed-state'
import { useCallPrefetch } from '../call-prefetch-provider'
import { CallClientBadge, ClientInitialTile } from './call-client-badge'
import { CALL_CLIENT_COPY, type ClientChoice } from './use-client-choice'

type Client = { readonly id: string; readonly name: string }
/**
 * The outcomes that a read can produce. The status "loading", which the panel also checks, is not
 * among them: it comes from useRead.
 */
type Roster = { readonly status: 'failed' } | { readonly status: 'ready'; readonly clients: readonly Client[] }
type ClientRoster = ReturnType<typeof useClientRoster>

/** The workspace's active clients. The first read takes the page's prefetched answer, when there is one. */
export function useClientRoster() {
  const prefetch = useCallPrefetch()
  const { state, attempt, retry } = useRead<Roster>({
    key: 'clients',
    read,
    rejected: { status: 'failed' },
    logName: 'calls.client_options_failed',
  })

  async function read(): Promise<Roster> {
    // A prefetched answer is used for attempt 0 alone, so a retry asks the bridge again instead of
    // repeating an old answer. Without a prefetch this is null or undefined, and the bridge is
    // asked directly.
    const prefetched = attempt === 0 ? await prefetch?.takeClients() : null
    // Thrown, not returned, so that a failed prefetch takes the same path as a rejected
    // clientOptions call.
    if (prefetched?.status === 'failed') throw prefetched.error
    const answer = prefetched?.answer ?? (await vemra.calls.clientOptions())
    // Inactive clients are dropped here. A workspace that has nothing but inactive ones therefore
    // gets an empty list, and the panel says that there are none.
    if (answer.status === 'ok') return { status: 'ready', clients: answer.clients.filter(({ isActive }) => isActive) }
    console.error('calls.client_options_refused', { status: answer.status })
    return { status: 'failed' }
  }
  return { roster: state, retry }
}

type ClientPickerProps = ClientRoster & { readonly choice: ClientChoice; readonly onSaved: () => void }

/** Confirms a suggested client, picks another, or makes the call internal. */
export function ClientPickerPanel({ roster, retry, choice, onSaved }: ClientPickerProps) {
  const { shown, saving, error } = choice
  const headingId = useId()
  const rootRef = useRef<HTMLDivElement>(null)
  // Also empty while the roster is loading or has failed, so the text for an empty workspace must
  // check the status as well as the length.
  const clients = roster.status === 'ready' ? roster.clients : []

  // Only the id goes over the bridge. The name is what the choice shows until the call has been
  // read again, which is why confirming a suggestion prefers the roster's name to the suggested
  // one. A null id makes the call internal.
  async function save(id: string | null, name: string | null) {
    // False covers a refused save, one without an answer, and one ignored because another was
    // still running.
    if (await choice.save(id, name)) onSaved()
  }

  // A retry or a read of the call can unmount the focused button.
  useEffect(() => {
    // The effect has no dependency list because the render that removed the button could be any of
    // them. The negative tabIndex on the root is what lets a plain div take the focus.
    if (keyboardStillIn()) rootRef.current?.focus()
  })

  return (
    <div ref={rootRef} tabIndex={-1} className="grid grid-cols-1 gap-2 p-3 outline-hidden">
      <h2 id={headingId} className="text-secondary type-label">
        {CALL_CLIENT_COPY.heading}
      </h2>
      {shown.id && shown.source === 'proposed' && (
        <>
          <CallClientBadge clientName={shown.name} source={shown.source} />
          <Button
            size="bar"
            aria-disabled={saving}
            onClick={() => save(shown.id, clients.find(({ id }) => id === shown.id)?.name ?? shown.name)}
          >
            {CALL_CLIENT_COPY.confirm}
          </Button>
        </>
      )}
      {roster.status === 'loading' && <p className="text-muted">{CALL_CLIENT_COPY.loading}</p>}
      {roster.status === 'failed' && <FailedNote onRetry={retry}>{CALL_CLIENT_COPY.loadFailed}</FailedNote>}
      {roster.status === 'ready' && clients.length === 0 && <p className="text-muted">{CALL_CLIENT_COPY.none}</p>}
      {clients.length > 0 && (
        <ClientOptions
          {...{ clients, headingId }}
          selectedId={shown.id}
          disabled={saving}
          onPick={({ id, name }) => save(id, name)}
        />
      )}
      {shown.id && (
        <Button variant="secondary" size="bar" aria-disabled={saving} onClick={() => save(null, null)}>
          {CALL_CLIENT_COPY.clear}
        </Button>
      )}
      {error && <FormError>{error}</FormError>}
    </div>
  )
}

type ClientOptionsProps = {
  readonly clients: readonly Client[]
  /**
   * Null, or an id that isn't among the active clients, leaves every row unchecked.
   */
  readonly selectedId: string | null
  readonly headingId: string
  /**
   * Sets aria-disabled and nothing more, so the rows keep the focus and still react to a press. A
   * second press during a save is dropped by choice.save, which returns false while one is
   * running.
   */
  readonly disabled: boolean
  readonly onPick: (client: Client) => void
}

/** Buttons in place of native radios: the arrow keys only move the focus, and a press saves. */
function ClientOptions({ clients, selectedId, headingId, disabled, onPick }: ClientOptionsProps) {
  const groupRef = useRef<HTMLDivElement>(null)
  // The row that Tab reaches. With the third client selected it starts at 2; with no match,
  // findIndex gives -1 and the maximum makes it 0, as otherwise no row could be reached by Tab.
  // The initial value is computed once, so a later change of the selection doesn't move it.
  const [tabStop, setTabStop] = useState(() =>
    Math.max(
      0,
      clients.findIndex(({ id }) => id === selectedId),
    ),
  )
  // Runs once, when the list appears, so a later render doesn't pull the focus back to the tab
  // stop.
  useEffect(() => groupRef.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus(), [])

  function onKeyDown(event: KeyboardEvent) {
    const next = nextRovingIndex(event.key, tabStop, clients.length)
    // Null leaves the key its usual effect, such as Tab leaving the group.
    if (next === null) return
    event.preventDefault()
    // Focusing is enough: the row's onFocus then moves the tab stop. The index fits because each
    // client renders exactly one button, in list order.
    groupRef.current?.querySelectorAll('button')[next]?.focus()
  }

  return (
    <div
      ref={groupRef}
      role="radiogroup"
      aria-labelledby={headingId}
      onKeyDown={onKeyDown}
      className="-mx-3 max-h-64 overflow-y-auto"
    >
      {clients.map((client, place) => (
        // biome-ignore lint/a11y/useSemanticElements: a native radio would save on every arrow key.
        <button
          key={client.id}
          type="button"
          role="radio"
          aria-checked={client.id === selectedId}
          aria-disabled={disabled}
          tabIndex={place === tabStop ? 0 : -1}
          onFocus={() => setTabStop(place)}
          onClick={() => onPick(client)}
          className={cx(MENU_ROW_LOOK, 'items-center gap-2 py-1')}
        >
          <ClientInitialTile name={client.name} />
          <span dir="auto" data-tip-cut className="min-w-0 flex-1 truncate text-left">
            {client.name}
          </span>
          {client.id === selectedId && <CallIcon name="check" className="size-4 text-accent" />}
        </button>
      ))}
    </div>
  )
}
