/*
 * Lets a person pick a playlist, or name a new one, from a single text field. The rows are worked
 * out on each render from the loaded list and the typed text, and `place` says which is active.
 * Keys and clicks both end in `commit`, which calls `add` or `create` on the given state and
 * closes the picker if that succeeds. Loading, errors and the notice belong to that state, not to
 * this component.
 */
import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { nextRow } from '../../shared/focus/next-row'
import { scrollToOption } from '../../shared/layout/scroll-to-option'
import { MENU_ROW_LOOK } from '../../shared/overlays/overlay-look'
import { matches, searchKey } from '../../shared/search-text'
import { FailedNote } from '../../shared/states/failed-state'
import { ADD_TO_PLAYLIST_COPY, createRowLabel, PLAYLIST_NAME_INPUT_MAX_LENGTH } from './playlists-copy'
import type { AddToPlaylist, NamedPlaylist } from './use-add-to-playlist'

/**
 * 'create' carries the trimmed text that becomes the new playlist's name.
 */
type Row =
  { readonly kind: 'playlist'; readonly playlist: NamedPlaylist } | { readonly kind: 'create'; readonly name: string }

/** A field that finds a playlist or names a new one. The focus stays in it: the arrow keys move the active row. */
export function AddToPlaylistPicker({ state, onDone }: { readonly state: AddToPlaylist; readonly onDone: () => void }) {
  const { list, busy, error } = state
  const listId = useId()
  const fieldRef = useRef<HTMLInputElement>(null)
  const [typed, setTyped] = useState('')
  const [place, setPlace] = useState(0)
  const rows = playlistRows(list, typed)
  // The list can shrink under `place`: with place 4 and 3 rows, row 2 is active. Without rows this
  // gives -1, and no row is active.
  const active = Math.min(place, rows.length - 1)
  // Has to be built like the ids of the rows below, since the field names its active row by it.
  const activeId = active < 0 ? undefined : `${listId}-${active}`
  const note = playlistNote(list, rows)

  useEffect(() => fieldRef.current?.focus(), [])
  useEffect(() => {
    // The browser scrolls to what has the focus, but here that stays in the field, so the active
    // row has to be brought into view by hand.
    if (activeId) scrollToOption(document.getElementById(activeId))
  }, [activeId])

  // Enter without any rows passes undefined, which does nothing. If adding or creating doesn't
  // succeed, `onDone` isn't called and the picker stays open with its error.
  async function commit(row: Row | undefined) {
    if (row && (await (row.kind === 'playlist' ? state.add(row.playlist) : state.create(row.name)))) onDone()
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.nativeEvent.isComposing) return // Enter and the arrows belong to the input method.
    const next = nextRow(event.key, active, rows.length)
    // Keys that neither move the active row nor commit it go on to the field, so typing works as
    // usual.
    if (next === null && event.key !== 'Enter') return
    // Keeps the arrows from moving the text cursor, and Enter from submitting a form around the
    // picker.
    event.preventDefault()
    if (next === null) void commit(rows[active])
    else setPlace(next)
  }

  function retry() {
    // The retry button disappears as soon as the status is no longer 'failed', and a focus left on
    // it would be lost.
    fieldRef.current?.focus()
    state.load()
  }

  return (
    <div className="grid grid-cols-1 gap-2 p-3">
      <input
        ref={fieldRef}
        type="text"
        role="combobox"
        aria-label={ADD_TO_PLAYLIST_COPY.pickerLabel}
        aria-autocomplete="list"
        aria-expanded={rows.length > 0}
        aria-controls={listId}
        aria-activedescendant={activeId}
        autoComplete="off"
        placeholder={ADD_TO_PLAYLIST_COPY.placeholder}
        maxLength={PLAYLIST_NAME_INPUT_MAX_LENGTH}
        value={typed}
        onChange={(event) => {
          setTyped(event.target.value)
          // Other text makes other rows, so an old place could point at a playlist the person
          // never chose. The first row is active again.
          setPlace(0)
        }}
        onKeyDown={onKeyDown}
        className={cx(FIELD_CLASS, 'min-h-8 w-full')}
      />
      {list.status === 'failed' && <FailedNote onRetry={retry}>{ADD_TO_PLAYLIST_COPY.loadFailed}</FailedNote>}
      {note && <p className="text-muted">{note}</p>}
      <div
        id={listId}
        role="listbox"
        tabIndex={-1}
        aria-label={ADD_TO_PLAYLIST_COPY.pickerLabel}
        hidden={rows.length === 0}
        onMouseDown={(event) => event.preventDefault()}
        className="-mx-3 -mb-2 max-h-64 overflow-y-auto"
      >
        {rows.map((row, index) => (
          // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the field has the focus and takes the keys.
          <div
            key={row.kind === 'playlist' ? row.playlist.id : 'create'}
            id={`${listId}-${index}`}
            role="option"
            aria-selected={index === active}
            aria-disabled={busy}
            onMouseMove={() => setPlace(index)}
            onClick={() => commit(row)}
            className={cx(MENU_ROW_LOOK, 'items-center py-1.5 aria-selected:bg-hover')}
          >
            <span dir="auto" data-tip-cut className="truncate">
              {row.kind === 'playlist' ? row.playlist.name : createRowLabel(row.name)}
            </span>
          </div>
        ))}
      </div>
      {error && <FormError>{error}</FormError>}
    </div>
  )
}

/** The outcome, under the menu's button. The region stays in place, so that screen readers hear its text change. */
export function AddToPlaylistNotice({ notice }: Pick<AddToPlaylist, 'notice'>) {
  // A new key replaces the paragraph, so even the same text told twice is a change in the region.
  return (
    <div role="status" className="pointer-events-none absolute top-full right-0 mt-1 w-max max-w-72">
      {notice && (
        <p key={notice.key} className="rounded-menu bg-slab px-3 py-2 text-on-slab shadow-float wrap-anywhere">
          {notice.text}
        </p>
      )}
    </div>
  )
}

/** The filter ignores case and accents, the check for an existing name doesn't: such names can coexist. */
function playlistRows(list: AddToPlaylist['list'], typed: string): readonly Row[] {
  // Until the list is there, no new name is offered either, as it can't be checked against the
  // existing ones.
  if (list.status !== 'ready') return []
  const name = typed.trim()
  const found = list.playlists.filter((playlist) => matches(searchKey(name), playlist.name))
  const rows = found.map((playlist): Row => ({ kind: 'playlist', playlist }))
  // With a playlist "Demo", typing "demo" finds it and also offers to create "demo"; typing "Demo"
  // offers no new one. The create row comes last, so Enter takes a found playlist first.
  return name === '' || found.some((playlist) => playlist.name === name) ? rows : [...rows, { kind: 'create', name }]
}

/**
 * A note appears when no playlist is among the rows, even if the create row is. With no playlists
 * at all it says so; otherwise it says that none matches. A failed load has its own message above.
 */
function playlistNote(list: AddToPlaylist['list'], rows: readonly Row[]): string | null {
  if (list.status === 'loading') return ADD_TO_PLAYLIST_COPY.loading
  if (list.status === 'failed' || rows[0]?.kind === 'playlist') return null
  return list.playlists.length === 0 ? ADD_TO_PLAYLIST_COPY.noneYet : ADD_TO_PLAYLIST_COPY.noMatch
}
