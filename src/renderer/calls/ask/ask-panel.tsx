/*
 * Puts a call's ask session on screen: the scrolling conversation, the error line and the text
 * field, with a welcome and suggestions while the thread is empty. The session owns the thread,
 * the turn and the draft; the panel derives from them what to show and passes questions back
 * through `ask`. That returns whether the question was taken, and the panel clears the draft or
 * moves the focus only then.
 */
import { type RefObject, useCallback, useMemo, useRef } from 'react'
import type { AskRow } from '../../../bridge/answers/ask-row'
import { NEXT_STEP_LIMIT } from '../../../bridge/answers/stream-piece'
import { FilterChip } from '../../shared/controls/chips'
import { RetryButton } from '../../shared/controls/retry-button'
import { AskBox } from '../../shared/conversation/ask-box'
import { LatestButton } from '../../shared/conversation/latest-button'
import { useFollowNewest } from '../../shared/conversation/use-follow-newest'
import { useHistoryBusy } from '../../shared/conversation/use-history-busy'
import { AgentFace } from '../../shared/faces/agent-face'
import { useAgentFace } from '../../shared/faces/agent-faces-provider'
import { FormError } from '../../shared/fields/form-error'
import { useAuthState } from '../../shared/reads/use-remote-state'
import { Bone } from '../../shared/states/skeleton'
import type { Moments } from '../transcript/use-call-transcript'
import { AskConversation, type LiveExchange } from './ask-conversation'
import { ASK_COPY, ASK_SUGGESTIONS, welcomeLine } from './ask-copy'
import type { AskSession } from './use-ask-session'

type Props = {
  readonly session: AskSession
  readonly moments: Moments | null
  /** The panel stays mounted while another one is shown. */
  readonly showing: boolean
  /** Lets the owner focus the text field. */
  readonly boxRef?: RefObject<HTMLTextAreaElement | null>
}

export function AskPanel({ session, moments, showing, boxRef }: Props) {
  const { thread, rows, turn, answer, busy, offered, error, ask, setAskDraft } = session
  const ownBoxRef = useRef<HTMLTextAreaElement>(null)
  // An owner's ref wins, so that the owner and the panel focus the same field.
  const box = boxRef ?? ownBoxRef
  const viewerName = useViewerName()

  // Memoised, so that typing doesn't render the conversation.
  const live = useMemo((): LiveExchange | null => {
    // `thinking` lasts until the first text. `stopped` needs both the request to stop and an end
    // as 'cancelled', so an answer that finished before the stop took hold gets no stopped note.
    if (!turn || !answer) return null
    return {
      question: turn.questionSaved ? null : turn.question,
      answer,
      thinking: busy && answer.markdown === '',
      stopped: turn.stopping && answer.ended === 'cancelled',
    }
  }, [turn, answer, busy])
  const nextSteps = useMemo(() => nextStepsToShow(rows, live, busy, offered), [rows, live, busy, offered])
  // The clicked button goes away once the question is taken, so the focus moves to the field. If
  // the question is refused, the focus stays where it is.
  const onNextStep = useCallback((label: string) => ask(label) && box.current?.focus(), [ask, box])

  // Sums up what can change the conversation's height. Joined into a string, it is equal between
  // renders that change none of it. The length of the text is enough, since a streamed answer
  // grows.
  const revision = [
    [thread.status, rows.length, rows.at(-1)?.id],
    [live?.question, answer?.markdown.length, answer?.tools.length, live?.thinking, live?.stopped],
    [nextSteps.length, busy], // Link cards and the error line take their room when the answer ends.
  ].join()
  const { scrollerRef, onScroll, showLatest, jumpToLatest } = useFollowNewest(
    revision,
    showing,
    turn?.requestId ?? null,
  )

  const historyBusy = useHistoryBusy(thread.status === 'loading', rows.length > 0)
  const hasEntries = rows.length > 0 || live !== null
  // Needs a thread that has been read, so the welcome and the suggestions don't flash up while
  // loading or after a failed read.
  const isEmpty = thread.status === 'ready' && !hasEntries

  function retryRead() {
    session.retryRead()
    box.current?.focus() // The button is about to unmount.
  }

  // Only fills the field, replacing its text, so the viewer can edit the question before sending
  // it. A follow-up question is sent at once.
  function suggest(question: string) {
    setAskDraft(question)
    box.current?.focus()
  }

  return (
    <div className="flex h-full min-h-0 flex-col">
      <p className="pt-3 pb-2 type-caption text-muted">{ASK_COPY.intro}</p>
      {thread.status === 'failed' && (
        <div className="flex flex-wrap items-center justify-between gap-2 py-2">
          <FormError>{ASK_COPY.loadFailed}</FormError>
          <RetryButton onClick={retryRead} />
        </div>
      )}
      <div className="relative min-h-0 flex-1">
        <div
          ref={scrollerRef}
          role="log"
          aria-label={ASK_COPY.logLabel}
          aria-relevant="additions"
          aria-busy={historyBusy}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls the conversation from here.
          tabIndex={0}
          onScroll={onScroll}
          className="relative h-full overflow-y-auto rounded-control py-3 pe-2 focus-visible:-outline-offset-2"
        >
          {thread.status === 'loading' && !hasEntries && <LoadingBars />}
          {isEmpty && <Welcome viewerName={viewerName} />}
          {hasEntries && <AskConversation {...{ rows, live, viewerName, moments, nextSteps, onNextStep }} />}
        </div>
        {showLatest && !isEmpty && <LatestButton onClick={jumpToLatest} />}
      </div>
      <div className="flex flex-col gap-2 pt-1">
        {error && <FormError>{error}</FormError>}
        <Composer session={session} isEmpty={isEmpty} boxRef={box} />
        {isEmpty && (
          <fieldset aria-label={ASK_COPY.suggestionsLabel} className="flex min-w-0 flex-wrap gap-2 py-1">
            {ASK_SUGGESTIONS.map((question) => (
              <FilterChip key={question} onClick={() => suggest(question)}>
                {question}
              </FilterChip>
            ))}
          </fieldset>
        )}
      </div>
    </div>
  )
}

/**
 * Falls back from the name to the part of the email before the @. A name of nothing but spaces
 * counts as none. Empty when signed out, which the conversation and the welcome each cover with a
 * substitute.
 */
function useViewerName(): string {
  const auth = useAuthState()
  if (auth.status !== 'signed-in') return ''
  return auth.user.name?.trim() || auth.user.email.replace(/@.*/, '').trim()
}

/**
 * Offers nothing while an answer is running, or when the thread ends with a question.
 */
function nextStepsToShow(
  rows: readonly AskRow[],
  live: LiveExchange | null,
  busy: boolean,
  offered: readonly string[],
): readonly string[] {
  if (busy) return []
  // A live answer speaks for itself: its own steps count if it finished, and one that was
  // cancelled or broke off offers none, even if older rows have some.
  if (live) return live.answer.ended === 'finished' ? live.answer.nextSteps : []
  if (rows.at(-1)?.kind !== 'answer') return []
  // The newest answer that has steps is used, not just the last one. With steps on the second
  // answer and none on the third, the second's are shown. `offered` counts only when no saved
  // answer has any.
  const saved = rows.filter((row) => row.kind === 'answer').findLast(({ nextSteps }) => nextSteps.length > 0)
  return (saved?.nextSteps ?? offered).slice(0, NEXT_STEP_LIMIT)
}

function LoadingBars() {
  return (
    <div className="flex flex-col gap-5">
      <Bone className="h-16 w-4/5" />
      <Bone className="h-8 w-1/2 self-end" />
      <Bone className="h-20 w-4/5" />
    </div>
  )
}

/**
 * An empty name splits into one empty string, which gives way to the general word for a person.
 */
function Welcome({ viewerName }: { readonly viewerName: string }) {
  const [firstName] = viewerName.split(/\s/)
  return (
    <div className="flex h-full flex-col items-center justify-center gap-3 text-center">
      <AgentFace face={useAgentFace({ agentName: null })} size={40} />
      <h2 className="type-title text-balance">{welcomeLine(firstName || ASK_COPY.someone)}</h2>
    </div>
  )
}

type ComposerProps = Required<Pick<Props, 'session' | 'boxRef'>> & { readonly isEmpty: boolean }

function Composer({ session, isEmpty, boxRef }: ComposerProps) {
  const { turn, busy, askDraft, setAskDraft, ask, stop } = session
  // `busy` is needed as well: a stopped turn keeps its `stopping` mark after it has ended, and the
  // field would otherwise stay in its stopping state.
  const stopping = busy && turn?.stopping === true
  const placeholder = isEmpty ? ASK_COPY.emptyPlaceholder : ASK_COPY.placeholder
  const stopButton = {
    label: stopping ? ASK_COPY.stoppingLabel : ASK_COPY.stopLabel,
    title: stopping ? ASK_COPY.stoppingTitle : ASK_COPY.stopTitle,
    stopping,
    onStop: stop,
  }
  // The draft is emptied only when `ask` takes the question, so a refused one isn't lost. The
  // field can still be typed in during an answer; just sending is blocked.
  return (
    <AskBox
      label={ASK_COPY.messageLabel}
      placeholder={stopping ? ASK_COPY.stoppingPlaceholder : placeholder}
      value={askDraft}
      onChange={setAskDraft}
      onSend={(text) => ask(text) && setAskDraft('')}
      sendLabel={ASK_COPY.sendLabel}
      sendBlocked={busy}
      stop={busy ? stopButton : null}
      textareaRef={boxRef}
    />
  )
}
