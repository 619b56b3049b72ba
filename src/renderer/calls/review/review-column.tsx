import { type Ref, useId, useRef, useState } from 'react'
import type { PushContext } from '../todos/push-todos-control'
import { TodosPanel } from '../todos/todos-panel'
import { KindPanelBody, type KindPanelProps } from './kind-panel-body'
import { KIND_LABELS, pendingSuffix } from './review-copy'
import type { ReviewSection } from './review-items'
import type { ReviewKind } from './review-kinds'
import type { PaneRowContext } from './review-row'
import { type Announcement, useReviewDecisionHandlers } from './use-review-decision-handlers'
import type { ReviewDecisions } from './use-review-decisions'

type Props = {
  readonly kinds: readonly ReviewKind[]
  /** The one kind to show. */
  readonly only: ReviewSection
  readonly context: PaneRowContext
  readonly decisions: ReviewDecisions
  readonly push: PushContext
  readonly sectionRef: (section: ReviewSection) => Ref<HTMLElement>
}

export function ReviewColumn({ kinds, only, context, decisions, push, sectionRef }: Props) {
  const baseId = useId()
  const rootRef = useRef<HTMLDivElement>(null)
  // Kept per section and above the keyed `ReviewKindSection`, which remounts when `only` changes.
  // An approved list that was opened is therefore still open on return; a missing entry means
  // closed.
  const [openApproved, setOpenApproved] = useState<Partial<Record<ReviewSection, boolean>>>({})
  const pendingBlockId = (section: ReviewSection) => `${baseId}-pending-${section}`
  const handlers = useReviewDecisionHandlers(decisions, rootRef, pendingBlockId)
  const { onApprove, onReject, onApproveKind, announce } = handlers

  // May be undefined when no kind matches; then only the status region is drawn.
  const kind = kinds.find(({ section }) => section === only)
  const message = decisions.message?.section === only ? decisions.message : null
  return (
    <div ref={rootRef}>
      {kind && (
        <ReviewKindSection
          key={only}
          ref={sectionRef(only)}
          kind={kind}
          approvedOpen={openApproved[only] ?? false}
          onToggleApproved={() => setOpenApproved((open) => ({ ...open, [only]: !open[only] }))}
          context={{ ...context, onApprove, onReject }}
          decisions={{ message, onApproveKind, pendingBlockId, push, announce }}
        />
      )}
      <ReviewStatusRegion announcement={handlers.announcement} />
    </div>
  )
}

function ReviewKindSection({ ref, ...props }: KindPanelProps & { readonly ref: Ref<HTMLElement> }) {
  const headingId = useId()
  const { section, items, pending } = props.kind
  return (
    <section ref={ref} data-section={section} aria-labelledby={headingId} className="py-4">
      <h2 id={headingId} className="sr-only">
        {KIND_LABELS[section]} {items.length}
        {pending.length > 0 && pendingSuffix(pending.length)}
      </h2>
      {section === 'actionItems' ? <TodosPanel {...props} /> : <KindPanelBody {...props} />}
    </section>
  )
}

/**
 * A new `seq` replaces the span, so the same text twice in a row still changes the region. The
 * paragraph around it stays mounted, as screen readers watch an existing live region for changes.
 */
function ReviewStatusRegion({ announcement: { text, seq } }: { readonly announcement: Announcement }) {
  return (
    <p role="status" className="sr-only">
      <span key={seq}>{text}</span>
    </p>
  )
}
