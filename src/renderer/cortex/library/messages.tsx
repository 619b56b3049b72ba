/*
 * Holds what the library shows when there is no content, or when content fails to load. `NotReady`
 * keeps the usual crumbs and head and picks one body by the state's status, so the page keeps its
 * frame while the tree loads. `Message` is the common form for plain notices, and its children are
 * the actions offered. `WebLoadFailed` works differently: it wraps a part and steps in only when
 * that part throws.
 */
import type { ReactNode } from 'react'
import { errorName } from '../../../bridge/error-name'
import { Button } from '../../shared/controls/button'
import { buttonClass } from '../../shared/controls/button-class'
import type { CortexTreeReady, CortexTreeState } from '../../shared/cortex/use-cortex-tree'
import { CortexIcon, type CortexIconName } from '../../shared/icons/cortex-icon'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import type { BlockedReason } from '../../shared/reads/refused-area'
import type { Loading as LoadingState } from '../../shared/reads/use-read'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CORTEX_COPY } from '../cortex-copy'
import { CARD_GRID } from './cards'
import { Crumbs, PageHead } from './page-head'

/**
 * The `Record` type demands a text for each reason, so a newly added one fails the type check
 * until it has its own.
 */
const BLOCKED: Readonly<Record<BlockedReason, string>> = {
  'not-configured': CORTEX_COPY.notConfigured,
  'not-provisioned': CORTEX_COPY.notProvisioned,
  'no-access': CORTEX_COPY.noAccess,
  'signed-out': CORTEX_COPY.failed, // The sign-in screen takes over a moment later.
}

type NotReadyProps = {
  /**
   * The ready state is excluded, so a caller has to check for it before rendering this page.
   */
  state: Exclude<CortexTreeState, CortexTreeReady> | LoadingState
  onRetry: () => void
  /** Lets the person choose a workspace. */
  workspace: ReactNode
}

/** The page while there is no tree to show. */
export function NotReady({ state, onRetry, workspace }: NotReadyProps) {
  // The statuses are tested one by one, so at most one body shows. A new status needs its own line
  // here: without one, the page would show only its head, and the compiler would not complain.
  return (
    <>
      <Crumbs items={[{ label: CORTEX_COPY.title }]} />
      <PageHead icon="brain" title={CORTEX_COPY.title} />
      {state.status === 'loading' && <Loading />}
      {state.status === 'failed' && <FailedState onRetry={onRetry}>{CORTEX_COPY.failed}</FailedState>}
      {state.status === 'blocked' && <Message title={BLOCKED[state.reason]} />}
      {state.status === 'needs-workspace' && workspace}
      {state.status === 'not-available' && (
        <Message title={CORTEX_COPY.notAvailableTitle} text={CORTEX_COPY.notAvailableText}>
          <OpenOnWeb href={state.webLink} label={CORTEX_COPY.openVemra} />
        </Message>
      )}
    </>
  )
}

/**
 * The small bone stands for the section's heading and the three large ones for cards, so little
 * moves when the tree arrives.
 */
function Loading() {
  return (
    <>
      <SkeletonStatus>{CORTEX_COPY.loading}</SkeletonStatus>
      <Bone className="mt-1 mb-3 h-4 w-16" />
      <div className={CARD_GRID}>
        <Bone className="h-27" />
        <Bone className="h-27" />
        <Bone className="h-27" />
      </div>
    </>
  )
}

type MessageProps = { icon?: CortexIconName; title: string; text?: string; alert?: boolean; children?: ReactNode }

/** Stands where a view's content would be. The children are its actions. */
export function Message({ icon = 'brain', title, text, alert = false, children }: MessageProps) {
  // With `alert`, screen readers announce the message as it appears. Quiet cases such as an empty
  // folder go without the role.
  return (
    <div role={alert ? 'alert' : undefined}>
      <EmptyState icon={<CortexIcon name={icon} />} title={title} description={text}>
        {children}
      </EmptyState>
    </div>
  )
}

/**
 * Without an address the control stays in its place as a disabled button that gives the reason, so
 * the actions around it don't shift.
 */
export function OpenOnWeb({ href, label = CORTEX_COPY.openOnWeb }: { href: string | null; label?: string }) {
  const content = (
    <>
      <CortexIcon name="external" size={14} />
      {label}
    </>
  )
  return href ? (
    <a href={href} target="_blank" rel="noopener noreferrer" className={buttonClass('secondary', 'bar')}>
      {content}
    </a>
  ) : (
    <Button variant="secondary" size="bar" disabledReason={CORTEX_COPY.noWebAddress}>
      {content}
    </Button>
  )
}

/** Around a lazily loaded part: when it fails, the rest of the view stays usable, and Try again loads it again. */
export function WebLoadFailed({ message, event, children }: { message: string; event: string; children: ReactNode }) {
  // The boundary catches what its children throw while rendering, not errors in their event
  // handlers. The log gets the caller's event name and the error's name, without its message.
  return (
    <ErrorBoundary
      onError={(error) => console.error(event, { error: errorName(error) })}
      fallback={(retry) => <FailedState onRetry={retry}>{message}</FailedState>}
    >
      {children}
    </ErrorBoundary>
  )
}
