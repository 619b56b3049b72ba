/*
 * Lets a person go through learned facts by review status, act on them and add new ones.
 * `useMemoryReview` supplies the facts, the counts, the filter and the write actions, and the pane
 * passes these on to the filter, the cards and the add form. Drafts are held at this level and
 * shared by the cards and the add form, so unsaved text doesn't depend on a card staying mounted.
 * What is drawn depends first on loading and failure, then on whether there are facts at all, then
 * on whether the chosen status has some.
 */
import { useMemo } from 'react'
import { moveRadioSelection } from '../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../renderer/shared/cx'
import { CortexIcon } from '../../../renderer/shared/icons/cortex-icon'
import { VirtualList } from '../../../renderer/shared/layout/virtual-list'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { PaneFailed, PaneLoading } from '../pane-states'
import { CortexMemoryFactCard } from './cortex-memory-fact-card'
import { CortexMemoryAddFact } from './fact-forms'
import { type Learnings, type ReviewStatus, SEGMENTS } from './learnings-api'
import * as copy from './memory-copy'
import { useFactDrafts } from './use-fact-drafts'
import { useMemoryReview } from './use-memory-review'

const DOT_TONE = { pending: 'bg-warning', approved: 'bg-success', rejected: 'bg-edge' }
/**
 * The order of `SEGMENTS` sets the order of the filter buttons, and the same list is given to
 * `moveRadioSelection` for the keys, so sight and keyboard agree.
 */
const FILTER_OPTIONS = SEGMENTS.map((value) => ({ value, label: copy.MEMORY_STATUS_LABEL[value] }))
/** In pixels, for a fact of one line. */
const cardHeight = () => 72

/** What the agents have learned, for a person to verify, reject, correct and add to. */
export function CortexMemoryPane({ canManageMemory }: { readonly canManageMemory: boolean }) {
  const memory = useMemoryReview()
  const { counts, filter, visible, rejectedCappedNote } = memory
  // Created here and not in the card, because the virtual list drops cards that scroll away and a
  // filter change replaces the whole list.
  const drafts = useFactDrafts()
  // Wraps each fact with the key the virtual list needs, and keeps the same array between renders
  // until `visible` changes.
  const items = useMemo(() => visible.map((fact) => ({ key: fact.id, fact })), [visible])
  // Taken from the counts of all statuses and not from `visible`. With 0 pending, 4 approved and 0
  // rejected under the pending filter, `visible` is empty but this is false, so the filter stays
  // and `EmptySegment` explains the gap.
  const isEmpty = SEGMENTS.every((status) => counts[status] === 0)

  // Loading is checked before failure, so while `isLoading` holds, an error isn't shown. In the
  // list, `key={filter}` mounts a fresh `VirtualList` for each status, so the state of one list
  // isn't carried into another. The add form shows under the pending filter, and also when there
  // are no facts whatever the filter is, as the filter buttons are gone then.
  function content() {
    if (memory.isLoading) return <PaneLoading testId="cortex-memory-loading">{copy.MEMORY_LOADING}</PaneLoading>
    if (memory.error) {
      return (
        <PaneFailed
          title={copy.MEMORY_ERROR_TITLE}
          body={copy.MEMORY_ERROR_BODY}
          retryLabel={copy.MEMORY_RETRY_LABEL}
          onRetry={memory.refetch}
        />
      )
    }
    // The add control has one place in both layouts, so it keeps its text when the first fact comes or goes.
    return (
      <div className="grid grid-cols-1 gap-3 [&_li]:rounded-card">
        {isEmpty ? (
          <FoundationEmptyState
            surface="embedded"
            icon={<CortexIcon name="brain" />}
            title={copy.MEMORY_EMPTY_TITLE}
            description={copy.MEMORY_EMPTY_BODY}
          />
        ) : (
          <CortexMemoryFilter value={filter} counts={counts} onChange={memory.setFilter} />
        )}
        {rejectedCappedNote && (
          <p data-testid="cortex-memory-capped-note" className="text-muted type-caption">
            {rejectedCappedNote}
          </p>
        )}
        {!isEmpty && visible.length === 0 && <EmptySegment filter={filter} />}
        {visible.length > 0 && (
          <VirtualList key={filter} label={copy.MEMORY_STATUS_LABEL[filter]} items={items} sizeOf={cardHeight}>
            {({ fact }) => (
              <CortexMemoryFactCard
                {...{ fact, canManageMemory, drafts }}
                busy={memory.busyIds.includes(fact.id)}
                onApprove={memory.onApprove}
                onReject={memory.rejectRow}
                onRestore={memory.restoreRow}
                onSaveEdit={memory.editRow}
              />
            )}
          </VirtualList>
        )}
        {/* Hidden, not gone: a half-typed fact is still there after a look at another list. */}
        <div hidden={!isEmpty && filter !== 'pending'} className="grid grid-cols-1">
          <CortexMemoryAddFact
            canManageMemory={canManageMemory}
            isCreating={memory.isCreating}
            drafts={drafts}
            onCreate={memory.createFact}
          />
        </div>
      </div>
    )
  }

  // The status line stays mounted and just its text comes and goes, because screen readers
  // announce a change inside a live region more dependably than a region that appears with its
  // text.
  return (
    <div data-testid="cortex-memory-pane" aria-busy={memory.isRefreshing}>
      <p role="status" className="sr-only">
        {memory.isRefreshing && copy.MEMORY_REFRESHING}
      </p>
      {content()}
    </div>
  )
}

type FilterProps = {
  readonly value: ReviewStatus
  readonly counts: Learnings['counts']
  readonly onChange: (status: ReviewStatus) => void
}

/**
 * The group is one tab stop: the chosen button has `tabIndex` 0 and the others -1, and key presses
 * are handled on the group by `moveRadioSelection`. `data-radio-value` marks which status a button
 * stands for. The counts are shown for all statuses, so a person can see where facts are waiting
 * before switching.
 */
function CortexMemoryFilter({ value, counts, onChange }: FilterProps) {
  return (
    <div
      role="radiogroup"
      aria-label={copy.MEMORY_FILTER_GROUP_LABEL}
      data-testid="cortex-memory-filter"
      onKeyDown={(event) => moveRadioSelection(event, FILTER_OPTIONS, value, onChange)}
      className="flex gap-1"
    >
      {FILTER_OPTIONS.map(({ value: status, label }) => (
        // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
        <button
          key={status}
          type="button"
          role="radio"
          aria-checked={status === value}
          data-radio-value={status}
          tabIndex={status === value ? 0 : -1}
          onClick={() => onChange(status)}
          className="flex min-h-11 items-center gap-2 rounded-control px-4 text-secondary transition-colors duration-80 type-strong hover:bg-hover chosen:bg-selected chosen:text-primary"
        >
          <span className={cx('size-2 rounded-full', DOT_TONE[status])} />
          {label}{' '}
          <span data-testid={`cortex-memory-count-${status}`} className="text-secondary tabular-nums type-caption">
            {counts[status]}
          </span>
        </button>
      ))}
    </div>
  )
}

/**
 * Shown when the chosen status has no facts but another one does. An empty pending list is good
 * news and gets a heading with a text, while the other two get one plain line.
 */
function EmptySegment({ filter }: { readonly filter: ReviewStatus }) {
  const frame = 'rounded-card border border-border px-5 py-8 text-center text-muted'
  // Past this return the filter can only be `pending`.
  if (filter !== 'pending')
    return <p className={frame}>{filter === 'approved' ? copy.MEMORY_NO_VERIFIED : copy.MEMORY_NO_REJECTED}</p>
  return (
    <div data-testid="cortex-memory-queue-clear" className={frame}>
      <h2 className="text-primary type-heading">{copy.MEMORY_QUEUE_CLEAR_TITLE}</h2>
      <p>{copy.MEMORY_QUEUE_CLEAR_BODY}</p>
    </div>
  )
}
