/*
 * Lays out the column beside the open view: a search field, the filter menu and the add button on
 * top, and a scrolling list below. It keeps no search, filter or selection of its own: they come
 * in as props and changes go out through callbacks. The list shows bones while the tree loads,
 * then either the places or the documents of the chosen filter, and stays empty in any other
 * state. Both lists end in the same row component.
 */
import { type MouseEvent, useRef } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { SetFilterChip } from '../../shared/controls/chips'
import { IconButton } from '../../shared/controls/icon-button'
import { useSteady } from '../../shared/controls/use-steady'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import type { CortexTreeState } from '../../shared/cortex/use-cortex-tree'
import { SearchField } from '../../shared/fields/search-field'
import { takesEscape } from '../../shared/fields/typing-keys'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import type { Loading } from '../../shared/reads/use-read'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CORTEX_COPY } from '../cortex-copy'
import { pinOf } from '../library/cortex-browse'
import { CLIENTS_KEY, railRows } from '../tree/tree-nodes'
import type { CortexPins } from '../tree/use-marks'
import { DocumentRow, RailRow, RowGroup } from './column-rows'
import { type CortexFilter, ShowMenu } from './show-menu'

/**
 * The widths double as React keys, so no two may be equal. They are whole class names because
 * Tailwind finds classes by reading the source text.
 */
const SKELETON_ROWS = ['w-24', 'w-16', 'w-28', 'w-20', 'w-32']

type Nodes = readonly CortexTreeNode[]

type CortexColumnProps = {
  state: CortexTreeState | Loading
  /**
   * The page sets at most one of this and `openSlug`: a key for a place, a slug for a document.
   * Both are null at home and during a search, so no row is marked then.
   */
  currentKey: string | null
  openSlug: string | null
  query: string
  onQuery: (query: string) => void
  filter: CortexFilter
  onFilter: (filter: CortexFilter) => void
  /**
   * The names of this list and the next are also filter ids: the filtered list looks its documents
   * up by the filter's name, so renaming one means renaming the other.
   */
  recent: Nodes
  starred: Nodes
  pinned: Nodes
  pins: CortexPins
  trailOf: (node: CortexTreeNode) => string
  onOpenKey: (key: string) => void
  onOpenDocument: (node: CortexTreeNode) => void
  /** Null for somebody who can add nothing. */
  onAdd: (() => void) | null
}

export function CortexColumn(props: CortexColumnProps) {
  const { state, openSlug, query, onQuery, filter, onFilter, recent, starred, onAdd } = props
  // Besides disabling the search field, this constant narrows the type of `state`, which is what
  // allows `state.tree` to be read further down.
  const isReady = state.status === 'ready'
  const searchRef = useRef<HTMLInputElement>(null)

  /** A press into the words of an earlier search shows what they have found, and lets the next ones replace them. */
  function showFound(event: MouseEvent<HTMLInputElement>) {
    // With no document open the press is left to the browser, and the caret goes where it was
    // pointed.
    if (openSlug === null) return
    event.preventDefault() // Or the browser sets the caret instead.
    // Cancelling the press also cancels the focus it would have brought, so the field is focused
    // by hand before its words are selected.
    event.currentTarget.focus()
    event.currentTarget.select()
    // The words are the same as before, so no change event would report them. Sending them again
    // is what brings the results back.
    onQuery(query)
  }
  function clearSearch() {
    onQuery('')
    // The clear button goes away with the last word, and would take the focus with it.
    searchRef.current?.focus()
  }
  function stopFilter() {
    // The chip that was pressed disappears with the filter, so the search field is offered as the
    // place for the focus.
    onFilter('all')
    restoreFocus(() => searchRef.current)
  }

  return (
    <>
      <div className="flex items-center gap-1 px-2 pt-1">
        <div className="relative flex min-w-0 flex-1 items-center">
          <SearchField
            ref={searchRef}
            label={CORTEX_COPY.searchLabel}
            placeholder={CORTEX_COPY.searchPlaceholder}
            disabled={!isReady}
            value={query}
            onChange={onQuery}
            onMouseDown={showFound}
            onKeyDown={(event) => {
              // Enter sends unchanged words again, as a press into the field does. Escape is only
              // claimed while there are words to clear: with an empty field `takesEscape` isn't
              // even asked.
              if (event.key === 'Enter') onQuery(query)
              else if (query !== '' && takesEscape(event)) onQuery('')
            }}
            className="min-w-0 flex-1 [&>input:not(:placeholder-shown)]:pr-8"
          />
          {query !== '' && (
            <IconButton
              size="icon-small"
              label={CORTEX_COPY.clearSearch}
              onClick={clearSearch}
              className="absolute right-0.5"
            >
              <CortexIcon name="close" size={14} />
            </IconButton>
          )}
        </div>
        <ShowMenu
          filter={filter}
          counts={{ all: null, recent: isReady ? recent.length : null, starred: isReady ? starred.length : null }}
          onChoose={onFilter}
        />
        {onAdd ? (
          <IconButton label={CORTEX_COPY.add} aria-haspopup="dialog" onClick={onAdd}>
            <CortexIcon name="plus" />
          </IconButton>
        ) : (
          // Keeps its room while the tree loads, or the search field would shrink.
          <span className="size-8 shrink-0 any-pointer-coarse:size-11" />
        )}
      </div>
      <nav aria-label={CORTEX_COPY.listLabel} className="min-h-0 flex-1 overflow-y-auto px-2 pb-4">
        {state.status === 'loading' && <ColumnSkeleton />}
        {isReady && filter === 'all' && <Places {...props} nodes={state.tree.nodes} />}
        {isReady && filter !== 'all' && (
          <FilteredDocuments key={filter} {...props} filter={filter} onStop={stopFilter} />
        )}
      </nav>
    </>
  )
}

/**
 * A pinned place can stand in both groups. Its pinned row gets a trail as tooltip but no count and
 * no current mark, so the open place is marked once, under the spaces.
 */
function Places({ nodes, currentKey, pinned, pins, trailOf, onOpenKey }: CortexColumnProps & { nodes: Nodes }) {
  // The clients share one row that is no tree node: it opens under a fixed key, has no pin, and is
  // left out when there are no clients.
  const { company, clients, clientsCount, spaces } = railRows(nodes)
  const rowOf = (node: CortexTreeNode) => ({
    label: node.name,
    icon: nodeIcon(node),
    pin: pinOf(pins, node.key),
    onOpen: () => onOpenKey(node.key),
  })
  const scopeRow = (node: CortexTreeNode) => (
    <RailRow key={node.key} {...rowOf(node)} count={node.count} current={node.key === currentKey} />
  )
  return (
    <>
      {pinned.length > 0 && (
        <RowGroup label={CORTEX_COPY.pinned}>
          {pinned.map((node) => (
            <RailRow key={node.key} {...rowOf(node)} title={trailOf(node)} />
          ))}
        </RowGroup>
      )}
      <RowGroup label={CORTEX_COPY.spaces}>
        {company && scopeRow(company)}
        {clients.length > 0 && (
          <RailRow
            label={CORTEX_COPY.clients}
            icon="clients"
            count={clientsCount}
            current={currentKey === CLIENTS_KEY}
            onOpen={() => onOpenKey(CLIENTS_KEY)}
          />
        )}
        {spaces.map(scopeRow)}
      </RowGroup>
    </>
  )
}

/**
 * The caller keys this by filter, so going from recent to starred mounts it anew and the order
 * held for one list never reaches the other.
 */
function FilteredDocuments(props: CortexColumnProps & { filter: 'recent' | 'starred'; onStop: () => void }) {
  const { filter, openSlug, onOpenDocument, onStop } = props
  const name = CORTEX_COPY[filter]
  const newest = props[filter]
  // `useSteady` holds the order while somebody may be about to press a row. Documents that have
  // left the newest list are dropped at once all the same, so one that lost its star doesn't
  // linger.
  const nodes = useSteady(newest, ({ key }) => key).filter((node) => newest.includes(node))
  return (
    <>
      <div className="flex pt-3 pb-2">
        <SetFilterChip removeLabel={CORTEX_COPY.stopFilter(name)} onRemove={onStop}>
          {name}
        </SetFilterChip>
      </div>
      {nodes.length === 0 ? (
        <p className="px-2 text-secondary">{filter === 'recent' ? CORTEX_COPY.noRecent : CORTEX_COPY.noStarred}</p>
      ) : (
        <ul aria-label={name}>
          {nodes.map((node) => (
            <DocumentRow
              key={node.key}
              node={node}
              current={node.slug === openSlug}
              onOpen={() => onOpenDocument(node)}
            />
          ))}
        </ul>
      )}
    </>
  )
}

/**
 * The padding above stands in for a group's label, so the bones begin about where the first row
 * will.
 */
function ColumnSkeleton() {
  return (
    <div className="pt-9">
      <SkeletonStatus>{CORTEX_COPY.loading}</SkeletonStatus>
      {SKELETON_ROWS.map((width) => (
        <div key={width} className="flex h-8 items-center gap-2 px-2">
          <Bone className="size-4" />
          <Bone className={`h-3 ${width}`} />
        </div>
      ))}
    </div>
  )
}
