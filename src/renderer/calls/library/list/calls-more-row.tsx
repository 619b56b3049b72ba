/*
 * Draws the list's last row by paging status: a spinner while loading, an alert with a retry
 * button after a failure, otherwise a load button. Both labels belong to one button, whose handler
 * moves the focus and then asks the parent to load; the row keeps no loading state of its own.
 */
import { useRef } from 'react'
import { Button } from '../../../shared/controls/button'
import { Spinner } from '../../../shared/states/spinner'
import type { CallsMoreState } from '../reads/create-more-reader'

const CALLS_MORE_COPY = {
  loading: 'Loading more calls…',
  failed: "Couldn't load more calls.",
  kept: 'Those above stay.',
  tryAgain: 'Try again',
  loadMore: 'Load more calls',
}

type CallsMoreRowProps = { status: CallsMoreState['status']; onLoadMore: () => void }

/** The row after the last loaded call. */
export function CallsMoreRow({ status, onLoadMore }: CallsMoreRowProps) {
  const ref = useRef<HTMLDivElement>(null)
  const load = () => {
    ref.current?.focus() // The button is about to unmount, so focus moves here.
    onLoadMore()
  }
  // The tabIndex of -1 lets a script focus this div while the Tab key skips it. Without it, the
  // focus call in the handler would do nothing.
  return (
    <div
      ref={ref}
      tabIndex={-1}
      className="flex min-h-20 items-center justify-center gap-3 text-secondary outline-hidden"
    >
      {status === 'loading' && (
        <p role="status" className="flex items-center gap-2">
          <Spinner size="small" />
          {CALLS_MORE_COPY.loading}
        </p>
      )}
      {status === 'failed' && <p role="alert">{`${CALLS_MORE_COPY.failed} ${CALLS_MORE_COPY.kept}`}</p>}
      {status !== 'loading' && (
        <Button variant="secondary" size="bar" onClick={load}>
          {status === 'failed' ? CALLS_MORE_COPY.tryAgain : CALLS_MORE_COPY.loadMore}
        </Button>
      )}
    </div>
  )
}
