/*
 * Lets a person pick one list from a tree of spaces, folders and lists, with a search over the
 * list names. `useListLocations` loads the tree, and the caller passes the resulting view to
 * `ListPicker`, which shows a status box until it is ready. The chosen list belongs to the caller,
 * while the search text and the closed groups live in the tree and go when it unmounts. A choice
 * is handed up as the whole list object, but is marked by its id.
 */
import { type ReactNode, useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import { cx } from '../../shared/cx'
import { SearchField } from '../../shared/fields/search-field'
import { CallIcon } from '../../shared/icons/call-icon'
import { useRead } from '../../shared/reads/use-read'
import { matches, searchKey } from '../../shared/search-text'
import { LIST_PICKER_COPY } from './todos-copy'

type Locations = Extract<Awaited<ReturnType<DesktopApi['calls']['listLocations']>>, { status: 'ok' }>['locations']
export type TaskList = Locations[number]['folders'][number]['lists'][number]

/**
 * The two plain status words are also keys of `LIST_PICKER_COPY`, so another one would need a text
 * there.
 */
type LocationsView =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly locations: Locations }

/**
 * A null `selectedId` means no choice yet, and also lets the search field take the focus.
 */
type Choice = { readonly selectedId: string | null; readonly onSelect: (list: TaskList) => void }

/**
 * Has no height of its own: the full-size box adds one, and the box for no match fills what the
 * search field leaves.
 */
const BOX_CLASS = 'grid place-items-center rounded-card border border-border px-4 text-center text-secondary'
/** As high as the search field and the tree together, so that the dialog keeps its size. */
export const PICKER_BOX_CLASS = cx(BOX_CLASS, 'h-82 max-h-[45vh]')
const ROW_CLASS =
  'list-row flex min-h-8 w-full items-center gap-2 rounded-control pe-2 text-start focus-visible:-outline-offset-2 any-pointer-coarse:min-h-11'

/** The workspace's lists, read anew by each caller. */
export function useListLocations(): LocationsView {
  // Any answer other than ok ends as `failed`, the same view as for a rejected read, so the picker
  // needs one text for them all.
  return useRead<LocationsView>({
    key: 'locations',
    async read() {
      const answer = await vemra.calls.listLocations()
      return answer.status === 'ok' ? { status: 'ready', locations: answer.locations } : { status: 'failed' }
    },
    rejected: { status: 'failed' },
    logName: 'calls.list_locations_failed',
  }).state
}

/**
 * The tree is a component of its own, so its search and closed groups start fresh when the
 * locations arrive.
 */
export function ListPicker({ view, ...choice }: Choice & { readonly view: LocationsView }) {
  if (view.status === 'ready') return <ListPickerTree locations={view.locations} {...choice} />
  // The key gives each status a new element, so the role arrives with its text and isn't swapped
  // on an old one.
  return (
    <p key={view.status} role={view.status === 'failed' ? 'alert' : 'status'} className={PICKER_BOX_CLASS}>
      {LIST_PICKER_COPY[view.status]}
    </p>
  )
}

function ListPickerTree({ locations, selectedId, onSelect }: Choice & { readonly locations: Locations }) {
  const [search, setSearch] = useState('')
  // Keeps the closed groups and not the open ones, so groups start open without being listed
  // first.
  const [closed, setClosed] = useState<ReadonlySet<string>>(new Set())
  // Looks at the unfiltered locations, so that a workspace without lists gets another text than a
  // search without a match. The return has to come after the hooks above, which React needs in the
  // same order on each render.
  const hasLists = locations.some(({ folders }) => folders.some(({ lists }) => lists.length > 0))
  if (!hasLists) return <p className={PICKER_BOX_CLASS}>{LIST_PICKER_COPY.empty}</p>

  const spaces = filterLocations(locations, search)
  // A search opens all groups, as a match in a closed one would stay hidden. `closed` isn't
  // emptied for that, so closed groups are closed again once the field is cleared. The keys carry
  // a prefix because spaces and folders share one set, and a space and a folder with equal ids
  // would otherwise close together.
  const group = (key: string) => ({
    open: search.trim() !== '' || !closed.has(key),
    // Makes a new set each time, since React ignores a state update with the same object.
    onToggle: () =>
      setClosed(new Set(closed.has(key) ? [...closed].filter((other) => other !== key) : [...closed, key])),
  })
  return (
    <div className="flex h-82 max-h-[45vh] flex-col gap-2">
      <SearchField
        autoFocus={selectedId === null} // When the lists arrive, but not when the tree comes back after a push.
        label={LIST_PICKER_COPY.search}
        placeholder={LIST_PICKER_COPY.search}
        value={search}
        onChange={setSearch}
      />
      {spaces.length === 0 ? (
        <p className={cx(BOX_CLASS, 'flex-1')}>{LIST_PICKER_COPY.noMatch}</p>
      ) : (
        <ul
          aria-label={LIST_PICKER_COPY.treeLabel}
          className="flex-1 overflow-y-auto rounded-card border border-border p-1"
        >
          {spaces.map(({ spaceId, spaceName, folders }) => (
            <GroupRow key={spaceId} level={0} label={spaceName} {...group(`space:${spaceId}`)}>
              {folders.map(({ folderId, folderName, lists }) => (
                <GroupRow key={folderId} level={1} label={folderName} {...group(`folder:${folderId}`)}>
                  {lists.map((list) => (
                    <ListRow
                      key={list.listId}
                      name={list.listName}
                      chosen={list.listId === selectedId}
                      onChoose={() => onSelect(list)}
                    />
                  ))}
                </GroupRow>
              ))}
            </GroupRow>
          ))}
        </ul>
      )}
    </div>
  )
}

/** Keeps the lists whose name matches, and the folders and spaces that hold them. */
function filterLocations(locations: Locations, search: string): Locations {
  // Filters from the inside out: lists first, then folders left empty, then spaces left empty. If
  // a space has folders with 2 and 1 lists and one list of the first matches, the space stays with
  // that folder and that list. An empty key returns the input untouched, so folders without lists
  // do show then.
  const key = searchKey(search)
  if (key === '') return locations
  return locations
    .map((space) => ({
      ...space,
      folders: space.folders
        .map((folder) => ({ ...folder, lists: folder.lists.filter(({ listName }) => matches(key, listName)) }))
        .filter(({ lists }) => lists.length > 0),
    }))
    .filter(({ folders }) => folders.length > 0)
}

type GroupProps = {
  /**
   * Sets just the indent and weight: 0 for a space, 1 for a folder. Lists bring their own, deeper
   * indent.
   */
  readonly level: 0 | 1
  readonly label: string
  readonly open: boolean
  readonly onToggle: () => void
  readonly children: ReactNode
}

/**
 * The children of a closed group are taken out of the page, so the Tab key doesn't stop on hidden
 * rows.
 */
function GroupRow({ level, label, open, onToggle, children }: GroupProps) {
  return (
    <li>
      <button
        type="button"
        aria-expanded={open}
        onClick={onToggle}
        className={cx(ROW_CLASS, level === 0 ? 'ps-2 type-strong' : 'ps-6 text-secondary')}
      >
        <CallIcon name="chevronRight" className={cx('size-3.5 shrink-0 text-muted', open && 'rotate-90')} />
        <RowLabel>{label}</RowLabel>
      </button>
      {open && <ul>{children}</ul>}
    </li>
  )
}

function ListRow({
  name,
  chosen,
  onChoose,
}: {
  readonly name: string
  readonly chosen: boolean
  readonly onChoose: () => void
}) {
  // `aria-pressed` tells a screen reader what the coloured dot and the check mark show to the eye.
  return (
    <li>
      <button
        type="button"
        aria-pressed={chosen}
        data-selected={chosen}
        onClick={onChoose}
        className={cx(ROW_CLASS, 'ps-12')}
      >
        <span className={cx('size-1.5 shrink-0 rounded-full', chosen ? 'bg-accent' : 'bg-edge')} />
        <RowLabel>{name}</RowLabel>
        {chosen && <CallIcon name="check" className="ms-auto size-4 shrink-0 text-accent" />}
      </button>
    </li>
  )
}

/**
 * `dir="auto"` takes the direction from the name itself, so a right-to-left name reads properly in
 * a left-to-right row.
 */
function RowLabel({ children }: { readonly children: string }) {
  return (
    <span dir="auto" data-tip-cut className="truncate">
      {children}
    </span>
  )
}
