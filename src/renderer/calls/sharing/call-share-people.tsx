/*
 * Renders the two halves of the people part: the roster, whose rows can be removed, and the search
 * whose results can be added. Both take their lists from `share` and send changes back through it,
 * so a saved change moves a person from one list to the other without any copy held here. They
 * also share `searchRef`, as the search field is where the focus goes when a focused row
 * disappears. Most of the remaining logic keeps the keyboard's place while rows come and go.
 */
import { type RefObject, useId, useLayoutEffect, useRef, useState } from 'react'
import type { SharePerson } from '../../../bridge/calls/call-sharing'
import { Button } from '../../shared/controls/button'
import { heldBack } from '../../shared/controls/held-back'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { PersonMark } from '../../shared/faces/person-mark'
import { usePersonPhoto } from '../../shared/faces/person-photo'
import { SearchField } from '../../shared/fields/search-field'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import { MENU_ROW_LOOK } from '../../shared/overlays/overlay-look'
import { matches, searchKey } from '../../shared/search-text'
import { Bone } from '../../shared/states/skeleton'
import { CALL_SHARE_COPY, removePersonLabel } from './share-copy'
import { sharePersonName } from './share-lists'
import type { CallShare } from './use-call-share'

type SectionProps = { readonly share: CallShare; readonly searchRef: RefObject<HTMLInputElement | null> }

/** The people that the call is shared with. */
export function CallShareRoster({ share, searchRef, onRetry }: SectionProps & { readonly onRetry: () => void }) {
  const { roster } = share
  const headingId = useId()
  const listRef = useRef<HTMLUListElement>(null)
  // Who was removed and from which row. A ref is enough, as nothing is drawn from it.
  const removal = useRef<{ readonly userId: string; readonly place: number } | null>(null)

  // Once the removed person has left the list, the next row takes the focus, or else the search field.
  useLayoutEffect(() => {
    if (!removal.current || roster.status !== 'ready') return
    const { userId, place } = removal.current
    // Still listed means that the removal is under way or didn't go through. The record is kept,
    // so that a later read that shows the person gone can still move the focus.
    if (roster.people.some((person) => person.userId === userId)) return
    removal.current = null
    // The row after the removed one has slid into its place. Of three rows, removing place 1 finds
    // the former third row at 1; removing place 2 finds nothing there and falls back to the search
    // field, as does an emptied list, whose `ul` is gone.
    const next = listRef.current?.children[place]?.querySelector('button') ?? searchRef.current
    if (keyboardStillIn()) next?.focus()
  }, [roster, searchRef])

  function remove(person: SharePerson, place: number) {
    // Recorded before the change is sent, so that it is there when the shorter roster is rendered.
    removal.current = { userId: person.userId, place }
    void share.remove(person)
  }

  return (
    <section aria-labelledby={headingId} aria-busy={roster.status === 'loading'} className="grid grid-cols-1 gap-1">
      <h3 id={headingId} className="text-secondary type-label">
        {CALL_SHARE_COPY.peopleHeading}
      </h3>
      {roster.status === 'loading' && <ShareRowsLoading />}
      {roster.status === 'failed' && <LoadError text={CALL_SHARE_COPY.loadError} onRetry={onRetry} />}
      {roster.status === 'ready' && roster.people.length === 0 && (
        <p className="text-muted">{CALL_SHARE_COPY.emptyPeople}</p>
      )}
      {roster.status === 'ready' && roster.people.length > 0 && (
        <ul ref={listRef} className="-mr-2 max-h-44 overflow-y-auto">
          {roster.people.map((person, place) => (
            <li key={person.userId} className="flex items-center gap-2 py-0.5">
              <FaceAndName person={person} />
              <IconButton
                label={removePersonLabel(sharePersonName(person))}
                disabledReason={share.waitReason}
                onClick={() => remove(person, place)}
                className="-outline-offset-2"
              >
                <CallIcon name="x" className="size-4" />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}

/** Finds colleagues by name or e-mail, and adds one with a press. */
export function CallShareAdd({ share, searchRef }: SectionProps) {
  const { addable, waitReason } = share
  const [typed, setTyped] = useState('')
  const rootRef = useRef<HTMLDivElement>(null)
  // With an empty key no results are drawn, so the loading and failed states of the addable list
  // show only once something has been typed.
  const key = searchKey(typed)

  async function pick(person: SharePerson) {
    // False means that the change failed, had no answer or was held off by another one. The typed
    // text then stays, ready for another try.
    if (!(await share.add(person))) return
    setTyped('')
    // Clearing the text takes the results away along with the pressed button, so the focus returns
    // to the field.
    if (keyboardStillIn(rootRef.current)) searchRef.current?.focus()
  }

  function retry() {
    // Comes before the reload, which replaces the error and its Retry button with the loading
    // rows.
    searchRef.current?.focus()
    share.reloadAddable()
  }

  // After a lost answer, the next read can take the focused result away.
  useLayoutEffect(() => {
    // Runs after every render, having no dependency list, since a focused row can vanish for
    // reasons other than typing. Without a key there are no rows to lose.
    if (key && keyboardStillIn()) searchRef.current?.focus()
  })

  function results() {
    if (addable.status === 'failed') return <LoadError text={CALL_SHARE_COPY.addLoadError} onRetry={retry} />
    if (addable.status !== 'ready') return <ShareRowsLoading />
    // Name and e-mail are searched as one string. A null e-mail has to become empty text, or the
    // word "null" would be searchable.
    const found = addable.people.filter((person) => matches(key, `${sharePersonName(person)} ${person.email ?? ''}`))
    if (found.length === 0) return <p className="text-muted">{CALL_SHARE_COPY.noMatches}</p>
    return (
      <ul aria-label={CALL_SHARE_COPY.addHeading} className="-mx-3.5 max-h-40 overflow-y-auto">
        {found.map((person) => (
          <li key={person.userId}>
            <button
              type="button"
              aria-busy={share.adding}
              onClick={() => pick(person)}
              className={cx(MENU_ROW_LOOK, 'items-center gap-2 py-1')}
              {...heldBack(waitReason)}
            >
              <FaceAndName person={person} />
            </button>
          </li>
        ))}
      </ul>
    )
  }

  return (
    <div ref={rootRef} className="grid grid-cols-1 gap-2">
      <SearchField
        ref={searchRef}
        label={CALL_SHARE_COPY.searchLabel}
        placeholder={CALL_SHARE_COPY.searchPlaceholder}
        value={typed}
        onChange={setTyped}
        readOnly={share.busy}
        {...heldBack(waitReason)}
      />
      {key && results()}
    </div>
  )
}

function FaceAndName({ person }: { readonly person: SharePerson }) {
  const name = sharePersonName(person)
  // A hook, so it needs one component per row; it couldn't be called from the `map` callbacks of
  // the lists.
  const picture = usePersonPhoto(person.userId)
  return (
    <>
      <PersonMark name={name} userId={person.userId} picture={picture} size={28} ring={false} />
      <span dir="auto" data-tip-cut className="min-w-0 flex-1 truncate text-left">
        {name}
      </span>
    </>
  )
}

function ShareRowsLoading() {
  return (
    <div className="grid gap-3 py-2">
      <Bone className="h-3.5 w-2/3" />
      <Bone className="h-3.5 w-1/2" />
    </div>
  )
}

/**
 * Serves both lists. It is removed as soon as its reload starts, so `onRetry` has to move the
 * focus elsewhere first.
 */
function LoadError({ text, onRetry }: { readonly text: string; readonly onRetry: () => void }) {
  return (
    <p role="alert" className="text-destructive">
      {text}{' '}
      <Button variant="link" onClick={onRetry}>
        {CALL_SHARE_COPY.retry}
      </Button>
    </p>
  )
}
