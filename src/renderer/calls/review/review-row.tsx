/*
 * Draws review items as rows of one list, with a single variant setting the look of every row in
 * it. The list hands its context down to each row, which lays out a marker, the item's text, a
 * line about who and when, and the controls that suit the variant. Pressing a decision button only
 * passes the item to the context's callbacks. No row keeps state of its own, so a decided item
 * leaves the list when the caller passes new items.
 */
import { IconButton } from '../../shared/controls/icon-button'
import { isFirstClick } from '../../shared/controls/is-first-click'
import { Pill } from '../../shared/controls/pill'
import { cx } from '../../shared/cx'
import { useCallFaces } from '../../shared/faces/call-faces'
import { PersonMark } from '../../shared/faces/person-mark'
import { CallIcon } from '../../shared/icons/call-icon'
import { TodoBox } from '../todos/todo-selection'
import type { Moments } from '../transcript/use-call-transcript'
import { dueDayOf } from './due-day'
import { MinuteChip } from './minute-chip'
import { approveItemLabel, dueText, REVIEW_COPY, raisedBy, rejectItemLabel } from './review-copy'
import { canApprove, canReview, type ReviewItem } from './review-items'

/**
 * The caller picks the variant; it isn't worked out from the item's status. Rejected items have no
 * variant here.
 */
export type RowVariant = 'pending' | 'approved' | 'raised'

/** What every row of a call needs. */
export type PaneRowContext = {
  readonly viewerMayReview: boolean
  readonly callUtcYear: number | null
  readonly moments: Moments
}
export type RowContext = PaneRowContext & Readonly<Record<'onApprove' | 'onReject', (item: ReviewItem) => void>>

type ListProps = {
  readonly items: readonly ReviewItem[]
  readonly variant: RowVariant
  readonly context: RowContext
  readonly id?: string
  readonly hidden?: boolean
}

export function ReviewRowList({ items, variant, context, id, hidden }: ListProps) {
  // The attribute marks only the pending list, and the focus handling finds rows with
  // `[data-pending-list] > [data-item-key]`. Each row's `li` must therefore stay a direct child of
  // this `ul`, or the focus can't move on to the next row after a decision. Rows are keyed by the
  // item's key because two items may have the same text.
  return (
    <ul id={id} hidden={hidden} data-pending-list={variant === 'pending' ? '' : undefined} className="@container/rows">
      {items.map((item) => (
        <ReviewRow key={item.key} {...{ item, variant, context }} />
      ))}
    </ul>
  )
}

type RowProps = { readonly item: ReviewItem; readonly variant: RowVariant; readonly context: RowContext }

function ReviewRow({ item, variant, context }: RowProps) {
  const isTodo = item.section === 'actionItems'
  // A pending row gets a tab index of -1, so that code can focus it without adding a Tab stop.
  // To-dos have their box in every variant, while other items have a dot that is left out when
  // raised, together with its column. The minute chip needs a moment and is dropped once the item
  // is approved.
  return (
    <li
      data-item-key={item.key}
      tabIndex={variant === 'pending' ? -1 : undefined}
      className="list-row -mx-2 flex items-start gap-2.5 rounded-control p-2 focus-visible:-outline-offset-2"
    >
      {(isTodo || variant !== 'raised') && (
        <span className="flex h-[1lh] w-4 shrink-0 items-center justify-center">
          {isTodo ? (
            <TodoBox item={item} />
          ) : (
            <span className={cx('size-1.5 rounded-full', dotClassOf(variant, item))} />
          )}
        </span>
      )}
      <div className="flex min-w-0 flex-1 flex-col gap-x-2 gap-y-1 @2xs/rows:flex-row @2xs/rows:items-start">
        <div className="grid min-w-0 flex-1 gap-1">
          <p dir="auto" className={cx('wrap-anywhere', variant === 'approved' ? 'text-secondary' : 'type-strong')}>
            {item.text}
          </p>
          <RowMeta item={item} callUtcYear={context.callUtcYear} />
        </div>
        <div className="flex min-h-7 shrink-0 items-center gap-0.5 empty:hidden @2xs/rows:-my-1">
          {item.moment && variant !== 'approved' && <MinuteChip moment={item.moment} moments={context.moments} />}
          {variant === 'pending' && <ReviewDecisionControls item={item} context={context} />}
          {variant === 'approved' && <ReviewApprovedTag />}
        </div>
      </div>
    </li>
  )
}

/**
 * Pending is tested first, so a failed apply colours the dot only in the approved variant. A
 * raised row never gets here, because it has either a to-do box or no marker.
 */
function dotClassOf(variant: RowVariant, { applyFailed }: ReviewItem): string {
  if (variant === 'pending') return 'bg-warning'
  return applyFailed ? 'bg-destructive' : 'bg-success'
}

function RowMeta({ item, callUtcYear }: { readonly item: ReviewItem; readonly callUtcYear: number | null }) {
  // This hook has to stay above the early return, since React needs the same hooks on every
  // render.
  const faceOf = useCallFaces()
  const meta = rowMetaOf(item, callUtcYear)
  if (!meta) return null
  const { owner, ownerPicture, speaker } = item
  // The picture must belong to the person named by the mark. An owner without a picture therefore
  // gets none, rather than the speaker's face. The speaker's face is looked up only when there is
  // no owner.
  const picture = owner ? ownerPicture : speaker && faceOf(speaker)
  return (
    <p
      data-tip={meta.title ?? undefined}
      className="flex w-fit items-start gap-1.5 type-caption text-muted wrap-anywhere"
    >
      <PersonMark name={owner ?? speaker} picture={picture} size={16} ring={false} />
      {meta.text}
    </p>
  )
}

/**
 * Owner and due date come first, joined by a dot, and either may stand alone. With an owner and a
 * due date the text holds both, and the tooltip spells out the full date. Only when both are
 * missing does the speaker fill the line, worded as having raised a to-do or blocker, but as a
 * bare name for a decision or question. With none of the three the result is null and no line is
 * drawn.
 */
function rowMetaOf(item: ReviewItem, callUtcYear: number | null): { text: string; title: string | null } | null {
  const { section, owner, speaker } = item
  const due = dueDayOf(item, callUtcYear)
  const parts = [owner, due && dueText(due.shown)].filter(Boolean)
  if (parts.length > 0) return { text: parts.join(' · '), title: due && dueText(due.full) }
  if (!speaker) return null
  return { text: section === 'actionItems' || section === 'blockers' ? raisedBy(speaker) : speaker, title: null }
}

function ReviewDecisionControls({ item, context }: Omit<RowProps, 'variant'>) {
  const { viewerMayReview, onApprove, onReject } = context
  // Being pending isn't enough for buttons: the viewer must be allowed to review, and the item
  // must carry an action. Otherwise the row only says where it waits.
  if (!canReview(item, viewerMayReview)) {
    return (
      <span className="flex items-center gap-1.5 ps-1 type-caption text-warning">
        <span className="size-1.5 rounded-full bg-current" />
        {REVIEW_COPY.pendingInInbox}
      </span>
    )
  }
  // An item held without a list can still be rejected, so only the approve button is disabled,
  // with the reason given. Both buttons ignore a click that isn't the first.
  return (
    <>
      <IconButton
        size="icon-small"
        label={approveItemLabel(item.text)}
        data-tip={REVIEW_COPY.approve}
        disabledReason={canApprove(item, viewerMayReview) ? null : REVIEW_COPY.heldWithoutList}
        onClick={(event) => isFirstClick(event) && onApprove(item)}
      >
        <CallIcon name="check" className="size-4" />
      </IconButton>
      <IconButton
        size="icon-small"
        label={rejectItemLabel(item.text)}
        data-tip={REVIEW_COPY.reject}
        onClick={(event) => isFirstClick(event) && onReject(item)}
      >
        <CallIcon name="x" className="size-4" />
      </IconButton>
    </>
  )
}

/**
 * Takes no item, so it reads the same whether the approval has been applied yet or not.
 */
function ReviewApprovedTag() {
  return (
    <Pill tone="green">
      <CallIcon name="check" />
      {REVIEW_COPY.approved}
    </Pill>
  )
}
