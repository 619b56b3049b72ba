/*
 * Lets a person pick one list from a tree of spaces, folders and lists. A hierarchy from the
 * caller is used as it is, and without one the lists are read, with a message in place of the tree
 * until they arrive or if they can't. Either way the tree is narrowed to the folder first and then
 * by the search. The choice isn't kept here: it goes out through onSelect and comes back as
 * selectedListId.
 */
import { ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { toggledSet } from '../../../renderer/shared/toggled'
import { FoundationSearchField } from '../../kit/controls/foundation-fields'
import { filterHierarchy, type ListTree, scopeHierarchyToFolder, useFormLocations } from './list-tree'

const FORM_LOCATIONS_WORKSPACE_CHANGED = 'The workspace has changed. Close this and open it again.'

type PickerProps = {
  readonly selectedListId: string | null
  readonly onSelect: (listId: string, listName: string) => void
}
type ScopeProps = PickerProps & { readonly folderId?: string }

/** Shows the given lists, or reads them. */
export function ListPicker({ hierarchy, folderId, ...props }: ScopeProps & { readonly hierarchy?: ListTree }) {
  // The reading hook lives in the other component, so a hierarchy from the caller starts no
  // request.
  if (!hierarchy) return <FetchedListPicker {...props} folderId={folderId} />
  return <ListPickerTree {...props} hierarchy={scopeHierarchyToFolder(hierarchy, folderId)} />
}

function FetchedListPicker({ folderId, ...props }: ScopeProps) {
  const { data, loaded, isLoading, workspaceChanged } = useFormLocations()
  // Data comes before the error, so lists that were already read stay usable if a later read
  // fails.
  if (loaded) return <ListPickerTree {...props} hierarchy={scopeHierarchyToFolder(data, folderId)} />
  if (isLoading) return <PickerShell role="status">Loading lists…</PickerShell>
  return (
    <PickerShell role="alert">
      {workspaceChanged ? FORM_LOCATIONS_WORKSPACE_CHANGED : "Couldn't load your lists. Close and reopen to try again."}
    </PickerShell>
  )
}

function ListPickerTree({ hierarchy, selectedListId, onSelect }: PickerProps & { readonly hierarchy: ListTree }) {
  const [query, setQuery] = useState('')
  // Remembers what is closed and not what is open, so every group starts open, including one that
  // turns up later.
  const [closed, setClosed] = useState<ReadonlySet<string>>(new Set())
  // Asks the unfiltered tree, which keeps "there are no lists" apart from "nothing matches the
  // search". Spaces and folders without a single list count as none.
  const hasLists = hierarchy.some(({ folders }) => folders.some(({ lists }) => lists.length > 0))
  if (!hasLists) return <PickerShell>No lists found — create a list first to receive form submissions.</PickerShell>

  // A query of blanks alone doesn't count as a search, so closed groups stay closed.
  const isSearching = query.trim() !== ''
  const shown = filterHierarchy(hierarchy, query)
  /** A space and a folder may have the same id. */
  const group = (kind: 'space' | 'folder', id: string) => {
    // With the id 7 on both, the keys are space:7 and folder:7, so closing the space leaves the
    // folder's own state alone.
    const key = `${kind}:${id}`
    // A search opens every group, or a match could sit hidden in a closed one. The set survives
    // the search, so closed groups are closed again once the field is cleared. A toggle during a
    // search changes the set but shows only afterwards.
    return { open: isSearching || !closed.has(key), onToggle: () => setClosed(toggledSet(closed, key)) }
  }
  return (
    <div className="grid gap-2">
      <FoundationSearchField
        label="Search lists"
        placeholder="Search lists"
        size="compact"
        value={query}
        onChange={setQuery}
      />
      {shown.length === 0 ? (
        <PickerShell>No lists match your search</PickerShell>
      ) : (
        <div
          role="tree"
          aria-label="Spaces, folders and lists"
          className="max-h-72 overflow-y-auto rounded-card border border-border p-1"
        >
          {shown.map(({ spaceId, spaceName, folders }) => (
            <TreeGroup key={spaceId} depth={0} label={spaceName} {...group('space', spaceId)}>
              {folders.map(({ folderId, folderName, lists }) => (
                <TreeGroup key={folderId} depth={1} label={folderName} {...group('folder', folderId)}>
                  {lists.map(({ listId, listName }) => (
                    <div key={listId} role="treeitem" tabIndex={-1} aria-selected={listId === selectedListId}>
                      <ListRow
                        name={listName}
                        selected={listId === selectedListId}
                        onSelect={() => onSelect(listId, listName)}
                      />
                    </div>
                  ))}
                </TreeGroup>
              ))}
            </TreeGroup>
          ))}
        </div>
      )}
    </div>
  )
}

type GroupRowProps = {
  readonly depth: number
  readonly label: string
  readonly open: boolean
  readonly onToggle: () => void
}

/**
 * The children of a closed group aren't rendered at all, so they are absent from the page and not
 * merely hidden.
 */
function TreeGroup({ children, ...row }: GroupRowProps & { readonly children: ReactNode }) {
  return (
    <div role="treeitem" tabIndex={-1} aria-expanded={row.open} aria-selected={false}>
      <GroupRow {...row} />
      {/* biome-ignore lint/a11y/useSemanticElements: it groups the items of a tree. */}
      {row.open && <div role="group">{children}</div>}
    </div>
  )
}

const ROW_CLASS =
  'flex min-h-8 w-full items-center gap-2 rounded-control pr-2 text-left -outline-offset-2 hover:bg-hover any-pointer-coarse:min-h-11'

/**
 * The indent grows by 16 pixels a level from a base of 8: a space starts at 8 and a folder at 24.
 */
function GroupRow({ depth, label, open, onToggle }: GroupRowProps) {
  return (
    <button
      type="button"
      aria-expanded={open}
      onClick={onToggle}
      style={{ paddingLeft: 8 + 16 * depth }}
      className={cx(ROW_CLASS, 'type-strong')}
    >
      <ChevronRight
        aria-hidden
        strokeWidth={1.5}
        className={cx('size-4 shrink-0 text-secondary transition-transform duration-80', open && 'rotate-90')}
      />
      <span dir="auto" data-tip-cut className="truncate">
        {label}
      </span>
    </button>
  )
}

type ListRowProps = { readonly name: string; readonly selected: boolean; readonly onSelect: () => void }

/**
 * The fixed indent puts a list below its folder. At default sizes a folder's label starts at 24 +
 * 16 + 8 = 48 pixels, a list's dot at 58 and its name at 58 + 6 + 8 = 72.
 */
function ListRow({ name, selected, onSelect }: ListRowProps) {
  return (
    <button
      type="button"
      aria-pressed={selected}
      onClick={onSelect}
      style={{ paddingLeft: 58 }}
      className={cx(ROW_CLASS, selected && 'tone-green')}
    >
      <span aria-hidden className={cx('size-1.5 shrink-0 rounded-full', selected ? 'bg-accent' : 'bg-edge')} />
      <span dir="auto" data-tip-cut className="truncate">
        {name}
      </span>
    </button>
  )
}

type ShellProps = { readonly role?: 'status' | 'alert'; readonly children: ReactNode }

/** The box that a message has in place of the tree. */
function PickerShell({ role, children }: ShellProps) {
  // Loading passes "status" and a failed read "alert", so both are announced. The two messages
  // about having no lists pass no role and are plain text.
  return (
    <p role={role} className="rounded-card border border-border px-4 py-6 text-center text-secondary">
      {children}
    </p>
  )
}
