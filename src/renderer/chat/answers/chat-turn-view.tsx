/*
 * Shows one exchange from this page: the question, the answer so far, and any problem with it.
 * `turnView` works out from the turn which of these to show, and the drawing is left to the
 * components that saved rows use too. Around it, `useHoldWhileMarked` watches the selection and
 * delays the change to saved rows while the reader has text of this turn marked.
 */
import { memo, useEffect, useRef, useSyncExternalStore } from 'react'
import { OpenInVemra } from '../../shared/controls/open-in-vemra'
import { CONVERSATION_COPY } from '../../shared/conversation/conversation-copy'
import { useChatCards } from '../cards/chat-cards'
import { CHAT_COPY } from '../chat-copy'
import { answerSender, questionSender, type SenderBook } from '../conversation/senders'
import { SentFiles } from '../files/local-file'
import type { ChatTurn } from '../store/open-chat'
import { ChatAnswer, ChatQuestion } from './chat-message'
import { shownMarkdown, turnView } from './turn-view'

/** New messages of colleagues wait as long. */
const MARKED_HOLD_MS = 15_000

type Props = {
  readonly turn: ChatTurn
  readonly book: SenderBook
  readonly webLink: string | null
  /** The message before it is the viewer's too. */
  readonly followsViewer: boolean
  /** Whether a screen reader is told of its problem. */
  readonly announce: boolean
}

/** A message that was sent from this page, and its answer as far as it has come. */
export const ChatTurnView = memo(function ChatTurnView({ turn, book, webLink, followsViewer, announce }: Props) {
  const view = turnView(turn)
  const { answer, working, stopped, problem } = view
  // `done` follows the end reason and not `working`: a turn cancelled before its answer began is
  // not working, yet has nothing to copy. The answer always shows its sender, as the question
  // stands right before it. The note that it was stopped needs some answer text above it.
  return (
    <div ref={useHoldWhileMarked(working)}>
      <ChatQuestion
        text={turn.message}
        files={<SentFiles files={turn.files} />}
        sender={{ row: questionSender(book), first: !followsViewer }}
      />
      {view.answerShown && (
        <ChatAnswer
          markdown={shownMarkdown(view)}
          tools={answer.tools}
          sender={{ row: answerSender(book, turn.handoff?.agentId), first: true }}
          webLink={webLink}
          working={working}
          done={answer.ended !== null}
        >
          {stopped && answer.markdown !== '' && (
            <p className="text-muted italic type-caption">{CONVERSATION_COPY.stopped}</p>
          )}
        </ChatAnswer>
      )}
      {problem && (
        <div
          role={announce ? 'alert' : undefined}
          className="tone-red mt-3 w-fit max-w-full space-y-2 rounded-card px-3 py-2"
        >
          <p className="wrap-anywhere">{problem.text}</p>
          {problem.openInVemra && <OpenInVemra href={webLink} noLinkTitle={CHAT_COPY.noLink} />}
        </div>
      )}
    </div>
  )
})

/** Words that are marked in a turn would lose their marking when it becomes saved rows. */
function useHoldWhileMarked(working: boolean) {
  const ref = useRef<HTMLDivElement>(null)
  const { holdTurns } = useChatCards()
  // The snapshot is a plain boolean, so a change of selection elsewhere on the page causes no new
  // render.
  const isMarked = useSyncExternalStore(followSelection, () => {
    const selection = document.getSelection()
    // Only the anchor, where the marking began, is tested. A selection dragged from this turn into
    // the next belongs to this one. With no selection, or before the element is mounted, the
    // result is false.
    return selection?.isCollapsed === false && ref.current?.contains(selection.anchorNode) === true
  })
  useEffect(() => {
    // Nothing is held while the answer grows. When `working` turns false the effect runs again and
    // takes the hold then.
    if (!isMarked || working) return
    const release = holdTurns()
    // The hold ends after this time even if the words stay marked. Extending the selection leaves
    // `isMarked` true, so the time doesn't start again.
    const timer = setTimeout(release, MARKED_HOLD_MS)
    return () => {
      clearTimeout(timer)
      // Runs when the marking goes or the turn unmounts, possibly after the timer has fired, so
      // `release` has to bear a second call.
      release()
    }
  }, [isMarked, working, holdTurns])
  return ref
}

/**
 * Kept outside the hook for a stable identity; with a new function on each render React would
 * subscribe again every time.
 */
function followSelection(onChange: () => void) {
  document.addEventListener('selectionchange', onChange)
  return () => document.removeEventListener('selectionchange', onChange)
}
