/*
 * Renders the saved part of a chat, or what stands in for it while it is closed, loading or
 * failed. Once the history is ready, each row is paired by index with its sender and drawn as a
 * question or an answer, with the "new" line put before the first unread row. Rows may be revealed
 * in stages through `firstRow`, and the component is memoised so that typing or a growing answer
 * doesn't draw them again.
 */
import { Fragment, memo } from 'react'
import { CONVERSATION_COPY } from '../../shared/conversation/conversation-copy'
import { FailedState } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CHAT_COPY } from '../chat-copy'
import type { MessageSender } from '../conversation/senders'
import { SavedFiles } from '../files/saved-files'
import { firstNewRow } from '../preferences/read-marks'
import type { ClosedReason, SavedHistory } from '../store/open-chat'
import { useChatStore } from '../store/use-chat-store'
import { ChatAnswer, ChatQuestion } from './chat-message'

/**
 * The `Record` type makes a new `ClosedReason` a type error until it has a sentence here.
 */
const CLOSED: Record<ClosedReason, string> = {
  'not-found': 'This chat no longer exists. A message here starts a new one.',
  forbidden: 'You no longer have access to this chat.',
  'workspace-archived': 'This chat’s workspace has been archived.',
  'not-provisioned': 'Your account has no workspace yet.',
}

type Props = {
  readonly chatKey: string
  readonly threadId: string | null
  readonly saved: SavedHistory
  /** One for each row. */
  readonly senders: readonly MessageSender[]
  /** The rows before this index are still to come. */
  readonly firstRow: number
  /** Messages by others after this time are new. */
  readonly newLineAt: string | null
  /**
   * Handed to every answer for its "open" controls.
   */
  readonly webLink: string | null
}

/** The messages that the server has saved. No prop changes with a keystroke or a piece. */
export const ChatSaved = memo(function ChatSaved(props: Props) {
  const { chatKey, threadId, saved, senders, firstRow, newLineAt, webLink } = props
  const { retryThread, focusChat } = useChatStore()

  function retry() {
    retryThread(chatKey)
    focusChat(chatKey) // The button is about to go.
  }
  if (saved.status === 'closed') return <p className="mt-4 text-center text-muted">{CLOSED[saved.reason]}</p>
  if (saved.status === 'loading') return <SavedSkeleton />
  // Anything that is not ready by now counts as a failure. The checks above must come first, and
  // after this one `saved.rows` can be read.
  if (saved.status !== 'ready') {
    return (
      <div className="my-auto">
        <FailedState onRetry={retry}>{CHAT_COPY.threadFailed}</FailedState>
      </div>
    )
  }

  // The callback tells which rows are the viewer's own, because only messages by others count as
  // new.
  const firstNewId = firstNewRow(saved.rows, (index) => senders[index]?.row.kind === 'you', newLineAt)
  // The note on older messages waits for `firstRow` to reach 0. Until then, rows that are already
  // loaded are still to appear above.
  return (
    // One block, so that a growing answer below doesn't make the browser place every row again.
    <div className="flow-root contain-layout">
      {saved.hasOlder && firstRow === 0 && (
        <p className="mt-4 text-center text-muted type-caption">{CHAT_COPY.olderMessages}</p>
      )}
      {saved.rows.map((row, index) => {
        const sender = senders[index]
        // Early rows are skipped here and not sliced off, so that `index` still fits `senders`.
        // With `firstRow` at 40, rows 0 to 39 give null and row 40 takes `senders[40]`. A row
        // without a sender is left out too.
        if (!sender || index < firstRow) return null
        // The line for new messages belongs to its row, so it appears only once that row is shown.
        // Saved answers are passed as `done`, which gives them their action buttons at once.
        return (
          <Fragment key={row.id}>
            {row.id === firstNewId && <NewLine />}
            {row.kind === 'answer' ? (
              <ChatAnswer markdown={row.markdown} tools={row.tools} sender={sender} webLink={webLink} done />
            ) : (
              <ChatQuestion
                text={row.text}
                files={<SavedFiles threadId={threadId} attachments={row.attachments} />}
                sender={sender}
              >
                {row.unanswered && <p className="text-destructive type-caption">{CONVERSATION_COPY.unanswered}</p>}
              </ChatQuestion>
            )}
          </Fragment>
        )
      })}
    </div>
  )
})

/**
 * The rule carries the label and the visible word is hidden from screen readers, so the line is
 * announced once.
 */
function NewLine() {
  return (
    <div className="mt-4 flex items-center gap-2 text-destructive">
      <hr aria-label={CHAT_COPY.newLineLabel} className="grow border-current opacity-50" />
      <span aria-hidden className="font-semibold type-caption">
        {CHAT_COPY.newLine}
      </span>
    </div>
  )
}

/**
 * The bones mimic a short exchange: a question at the end of the row, then two lines of an answer.
 * The status gives the same news in words.
 */
function SavedSkeleton() {
  return (
    <div className="mt-4 flex flex-col gap-2">
      <SkeletonStatus>{CHAT_COPY.threadLoading}</SkeletonStatus>
      <Bone className="mb-4 h-9 w-1/3 self-end" />
      <Bone className="h-3.5 w-3/4" />
      <Bone className="h-3.5 w-2/3" />
    </div>
  )
}
