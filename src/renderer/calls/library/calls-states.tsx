/*
 * Covers what the calls list shows apart from its calls: a message when it is empty, a failure
 * with a retry, and a dimmed region during a reload. emptyKind finds the reason for an empty list,
 * and CallsEmptyState takes that reason as the key of its copy. The components hold no state, so
 * their parent decides which of them is mounted.
 */
import type { ReactNode } from 'react'
import type { CallListPage } from '../../../bridge/calls/call-list'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { CALLS_COPY } from './calls-copy'
import { hasActiveFilter } from './filters/calls-filters'

/**
 * Derived from the keys of the copy, so a kind without a title and body doesn't compile.
 */
type EmptyKind = keyof typeof CALLS_EMPTY_COPY

const CALLS_EMPTY_COPY = {
  recent: { title: 'Nothing in the last two weeks', body: 'Older calls are under My calls.' },
  filtered: { title: 'No calls match', body: 'None of your calls fits these filters together.' },
  universe: { title: 'No calls yet', body: 'Recorded calls of your team land here, with their notes.' },
  my: {
    title: 'None of your own yet',
    body: "Calls that you took part in land here. Your team's are under Team calls.",
  },
  team: { title: 'Nothing from your team yet', body: 'Calls that your colleagues record land here.' },
}
const CLEAR_FILTERS = 'Clear filters'

/** Why the list is empty, or null if it isn't. Only the recent view hides calls of its page. */
export function emptyKind({ result, ...page }: CallListPage, shownCount: number, count: number): EmptyKind | null {
  if (shownCount > 0) return null
  // Tested before the filters: with nothing shown but a count of 5, the answer is 'recent' even if
  // a filter is active.
  if (count > 0) return 'recent'
  if (hasActiveFilter(page)) return 'filtered'
  // The tab itself serves as the kind, so each tab needs an entry in the copy. With myCount 0 and
  // teamCount 3, the tab 'my' gives 'my'; with both at 0 it gives 'universe'.
  return result.myCount + result.teamCount === 0 ? 'universe' : page.tab
}

export function CallsEmptyState({ kind, onClearFilters }: { kind: EmptyKind; onClearFilters: () => void }) {
  const { title, body } = CALLS_EMPTY_COPY[kind]
  return (
    <EmptyState framed icon={<CallIcon name="phoneCall" />} title={title} description={body}>
      {kind === 'filtered' && (
        <Button variant="secondary" size="bar" onClick={onClearFilters}>
          {CLEAR_FILTERS}
        </Button>
      )}
    </EmptyState>
  )
}

/** Shown instead of the list. */
export function Failed({ onRetry }: { onRetry: () => void }) {
  const retry = () => {
    document.querySelector<HTMLElement>('[data-calls-scroll]')?.focus() // The button is about to unmount, so focus moves here.
    // Runs even if no scroll element was found, because the optional chaining skips only the focus
    // call.
    onRetry()
  }
  return <FailedState onRetry={retry}>{CALLS_COPY.failed}</FailedState>
}

type PendingRegionProps = {
  pending: boolean
  /** Announces the result to screen readers. */
  landed: string
  children: ReactNode
}

/** The previous calls stay visible while new ones load. */
export function PendingRegion({ pending, landed, children }: PendingRegionProps) {
  // The status paragraph stays mounted and only its text changes, since screen readers announce
  // changes within a live region that already exists.
  return (
    <>
      <p role="status" className="sr-only">
        {pending ? CALLS_COPY.loading : landed}
      </p>
      <div aria-busy={pending} className={cx('transition-opacity duration-150', pending && 'opacity-60')}>
        {children}
      </div>
    </>
  )
}
