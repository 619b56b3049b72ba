/*
 * Draws a call's questions and answers as one column. Saved rows come first, then the live
 * exchange, which is turned into the same kind of entries so that both go through the same
 * components. Follow-up questions hang under the last answer, and a click on one hands its label
 * back to the owner. The pieces are memoised, because a streaming answer renders the list again
 * and again while the older entries stay the same.
 */
import { CornerDownRight } from 'lucide-react'
import { memo, type ReactNode, useMemo } from 'react'
import type { AnswerTool, AskRow } from '../../../bridge/answers/ask-row'
import type { FoldedAnswer } from '../../shared/conversation/fold-pieces'
import { MessageLinks } from '../../shared/conversation/message-links'
import { toolSummary } from '../../shared/conversation/tool-summary'
import { cx } from '../../shared/cx'
import { AgentFace } from '../../shared/faces/agent-face'
import { useAgentFace } from '../../shared/faces/agent-faces-provider'
import { PersonMark } from '../../shared/faces/person-mark'
import { useOwnPhoto } from '../../shared/faces/person-photo'
import { passFocusOn } from '../../shared/focus/pass-focus-on'
import { StripIcon } from '../../shared/icons/strip-icon'
import { StreamedMarkdown } from '../../shared/markdown/streamed-markdown'
import { SummaryMarkdown } from '../../shared/markdown/summary-markdown'
import type { Moments } from '../transcript/use-call-transcript'
import { ASK_COPY } from './ask-copy'
import { AskMinuteChip } from './ask-moments'

/** The turn as the conversation shows it. */
export type LiveExchange = {
  /** Null once the saved rows show it. */
  readonly question: string | null
  readonly answer: FoldedAnswer
  /**
   * True only until the first text arrives; tool steps alone don't end it.
   */
  readonly thinking: boolean
  /**
   * Set once the answer has really ended as cancelled, not when the stop is requested.
   */
  readonly stopped: boolean
}

type Props = {
  readonly rows: readonly AskRow[]
  readonly live: LiveExchange | null
  readonly viewerName: string
  readonly moments: Moments | null
  readonly nextSteps: readonly string[]
  readonly onNextStep: (label: string) => void
}

/**
 * What both sources are reduced to. A saved answer has no `thinking` or `streaming`, so it counts
 * as complete. The two omitted props are added when the entry is drawn.
 */
type Entry =
  | { readonly kind: 'question'; readonly text: string; readonly unanswered: boolean }
  | ({ readonly kind: 'answer' } & Omit<AnswerProps, 'moments' | 'children'>)

export const AskConversation = memo(function AskConversation(props: Props) {
  const { rows, live, viewerName, moments, nextSteps, onNextStep } = props
  // Live entries go last, which keeps the places steady. After 4 saved rows the live question is
  // at place 4 and its answer at 5; once the question is saved, the rows fill 0 to 4 and the live
  // answer is still at 5.
  const entries: readonly Entry[] = [...rows, ...(live ? liveEntries(live) : [])]
  // Undefined, not an empty list, when there is nothing to offer. Entries other than the last get
  // undefined too, so their props stay equal and the memo can skip them.
  const steps = nextSteps.length > 0 ? <AskNextSteps labels={nextSteps} onTake={onNextStep} /> : undefined

  // Keyed by place, not by id: when a streamed exchange comes back as saved rows, its elements stay. Nothing is
  // rendered or announced a second time, and a focused chip keeps the focus.
  const rowAt = (entry: Entry, place: number) =>
    entry.kind === 'question' ? (
      <Question key={place} text={entry.text} unanswered={entry.unanswered} viewerName={viewerName} />
    ) : (
      <Answer
        key={place}
        markdown={entry.markdown}
        tools={entry.tools}
        thinking={entry.thinking}
        streaming={entry.streaming}
        moments={moments}
      >
        {place === entries.length - 1 ? steps : undefined}
      </Answer>
    )
  return <div className="flex flex-col gap-5">{entries.map(rowAt)}</div>
})

/**
 * Gives none to three entries. A question that is saved already, with the text "Be" and a stop,
 * gives two: the partial answer, then the stopped note.
 */
function liveEntries({ question, answer: { markdown, tools, ended }, thinking, stopped }: LiveExchange): Entry[] {
  const entries: Entry[] = []
  if (question !== null) entries.push({ kind: 'question', text: question, unanswered: false })
  // An answer with no text, no steps and no thinking is left out, or the agent's face would stand
  // beside nothing.
  if (markdown !== '' || tools.length > 0 || thinking) {
    entries.push({ kind: 'answer', markdown, tools, thinking, streaming: ended === null })
  }
  // An entry of its own, so the note's Markdown can't run into a partial answer that was cut off
  // in the middle of its formatting.
  if (stopped) entries.push({ kind: 'answer', markdown: `*${ASK_COPY.stopped}*`, tools: [] })
  return entries
}

type QuestionProps = { readonly text: string; readonly unanswered: boolean; readonly viewerName: string }

/**
 * The name is empty when the viewer isn't known, and a dot then stands in for it. Its props are
 * plain strings and a boolean, so the memo holds even when the rows are read again.
 */
const Question = memo(function Question({ text, unanswered, viewerName }: QuestionProps) {
  return (
    <div className="flex items-start justify-end gap-3 ps-11">
      <div className="flex min-w-0 flex-col items-end gap-2">
        <div className="measure w-fit min-w-0 max-w-full rounded-menu bg-selected px-3 py-1.5">
          <span className="sr-only">{ASK_COPY.you}: </span>
          <SummaryMarkdown links>{text}</SummaryMarkdown>
        </div>
        <MessageLinks markdown={text} end />
        {unanswered && <p className="-mt-1 type-caption text-muted">{ASK_COPY.unanswered}</p>}
      </div>
      <PersonMark name={viewerName || '·'} picture={useOwnPhoto()} size={32} ring={false} />
    </div>
  )
})

type AnswerProps = {
  readonly markdown: string
  readonly tools: readonly AnswerTool[]
  readonly thinking?: boolean
  /** Link cards wait for the end, since an address may still be half written. */
  readonly streaming?: boolean
  readonly moments: Moments | null
  readonly children?: ReactNode
}

const Answer = memo(function Answer({ markdown, tools, thinking, streaming, moments, children }: AnswerProps) {
  const face = useAgentFace({ agentName: null })
  // Kept the same function until `moments` changes. Without moments it is undefined, and cited
  // times get no chip.
  const renderMoment = useMemo(
    () => (moments ? (label: string) => <AskMinuteChip label={label} moments={moments} /> : undefined),
    [moments],
  )
  return (
    <div className="flex items-start gap-3">
      <AgentFace face={face} size={32} />
      <div className="flex min-h-8 min-w-0 flex-1 flex-col justify-center gap-2">
        {markdown !== '' && (
          // Busy while it grows, and then added anew: a screen reader tells the whole answer once.
          <div ref={passFocusOn} key={streaming ? 'growing' : 'whole'} aria-busy={streaming} className="measure pt-1">
            <span className="sr-only">{ASK_COPY.agentName}: </span>
            <StreamedMarkdown links renderMoment={renderMoment}>
              {markdown}
            </StreamedMarkdown>
          </div>
        )}
        {!streaming && <MessageLinks markdown={markdown} />}
        {tools.length > 0 && <ToolRows tools={tools} />}
        {thinking && <Thinking />}
        {children}
      </div>
    </div>
  )
})

/**
 * Shared by the tool steps and the thinking line, so that their dots and text line up.
 */
const STEP_CLASS = 'flex items-baseline gap-2 type-caption wrap-anywhere'
const DOT_CLASS = 'size-1.5 shrink-0 -translate-y-px rounded-full'

function ToolRows({ tools }: { readonly tools: readonly AnswerTool[] }) {
  return (
    <ul className="grid gap-1">
      {tools.map(({ name, outcome }, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: saved steps have no id, and steps are only added at the end.
        <li key={at} className={cx(STEP_CLASS, 'text-muted')}>
          <span aria-hidden className={cx(DOT_CLASS, outcome.kind === 'failed' ? 'bg-destructive' : 'bg-edge')} />
          {toolSummary(name, outcome)}
        </li>
      ))}
    </ul>
  )
}

function Thinking() {
  return (
    <p role="status" className={cx(STEP_CLASS, 'text-secondary')}>
      <span aria-hidden className={cx(DOT_CLASS, 'bg-accent motion-safe:animate-pulse')} />
      {ASK_COPY.thinking}
    </p>
  )
}

/**
 * The label is both the React key and what is sent, so duplicates are dropped first; the first of
 * each keeps its place.
 */
function AskNextSteps({
  labels,
  onTake,
}: {
  readonly labels: readonly string[]
  readonly onTake: Props['onNextStep']
}) {
  return (
    <ul aria-label={ASK_COPY.nextStepsLabel} className="-ms-2 grid justify-items-start">
      {[...new Set(labels)].map((label) => (
        <li key={label}>
          <button
            type="button"
            onClick={() => onTake(label)}
            className="flex items-start gap-2 rounded-control px-2 py-1 text-start text-secondary transition-colors duration-80 wrap-anywhere hover:bg-hover hover:text-primary focus-visible:-outline-offset-2 any-pointer-coarse:py-3"
          >
            <StripIcon icon={CornerDownRight} size={14} className="h-[1lh] shrink-0" />
            {label}
          </button>
        </li>
      ))}
    </ul>
  )
}
