/*
 * Lays out the review of one kind of item: a message line, notices, an optional toolbar, the
 * approval blocks and the items that were raised. `KindPanelBody` picks the parts from the data in
 * `kind`, and `ApprovalBlocks` adds the pending and approved items where the kind has an approval
 * path. Messages and the open state of the approved list come in through props, and clicks go back
 * out through the callbacks among them, so the parent owns what changes.
 */
import { type ReactNode, useId } from 'react'
import { Button } from '../../shared/controls/button'
import { isFirstClick } from '../../shared/controls/is-first-click'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { type PanelMessage, ReviewMessageLine } from '../../shared/states/review-message-line'
import type { PushContext } from '../todos/push-todos-control'
import { APPROVAL_HINTS, approveKindLabel, KIND_LABELS, RAISED_HINTS, REVIEW_COPY } from './review-copy'
import { type ApprovableSection, isApprovableSection } from './review-items'
import { hasAnySectionNotice, type ReviewKind } from './review-kinds'
import { ReviewRowList, type RowContext } from './review-row'
import { CountChip, Hint, SectionNotices } from './section-notices'

/** What the review column hands to the kind that it shows. */
export type KindDecisions = {
  /** Only when it belongs to this kind. */
  readonly message: PanelMessage | null
  /**
   * Called with the section alone, so the items to approve are worked out on the other side of the
   * callback.
   */
  readonly onApproveKind: (section: ApprovableSection) => void
  /**
   * The returned id lands on the pending block's `section`, where code can look it up and move the
   * focus to it.
   */
  readonly pendingBlockId: (section: ApprovableSection) => string
  readonly push: PushContext
  readonly announce: (text: string) => void
}

export type KindPanelProps = {
  readonly kind: ReviewKind
  readonly approvedOpen: boolean
  readonly onToggleApproved: () => void
  readonly context: RowContext
  readonly decisions: KindDecisions
}

const TITLE_CLASS = 'flex min-h-7 items-center gap-1.5 type-label text-secondary'

/**
 * `toolbar` is split off first, so that the rest can go on to `ApprovalBlocks` as plain
 * `KindPanelProps`.
 */
export function KindPanelBody({ toolbar, ...props }: KindPanelProps & { readonly toolbar?: ReactNode }) {
  const { kind, context, decisions } = props
  const { section, items, raised, approvalPath, notices } = kind
  // A notice also suppresses the "nothing raised" line, because an empty list beside a notice need
  // not mean that nothing came up.
  const hasNotice = hasAnySectionNotice(notices)
  // Ends up as false, undefined or the text. With two raised questions the lookup gives undefined,
  // as `RAISED_HINTS` has no entry for them, and no hint is drawn.
  const raisedHint = !approvalPath && raised.length > 0 && RAISED_HINTS[section]
  return (
    <div className="flex flex-col gap-3">
      {/* It has its room from the start, so that a message moves no button. */}
      <div className={cx(approvalPath && items.length > 0 && '-mt-3 min-h-[1lh]')}>
        <ReviewMessageLine message={decisions.message} />
      </div>
      {hasNotice && <SectionNotices facts={notices} label={KIND_LABELS[section]} />}
      {toolbar}
      {items.length === 0 && !hasNotice && <p className="text-muted">{REVIEW_COPY.nothingRaised}</p>}
      {approvalPath && isApprovableSection(section) && <ApprovalBlocks section={section} {...props} />}
      {raised.length > 0 && (
        <ReviewBlock title={REVIEW_COPY.raised} count={raised.length} quiet={!approvalPath}>
          <ReviewRowList items={raised} variant="raised" context={context} />
        </ReviewBlock>
      )}
      {raisedHint && <Hint>{raisedHint}</Hint>}
    </div>
  )
}

/**
 * Needs the narrowed section, since the approval hints and labels are keyed by approvable sections
 * only. The caller's `isApprovableSection` check provides it.
 */
function ApprovalBlocks({ section, ...props }: KindPanelProps & { readonly section: ApprovableSection }) {
  const { kind, context, decisions } = props
  const { pending, approvableCount } = kind
  // The button goes by `approvableCount`, not by the length of the pending list, and the two can
  // differ. With 3 decisions pending and 2 approvable, the chip shows 3 and the button offers to
  // approve 2. At 0 there is no button, and a click counts only if `isFirstClick` accepts it.
  const approveAll = approvableCount > 0 && (
    <Button size="small" onClick={(event) => isFirstClick(event) && decisions.onApproveKind(section)}>
      {approveKindLabel(section, approvableCount)}
    </Button>
  )
  // The pending block is drawn even when its list is empty, so the element that can take the focus
  // is still there after the last item is decided.
  return (
    <>
      <ReviewBlock
        id={decisions.pendingBlockId(section)}
        title={REVIEW_COPY.pending}
        count={pending.length}
        control={approveAll}
      >
        {pending.length > 0 ? (
          <ReviewRowList items={pending} variant="pending" context={context} />
        ) : (
          <p className="pb-1 text-muted">{REVIEW_COPY.nothingWaiting}</p>
        )}
      </ReviewBlock>
      <div className="grid gap-1 pb-2">
        <ReviewApprovedBlock {...props} />
        <ReviewCountLines kind={kind} />
        <Hint>{APPROVAL_HINTS[section]}</Hint>
      </div>
    </>
  )
}

type BlockProps = {
  /** A block with an id can be given the focus. */
  readonly id?: string
  readonly title: string
  readonly count: number
  readonly control?: ReactNode
  /** The heading is for screen readers only. */
  readonly quiet?: boolean
  readonly children: ReactNode
}

/**
 * The heading names the section through `titleId`. An id brings `tabIndex` -1 with it, which lets
 * code focus the block without adding a Tab stop. `quiet` hides the whole heading row visually,
 * including a `control` passed along with it.
 */
function ReviewBlock({ id, title, count, control, quiet = false, children }: BlockProps) {
  const titleId = useId()
  return (
    <section id={id} tabIndex={id ? -1 : undefined} aria-labelledby={titleId} className="rounded-tick">
      <div className={quiet ? 'sr-only' : 'mb-1 flex flex-wrap items-center justify-between gap-x-2'}>
        <h3 id={titleId} className={TITLE_CLASS}>
          <BlockTitle title={title} count={count} />
        </h3>
        {control}
      </div>
      {children}
    </section>
  )
}

function BlockTitle({ title, count }: { readonly title: string; readonly count: number }) {
  return (
    <>
      {title} <CountChip count={count} />
    </>
  )
}

/**
 * With nothing approved this is a plain heading with its count, as there is nothing to open.
 * Otherwise the list is rendered even while closed, with `hidden` set, because the button refers
 * to it by id.
 */
function ReviewApprovedBlock({ kind: { approved }, approvedOpen, onToggleApproved, context }: KindPanelProps) {
  const listId = useId()
  const title = <BlockTitle title={REVIEW_COPY.approved} count={approved.length} />
  if (approved.length === 0) return <h3 className={TITLE_CLASS}>{title}</h3>
  return (
    <div>
      <h3>
        <button
          type="button"
          aria-expanded={approvedOpen}
          aria-controls={listId}
          onClick={onToggleApproved}
          className={cx(TITLE_CLASS, 'touch-target rounded-tick hover:text-primary')}
        >
          {title}
          <CallIcon name="chevronRight" className={cx('size-3.5', approvedOpen && 'rotate-90')} />
        </button>
      </h3>
      <ReviewRowList id={listId} hidden={!approvedOpen} items={approved} variant="approved" context={context} />
    </div>
  )
}

/** Rejected and failed items are counted, not listed. */
function ReviewCountLines({ kind: { section, rejectedCount, failedCount } }: { readonly kind: ReviewKind }) {
  const failed = section === 'actionItems' ? REVIEW_COPY.taskFailed : REVIEW_COPY.recordFailed
  return (
    <>
      {rejectedCount > 0 && (
        <p className="type-caption text-secondary">{`${REVIEW_COPY.rejected}: ${rejectedCount}`}</p>
      )}
      {failedCount > 0 && <p className="type-caption text-destructive">{`${failed}: ${failedCount}`}</p>}
    </>
  )
}
