// What every list of the inbox page shows around its rows, or in their place.
import { type ReactNode, useId } from 'react'
import type { InboxNoticeKind } from '../../../bridge/inbox/inbox-list'
import { Button } from '../../shared/controls/button'
import { OpenInVemra } from '../../shared/controls/open-in-vemra'
import { RetryButton } from '../../shared/controls/retry-button'
import { AreaIcon } from '../../shared/icons/area-icon'
import { INBOX_REASONS, type InboxReason } from '../../shared/reads/inbox-reasons'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { INBOX_COPY, INBOX_NOTICES_UNAVAILABLE } from '../inbox-copy'

/**
 * One skeleton row is drawn per width. The widths are also the React keys, so a repeated one would
 * clash, and they are whole class names because Tailwind finds classes by scanning the source
 * text.
 */
const SKELETON_TITLE_WIDTHS = ['w-56', 'w-72', 'w-44', 'w-64', 'w-52', 'w-60']

type Retry = { readonly retrying: boolean; readonly onRetry: () => void }

type SkeletonProps = {
  readonly status?: string
  /** With the project cards and a group's heading, as the inbox has them. */
  readonly withProjects?: boolean
}

/**
 * The shapes are aria-hidden, which leaves the status text for screen readers. By default there
 * are six plain rows; withProjects puts three cards before the list and a heading row at its top.
 */
export function InboxSkeleton({ status = INBOX_COPY.loading, withProjects = false }: SkeletonProps) {
  return (
    <>
      <SkeletonStatus>{status}</SkeletonStatus>
      {withProjects && (
        <div aria-hidden className="flex gap-2 overflow-hidden">
          {['first', 'second', 'third'].map((key) => (
            <Bone key={key} className="h-13 w-40 shrink-0" />
          ))}
        </div>
      )}
      <ul aria-hidden>
        {withProjects && (
          <li className="flex h-8 items-center">
            <Bone className="ms-9 h-4 w-28" />
          </li>
        )}
        {SKELETON_TITLE_WIDTHS.map((width) => (
          <li key={width} className="flex h-12.75 items-center gap-3">
            <Bone className="size-6" />
            <div className="flex min-w-0 flex-1 items-center gap-2 overflow-hidden">
              <Bone className={`h-3.5 ${width}`} />
              <Bone radius="full" className="h-5 w-14" />
            </div>
            <Bone radius="full" className="size-5.5" />
            <Bone className="ms-5 h-3 w-6" />
          </li>
        ))}
      </ul>
    </>
  )
}

type FailedProps = Retry & { readonly title?: string; readonly reason: InboxReason }

export function InboxFailed({ title = INBOX_COPY.failed, reason, retrying, onRetry }: FailedProps) {
  return (
    <FailedState reason={INBOX_REASONS[reason]} busy={retrying} onRetry={onRetry}>
      {title}
    </FailedState>
  )
}

/**
 * A field is left out when there is no such gap. inboxLink is read only together with
 * mentionsHasMore, and without a value it reaches the link as null.
 */
type LinesProps = Retry & {
  readonly refreshFailedText?: string | null
  readonly unavailable?: readonly InboxNoticeKind[]
  readonly mentionsHasMore?: boolean
  readonly inboxLink?: string | null
}

/** Says what the rows below are missing. */
export function InboxLines(props: LinesProps) {
  const { refreshFailedText, unavailable = [], mentionsHasMore } = props
  // An empty refreshFailedText counts as no failure. The lines add up: a failed refresh, two
  // unavailable kinds and more mentions give four, in that order. The kinds serve as keys, so each
  // may occur only once.
  if (!refreshFailedText && unavailable.length === 0 && !mentionsHasMore) return null
  // Builds a retry button from the id of its line's text, so that a screen reader can tell which
  // gap it belongs to. These buttons share one onRetry and one `retrying` flag, so they turn busy
  // together.
  const tryAgain = (textId: string) => (
    <RetryButton size="small" aria-describedby={textId} busy={props.retrying} onClick={props.onRetry} />
  )
  return (
    <div className="grid gap-2">
      {refreshFailedText && <Line alert text={refreshFailedText} control={tryAgain} />}
      {unavailable.map((kind) => (
        <Line key={kind} text={INBOX_NOTICES_UNAVAILABLE[kind]} control={tryAgain} />
      ))}
      {mentionsHasMore && (
        <Line
          text={INBOX_COPY.mentionsHasMore}
          control={(textId) => <OpenInVemra href={props.inboxLink ?? null} describedBy={textId} />}
        />
      )}
    </div>
  )
}

/**
 * The control is a function because the id that describes it exists only inside Line, where useId
 * makes it.
 */
type LineProps = { readonly text: string; readonly alert?: boolean; readonly control: (textId: string) => ReactNode }

/**
 * Only `alert` gives the text the alert role, which screen readers announce when it appears.
 * InboxLines sets it for a failed refresh and leaves the other gaps quiet.
 */
function Line({ text, alert = false, control }: LineProps) {
  const textId = useId()
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 rounded-card border border-border bg-surface py-2 pr-2 pl-4">
      <p id={textId} role={alert ? 'alert' : undefined} className="text-secondary">
        {text}
      </p>
      {control(textId)}
    </div>
  )
}

type EmptyProps = { readonly title?: string; readonly sentence?: string; readonly children?: ReactNode }

export function InboxEmpty({ title = INBOX_COPY.emptyTitle, sentence, children }: EmptyProps) {
  return (
    <EmptyState framed icon={<AreaIcon area="inbox" />} title={title} description={sentence}>
      {children}
    </EmptyState>
  )
}

type LoadMoreProps = { readonly busy: boolean; readonly failed: boolean; readonly onLoadMore: () => void }

/**
 * The two flags are independent. With both set, the button says it is loading while the earlier
 * failure still shows beside it, so a caller that wants the message gone during a new try has to
 * reset `failed`.
 */
export function InboxLoadMore({ busy, failed, onLoadMore }: LoadMoreProps) {
  return (
    <div className="flex flex-wrap items-center gap-3">
      <Button variant="secondary" size="small" data-load-more busy={busy} onClick={onLoadMore}>
        {busy ? INBOX_COPY.loadingMore : INBOX_COPY.loadMore}
      </Button>
      {failed && (
        <p role="alert" className="text-destructive">
          {INBOX_COPY.loadMoreFailed}
        </p>
      )}
    </div>
  )
}
