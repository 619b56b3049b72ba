/*
 * Shows one call's page in whichever state its read is in: skeleton, failure, not found or the
 * loaded call, whose code arrives through a lazy component. The state comes from `useCallPage`,
 * and an update notified for the same call id makes it refresh. One back button element is built
 * here and handed to whichever state is drawn. When the page unmounts or its id changes, the
 * deletions context is told to clear the message of the call that was left.
 */
import { type ReactNode, useContext, useEffect, useEffectEvent, useRef } from 'react'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { BackToCalls } from './back-to-calls'
import { type BackTo, CALL_PAGE_COPY } from './call-page-copy'
import { CallSkeleton } from './call-skeleton'
import { CallTopBar } from './call-top-bar'
import { useCallUpdates } from './call-updates'
import type { CallPageEvents } from './header/call-header'
import { CallDeletionsContext } from './use-call-deletions'
import { useCallPage } from './use-call-page'

/** Loaded lazily: player, transcript and summary are half of the area's code. The library preloads them. */
export const CallReady = lazyComponent(async () => (await import('./call-ready')).CallReady)

type CallViewProps = CallPageEvents & {
  readonly callId: string
  readonly onBack: () => void
  /** The destination that the back button names. */
  readonly backTo?: BackTo
}

/** One call's page. It must be rendered inside the calls area, which owns the deletions. */
export function CallView({ callId, onBack, backTo = 'calls', ...events }: CallViewProps) {
  const deletions = useContext(CallDeletionsContext)
  if (!deletions)
    throw new Error('A call’s page opens from the Calls page, which holds its deletes (CallDeletionsContext).')
  const page = useCallPage(callId)
  const { view, retry } = page
  useCallUpdates(callId, () => void page.refresh())
  // Each state mounts its own back button, so a ref kept inside the button would start again at
  // false on a change of state. Held here, it lasts as long as the page.
  const focusClaimed = useRef(false)

  // The cleanup passes the id that its effect closed over: going from call a to call b clears the
  // message of a, not of b. The effect event keeps `deletions` out of the dependencies, where a
  // new context value would run the cleanup while the page is still open.
  const leave = useEffectEvent((left: string) => deletions.clearPageMessage(left))
  useEffect(() => () => leave(callId), [callId])

  if (view.status === 'hidden') return null
  const back = <BackToCalls {...{ backTo, onBack, focusClaimed }} />
  // Serves two cases: a failed read passes the page's `retry`, and the error boundary passes its
  // own way to try again.
  const failed = (onRetry: () => void) => (
    <Notice back={back}>
      <FailedState onRetry={onRetry}>{CALL_PAGE_COPY.failed}</FailedState>
    </Notice>
  )
  return (
    <div className="@container-size/call-page min-h-0 flex-1 overflow-y-auto">
      <div className="flex min-h-full flex-col @3xl/call-page:h-full">
        {view.status === 'loading' && <CallSkeleton back={back} />}
        {view.status === 'failed' && failed(retry)}
        {view.status === 'not-found' && (
          <Notice back={back}>
            <EmptyState
              icon={<CallsMockIcon name="video" />}
              title={CALL_PAGE_COPY.notFound}
              description={CALL_PAGE_COPY.notFoundWhy}
            />
          </Notice>
        )}
        {view.status === 'ready' && (
          // An error in one call must not reset the library's filters and scroll position.
          <ErrorBoundary fallback={failed}>
            <CallReady {...page} {...{ view, back, deletions, events }} fallback={<CallSkeleton back={back} />} />
          </ErrorBoundary>
        )}
      </div>
    </div>
  )
}

/**
 * There is no call title to show here, so a hidden heading still names the page for screen
 * readers.
 */
function Notice({ back, children }: { back: ReactNode; children: ReactNode }) {
  return (
    <>
      <CallTopBar>
        {back}
        <h1 className="sr-only">{CALL_PAGE_COPY.page}</h1>
      </CallTopBar>
      {children}
    </>
  )
}
