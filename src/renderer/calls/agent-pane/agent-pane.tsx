/*
 * Puts a call's summary, review and questions behind one row of tabs, and decides which panel
 * shows, where it scrolls and what has the focus. The call's items pass through the review
 * decisions and are then grouped into kinds, from which the tabs, the next steps and the review
 * column are drawn. A click sets the state and leaves a request in `afterRender`, which a layout
 * effect carries out, because a panel that is still hidden can't be scrolled to or focused. The
 * review kinds share one scrolling panel, so the section spy also moves the active tab as the
 * reader scrolls.
 */
import { memo, type RefObject, useId, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import type { CallDetail } from '../../../bridge/calls/call-record'
import { AskBar } from '../ask/ask-bar'
import { askMomentsOf } from '../ask/ask-moments'
import { AskPanel } from '../ask/ask-panel'
import { useAskSession } from '../ask/use-ask-session'
import { ReviewColumn } from '../review/review-column'
import { KIND_LABELS, pendingSuffix, REVIEW_COPY } from '../review/review-copy'
import { nextStepsOf, type ReviewSection, toReviewItems } from '../review/review-items'
import {
  initialKindOf,
  kindsInDisplayOrder,
  REVIEW_DISPLAY_ORDER,
  type ReviewKind,
  reviewKindsOf,
} from '../review/review-kinds'
import { CountChip } from '../review/section-notices'
import { useReviewDecisions } from '../review/use-review-decisions'
import { NextSteps } from '../todos/next-steps'
import type { Moments } from '../transcript/use-call-transcript'
import { AGENT_PANE_COPY } from './agent-pane-copy'
import { CallSummaryBody } from './call-summary-body'
import { type PaneTab, PaneTabs } from './pane-tabs'
import { useSectionSpy } from './use-section-spy'

type Props = {
  readonly call: CallDetail
  readonly moments: Moments
  readonly callsAreaOff: boolean
  /** Resolves to true once a read at least as new as this one is on screen. */
  readonly onRefresh: () => Promise<boolean>
}

/** What can only be done once the chosen panel has been rendered. */
type AfterRender =
  { readonly kind: 'reveal' | 'focus-ask' } | { readonly kind: 'jump' | 'settle'; readonly section: ReviewSection }

const SUMMARY_TAB: PaneTab = { id: 'summary', label: AGENT_PANE_COPY.summaryTab, panelId: 'summary' }

/** The left half of a call's page: the summary, the review of what the call led to, and questions about it. */
export const AgentPane = memo(function AgentPane({ call, moments, callsAreaOff, onRefresh }: Props) {
  const baseId = useId()
  const viewerMayReview = call.viewerMayReview === true
  // Taken in UTC, so the result doesn't depend on the viewer's time zone. A call late on New
  // Year's Eve in New York already counts towards the next year.
  const callUtcYear = call.startedAtISO === null ? null : new Date(call.startedAtISO).getUTCFullYear()
  // Converted again only when a read brings another array, not with every decision.
  const readItems = useMemo(() => toReviewItems(call.structuredItems), [call.structuredItems])
  const decisions = useReviewDecisions(
    { callId: call.callId, title: callDisplayTitle(call) },
    readItems,
    viewerMayReview,
    onRefresh,
  )
  const kinds = reviewKindsOf(decisions.items, call)

  const [panel, setPanel] = useState<'summary' | 'review' | 'ask'>('review')
  // Chosen on the first render alone, so that later decisions or reads don't move the reader to
  // another section.
  const [section, setSection] = useState(() => initialKindOf(kinds))
  const [askOpened, setAskOpened] = useState(false)
  // The panel opens at its top, where the first section already is. Another section has to be
  // brought up first, without a smooth scroll.
  const [afterRender, setAfterRender] = useState<AfterRender | null>(
    section === REVIEW_DISPLAY_ORDER[0] ? null : { kind: 'settle', section },
  )
  const paneRef = useRef<HTMLElement>(null)
  const boxRef = useRef<HTMLTextAreaElement>(null)
  // Both `order` and `onSpy` keep their identity here, a constant and a state setter. An inline
  // function would build a new spy on each render.
  const { sectionRef, jumpTo, settleOn } = useSectionSpy({
    order: REVIEW_DISPLAY_ORDER,
    active: panel === 'review',
    onSpy: setSection,
  })

  // Runs before the browser paints, so the new panel isn't seen at its old position. Each click
  // stores a new object, so pressing the same tab twice jumps twice, while other renders repeat
  // nothing.
  useLayoutEffect(() => {
    // Where the whole page scrolls, the start of the new panel may lie far above what is in view.
    if (afterRender?.kind === 'reveal' || afterRender?.kind === 'focus-ask') {
      paneRef.current?.querySelector('[role="tabpanel"]:not([hidden])')?.scrollIntoView({ block: 'start' })
    }
    if (afterRender?.kind === 'focus-ask') boxRef.current?.focus()
    if (afterRender?.kind === 'jump') jumpTo(afterRender.section)
    if (afterRender?.kind === 'settle') settleOn(afterRender.section)
  }, [afterRender, jumpTo, settleOn])

  function showTab(tabId: string) {
    // A tab id is either a review section or the summary, so finding none means the summary.
    const next = REVIEW_DISPLAY_ORDER.find((candidate) => candidate === tabId)
    setPanel(next ? 'review' : 'summary')
    if (!next) return setAfterRender({ kind: 'reveal' })
    // A message belongs to one section, and goes when another is opened. The summary has returned
    // above, so a visit there keeps it.
    if (decisions.message?.section !== next) decisions.clearMessage()
    setSection(next)
    setAfterRender({ kind: 'jump', section: next })
  }

  // The three updates land in one render, so the text box exists by the time the effect focuses
  // it. `askOpened` isn't set back, which keeps the session and its panel mounted when the reader
  // goes elsewhere.
  function openAsk() {
    setAskOpened(true)
    setPanel('ask')
    setAfterRender({ kind: 'focus-ask' })
  }

  // The next steps come from the items with decisions applied, so they follow a decision before
  // the next read arrives.
  const summary = (
    <div className="flex flex-col gap-5 py-4">
      <CallSummaryBody
        summaryMarkdown={call.summaryMarkdown}
        summaryStatus={call.sectionStatuses.find((row) => row.section === 'summary')}
      />
      <NextSteps
        steps={nextStepsOf(decisions.items)}
        absence={kinds.find((kind) => kind.section === 'actionItems')?.notices.absence ?? null}
        {...{ callUtcYear, moments }}
      />
    </div>
  )
  const review = (
    <ReviewColumn
      only={section}
      context={{ viewerMayReview, callUtcYear, moments }}
      push={{ callId: call.callId, callsAreaOff, onRefresh, onMessage: decisions.showMessage }}
      {...{ kinds, decisions, sectionRef }}
    />
  )
  const ask = <CallAsk enabled={askOpened} showing={panel === 'ask'} {...{ call, moments, boxRef }} />

  // For the questions `activeId` is null: no tab is selected, and `shownPanel` says what to show.
  return (
    <section ref={paneRef} aria-label={AGENT_PANE_COPY.regionLabel} className="flex h-full flex-col">
      <PaneTabs
        tabs={[SUMMARY_TAB, ...kindsInDisplayOrder(kinds).map(kindTab)]}
        panels={[
          { id: 'summary', content: summary },
          { id: 'review', label: REVIEW_COPY.kindsLabel, content: review },
          { id: 'ask', label: AGENT_PANE_COPY.askTab, content: ask },
        ]}
        ariaLabel={AGENT_PANE_COPY.tablistLabel}
        activeId={{ summary: SUMMARY_TAB.id, review: section, ask: null }[panel]}
        shownPanel={panel}
        onChange={showTab}
        domId={(part, id) => `${baseId}-${part}-${id}`}
      />
      <AskBar hidden={panel === 'ask'} onOpen={openAsk} />
    </section>
  )
})

/**
 * Every kind names the same panel, so its tab scrolls within the review instead of swapping
 * panels. The chip counts all items, and a hidden text adds the waiting ones: 5 items with 2
 * pending show 5, and the 2 is for screen readers.
 */
function kindTab({ section, items, pending }: ReviewKind): PaneTab {
  const trailing = (
    <>
      <CountChip count={items.length} attention={pending.length > 0} />
      {pending.length > 0 && <span className="sr-only">{pendingSuffix(pending.length)}</span>}
    </>
  )
  return { id: section, label: KIND_LABELS[section], panelId: 'review', trailing }
}

type CallAskProps = Pick<Props, 'call' | 'moments'> & {
  readonly enabled: boolean
  readonly showing: boolean
  readonly boxRef: RefObject<HTMLTextAreaElement | null>
}

/** Holds the session, so that a keystroke or a piece of an answer renders nothing else of the pane. */
function CallAsk({ call: { callId, transcriptRows }, moments, enabled, showing, boxRef }: CallAskProps) {
  // A hook can't be called conditionally, so the session exists from the start and `enabled` holds
  // it back until the panel is first opened.
  const session = useAskSession(callId, enabled)
  // Kept between renders, so that a growing answer doesn't hand the panel new moments with each
  // piece.
  const askMoments = useMemo(() => askMomentsOf(moments, transcriptRows), [moments, transcriptRows])
  return (
    <div className="h-160 max-h-[calc(100cqh-var(--call-top-bar)-3.5rem)] min-h-64 @3xl/call-page:h-full @3xl/call-page:max-h-none">
      {enabled && <AskPanel session={session} moments={askMoments} {...{ showing, boxRef }} />}
    </div>
  )
}
