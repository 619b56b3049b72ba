/*
 * Offers the view types as cards in a dialog, and creates a saved view of the one that is chosen.
 * The search text narrows the cards, and the marked index counts within that narrowed list, so the
 * two have to change together. Arrow keys, the pointer and the focus move the mark, while a click
 * on a card sends the request. Success closes the dialog and goes to the new view; a failure
 * leaves the dialog open with a message. Both outcomes announce that the saved views of the space
 * have changed.
 */
import { type KeyboardEvent, useRef, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { FormError } from '../../../renderer/shared/fields/form-error'
import { Switch } from '../../../renderer/shared/fields/switch'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { FoundationSearchField } from '../../kit/controls/foundation-fields'
import { Modal, ModalBody, ModalHeader } from '../../kit/overlays/modal'
import { useToast } from '../../kit/overlays/toasts'
import { describeWriteOutcome } from '../../runtime/failures/describe-write-outcome'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { useRouter } from '../../runtime/navigation/use-router'
import { changeOk } from '../../runtime/relay/request-ok'
import { readSavedViewId, type SavedViewType } from './saved-view'
import type { BuildViewHref } from './saved-view-tabs'
import { announceSavedViewsChanged } from './use-saved-views'
import { VIEW_TYPE_OPTIONS } from './view-types'

const COMING_SOON = 'Coming soon'
/**
 * Up and down move by one card, like left and right, although the cards stand in three columns:
 * down from List marks Board. A key that is not in the table gives `undefined` and is left to the
 * browser.
 */
const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

type PickerProps = {
  readonly spaceId: string
  readonly onClose: () => void
  readonly buildViewHref: BuildViewHref
}

/** Creates a saved view of the chosen type, and opens it. */
export function ViewTypePicker({ spaceId, onClose, buildViewHref }: PickerProps) {
  const router = useRouter()
  const { showToast } = useToast()
  const isMounted = useIsMounted()
  const [query, setQuery] = useState('')
  const [selectedIndex, setSelectedIndex] = useState(0)
  // The type whose request is under way. It both holds back a second request and tells which card
  // to show as busy.
  const [creating, setCreating] = useState<SavedViewType | null>(null)
  const [error, setError] = useState<string | null>(null)
  // Keyed by type rather than by position, since the same card changes its position as the search
  // narrows the list.
  const cards = useRef(new Map<SavedViewType, HTMLButtonElement>())

  const visible = optionsFor(query)

  function search(next: string) {
    setQuery(next)
    // With fewer cards the old index could lie past the end: after a step to index 5, typing "cal"
    // leaves one card, and none would be marked. An unchanged count keeps the index in range, so
    // the mark stays at its position.
    if (optionsFor(next).length !== visible.length) setSelectedIndex(0)
  }

  async function createView(type: SavedViewType, label: string) {
    // The cards are not disabled during a request, so a further click gets this far and is dropped
    // here.
    if (creating) return
    setError(null)
    setCreating(type)
    try {
      // A name like that of the type's own tab would hide the view behind it.
      const body = { name: `${label} view`, viewType: type, filters: {} }
      const response = await changeOk('POST', `/api/spaces/${spaceId}/views`, beginWork().workspaceId, body)
      // A body that is not JSON counts as null instead of throwing its own parse error, so it
      // carries no id, just like an answer that leaves the id out.
      const createdId = readSavedViewId(await response.json().catch(() => null))
      // Without an id there is no address to open. The status of the answer goes along, so that a
      // 200 without an id is told as "probably created" and not as a refusal.
      if (!createdId) throw new RequestFailure(response.status, null)
      showToast({ message: 'View created', tone: 'success' })
      announceSavedViewsChanged(spaceId)
      // The toast and the announcement come before this check, because they matter even if the
      // dialog has gone. Closing and navigating do not: they would pull the user away from
      // wherever they went meanwhile.
      if (!isMounted.current) return
      onClose()
      router.push(buildViewHref(type, createdId))
    } catch (failure) {
      // The failure decides which of the three sentences is said: the view was not made, the
      // answer was lost, or the answer could not confirm it.
      const message = describeWriteOutcome(
        "Couldn't create the view.",
        "We couldn't reach Vemra, so the view may or may not have been created. Check the tabs before trying again.",
        "The view was probably created, but we couldn't confirm it. Check the tabs before trying again.",
        failure,
        { context: 'list.view_create' },
      )
      // An error in the dialog's own state would be seen by nobody once the dialog has gone.
      if (isMounted.current) setError(message)
      else showToast({ message, tone: 'error' })
      // Announced after a failure too, since the view may exist although its answer was lost or
      // unreadable.
      announceSavedViewsChanged(spaceId)
    } finally {
      // Reached on the early return as well as after a failure, where it lets the user try again.
      setCreating(null)
    }
  }

  // Keys from the search field and from the cards bubble up to the one element that has this
  // handler.
  function onKeyDown(event: KeyboardEvent) {
    const step = STEPS[event.key]
    const isInSearch = event.target instanceof HTMLInputElement
    // Left and right belong to the text cursor while the user types, so from the search field just
    // up and down move the mark.
    const movesCaret = isInSearch && (event.key === 'ArrowLeft' || event.key === 'ArrowRight')
    if (step === undefined || visible.length === 0 || movesCaret) return
    event.preventDefault()
    // Adding the length keeps the sum from going negative, as the remainder of a negative number
    // is negative in JavaScript. With six cards, up from index 0 gives (0 - 1 + 6) % 6 = 5, the
    // last card; down from 5 gives 12 % 6... that is, (5 + 1 + 6) % 6 = 0, the first.
    const next = (selectedIndex + step + visible.length) % visible.length
    setSelectedIndex(next)
    // The focus follows from card to card, so that Enter creates what is marked.
    const card = visible[next] && cards.current.get(visible[next].type)
    // From the search field the mark moves alone, so that typing can go on.
    if (!isInSearch) card?.focus()
  }

  return (
    <Modal open onClose={onClose}>
      <ModalHeader title="New view" />
      <ModalBody>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it handles the keys of its cards. */}
        <div onKeyDown={onKeyDown} className="grid gap-4">
          <FoundationSearchField
            autoFocus
            label="Search view types"
            placeholder="Search view types…"
            size="compact"
            value={query}
            onChange={search}
          />
          {visible.length === 0 ? (
            <p className="py-6 text-center text-muted">No matching view types.</p>
          ) : (
            <div role="listbox" aria-label="View types" className="grid grid-cols-3 gap-2">
              {visible.map((option, index) => (
                <ViewTypeCard
                  key={option.type}
                  option={option}
                  selected={index === selectedIndex}
                  busy={creating === option.type}
                  register={(card) => {
                    // React passes null when a card goes away, and the entry goes with it, so a
                    // filtered-out card cannot be given the focus.
                    if (card) cards.current.set(option.type, card)
                    else cards.current.delete(option.type)
                  }}
                  onSelect={() => setSelectedIndex(index)}
                  onCreate={() => void createView(option.type, option.label)}
                />
              ))}
            </div>
          )}
          {error && <FormError>{error}</FormError>}
          <div className="grid gap-1 border-border border-t pt-3">
            <ComingSoonToggle label="Private view" />
            <ComingSoonToggle label="Pin view" />
          </div>
        </div>
      </ModalBody>
    </Modal>
  )
}

type ViewTypeCardProps = {
  readonly option: (typeof VIEW_TYPE_OPTIONS)[number]
  readonly selected: boolean
  readonly busy: boolean
  readonly register: (card: HTMLButtonElement | null) => void
  readonly onSelect: () => void
  readonly onCreate: () => void
}

/**
 * One option of the list. A pointer has to move over the card to mark it, and a card that is
 * already marked ignores further movement. Focus marks it as well, which keeps the mark right when
 * the user tabs from card to card.
 */
function ViewTypeCard({ option, selected, busy, register, onSelect, onCreate }: ViewTypeCardProps) {
  const { icon: Icon, label } = option
  return (
    <button
      ref={register}
      type="button"
      role="option"
      aria-selected={selected}
      aria-busy={busy}
      onPointerMove={selected ? undefined : onSelect}
      onFocus={onSelect}
      onClick={onCreate}
      className={cx(
        'grid min-h-20 content-center justify-items-center gap-1.5 rounded-card border border-border px-2 py-3 transition-colors duration-80 type-strong',
        'aria-selected:border-primary aria-busy:opacity-60',
      )}
    >
      <Icon size={20} className="text-secondary" />
      {label}
    </button>
  )
}

/**
 * A row whose switch is fixed at off and disabled. Nothing of it enters the request, which carries
 * a name, a type and empty filters.
 */
function ComingSoonToggle({ label }: { readonly label: string }) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is its control.
    <label data-tip={COMING_SOON} className="flex min-h-9 items-center gap-2 text-muted">
      <span className="grow">{label}</span>
      <span className="type-caption">{COMING_SOON}</span>
      <Switch checked={false} disabled onChange={() => {}} />
    </label>
  )
}

/**
 * Matches any part of the label, ignoring case and outer spaces, and keeps the order of the list.
 * "li" finds List and Timeline; an empty query finds all, since every string includes the empty
 * one.
 */
function optionsFor(query: string) {
  const text = query.trim().toLowerCase()
  return VIEW_TYPE_OPTIONS.filter(({ label }) => label.toLowerCase().includes(text))
}
