/*
 * Draws the comments and activity of one task. `streamItems` splits the data into the pinned
 * comment, the ordered items and the replies by thread; `Stream` makes one list of rows from them
 * and hands each thread the same context. Threads and runs of events hold their own open state and
 * share one switch, `Fold`. The text of a half-written reply lives in the model's drafts, so
 * folding a thread may unmount its box without losing the words.
 */
import { type ReactNode, useCallback, useRef, useState } from 'react'
import type { Task, TaskList } from '../../../../bridge/tasks/task'
import type { TaskActivityEvent, TaskComment, TaskConversationData } from '../../../../bridge/tasks/task-conversation'
import { Pill } from '../../../shared/controls/pill'
import { cx } from '../../../shared/cx'
import { useNow } from '../../../shared/dates/use-now'
import { useLatest } from '../../../shared/use-latest'
import { TaskIcon } from '../../common/task-icon'
import { Age, ageText } from '../age'
import { CommentComposer } from './comment-composer'
import { type CommentContext, CommentEntry, Initial } from './comment-entry'
import { CONVERSATION_COPY, repliesTo, showUpdates } from './conversation-copy'
import { activityActor, activitySentence, authorFor } from './conversation-text'
import { streamItems } from './stream-items'
import type { TaskConversationModel } from './use-task-conversation'
import type { FollowUnsent } from './use-unsent-comments'

/**
 * Limits the names shown as initials on a thread's switch. Twenty replies by six people give three
 * faces, five replies by two people give two.
 */
const REPLY_FACES = 3

type StreamProps = {
  readonly task: Task
  readonly list: TaskList | null
  readonly userId: string
  readonly model: TaskConversationModel
  readonly data: TaskConversationData
}

export function Stream({ task, list, userId, model, data }: StreamProps) {
  const now = useNow()
  const { comments, activity, activityCut, reactions, pinnedId } = data
  const { pinned, items, repliesByThread } = streamItems(data, model.sort)
  // Null and 'off' differ for reactions: both disable them, but only null, a failed read, also
  // brings a note below. A null `pinnedId` leaves pinning enabled and means that nothing is pinned
  // yet.
  const context: CommentContext = {
    ...{ taskId: task.id, userId, model, now, authorOf: authorFor(model.roster) },
    abilities: {
      canWrite: task.canEdit,
      reactions: reactions !== null && reactions !== 'off',
      pins: pinnedId !== 'off',
    },
  }
  // `pinned` is compared by identity, which works because `streamItems` hands back the very
  // objects of `data.comments`. Without a pinned comment it is undefined and matches no thread.
  const thread = (comment: TaskComment) => (
    <CommentThread
      key={comment.id}
      comment={comment}
      replies={repliesByThread.get(comment.id) ?? []}
      pinned={comment === pinned}
      context={context}
    />
  )

  // One keyed list, so that a comment keeps its reply box and the focus when it is pinned or unpinned.
  const rows = [
    ...(pinned ? [thread(pinned), <hr key="under-pinned" className="mx-2 my-1 border-border" />] : []),
    ...items.map((item) =>
      item.kind === 'comment' ? (
        thread(item.comment)
      ) : (
        <EventRun key={`run-${item.id}`} events={item.events} model={model} list={list} now={now} />
      ),
    ),
  ]
  // The empty note needs a real empty array. After a failed read `activity` is null, so
  // `activity?.length` is undefined and only the failure note shows.
  return (
    <div className="space-y-1">
      {reactions === null && <StreamNote>{CONVERSATION_COPY.reactionsFailed}</StreamNote>}
      {activityCut && <StreamNote>{CONVERSATION_COPY.olderNotShown}</StreamNote>}
      {rows}
      {activity === null && <StreamNote>{CONVERSATION_COPY.eventsFailed}</StreamNote>}
      {comments.length === 0 && activity?.length === 0 && <StreamNote>{CONVERSATION_COPY.empty}</StreamNote>}
    </div>
  )
}

export function StreamNote({ children }: { children: string }) {
  return <p className="p-2 text-muted">{children}</p>
}

type EventRunProps = Pick<StreamProps, 'model' | 'list'> & {
  readonly events: readonly TaskActivityEvent[]
  readonly now: number
}

/**
 * The open state lasts as long as the key, which holds the id of the oldest event. If a comment
 * lands between events x and y of an open run, the run of x stays open and the new run of y starts
 * closed.
 */
function EventRun({ events, model: { roster }, list, now }: EventRunProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <div className="pl-4">
      <Fold isOpen={isOpen} onToggle={() => setOpen(!isOpen)} className="gap-4">
        {showUpdates(events.length, isOpen)}
      </Fold>
      {isOpen && (
        <ul className="grid gap-1.5 pr-2 pb-1.5 text-muted type-caption">
          {events.map((event) => {
            // Names are looked up at each render, so an open run follows a changed roster. Without
            // a list, the sentence gets no statuses to look in.
            const actor = activityActor(event, roster)
            return (
              <li key={event.id} className="flex items-baseline gap-5 pl-1.25">
                <span aria-hidden className="size-1.25 shrink-0 -translate-y-px rounded-full bg-edge" />
                <p className="min-w-0 wrap-anywhere">
                  <span className="text-secondary">{actor.name}</span>{' '}
                  {actor.agent && <Pill tone="gray">{CONVERSATION_COPY.agent}</Pill>}{' '}
                  {activitySentence(event, roster, list?.statuses ?? [])} · <Age at={event.at} now={now} />
                </p>
              </li>
            )
          })}
        </ul>
      )}
    </div>
  )
}

type CommentThreadProps = {
  readonly comment: TaskComment
  readonly replies: readonly TaskComment[]
  readonly pinned: boolean
  readonly context: CommentContext
}

function CommentThread({ comment, replies, pinned, context }: CommentThreadProps) {
  const { model, authorOf, now } = context
  const { replies: drafts } = model
  // A reply that was being written when the panel closed is in sight again.
  const [shown, setShown] = useState<'nothing' | 'replies' | 'reply-box'>(() =>
    drafts.isWaiting(comment.id) ? 'reply-box' : 'nothing',
  )
  /** The person has asked for the box, which then takes the focus. */
  const [isAsked, setAsked] = useState(false)
  // `followDraft` reads the drafts through this ref instead of depending on them, so that a new
  // drafts object alone doesn't give the composer a new callback. The empty function stands in
  // when `follow` returns nothing, so the composer can always call the result.
  const latestDrafts = useLatest(drafts)
  const followDraft = useCallback<FollowUnsent>(
    (take) => latestDrafts.current.follow(comment.id, take) ?? (() => {}),
    [latestDrafts, comment.id],
  )
  const threadRef = useRef<HTMLDivElement>(null)
  const inputRef = useRef<HTMLTextAreaElement>(null)
  // Replies keep their order from `data.comments`, as `streamItems` sorts only the top comments.
  // This one decides whether there is a switch and gives the age on it.
  const last = replies.at(-1)
  // The state 'replies' counts as closed while there are none. It remains after a first reply is
  // cancelled, and the thread then opens by itself when a reply arrives.
  const isOpen = shown === 'reply-box' || (shown === 'replies' && last !== undefined)
  // Repeated names are dropped before the cut, so replies by A, B, A, C and D show A, B and C.
  // This also keeps the names unique as keys.
  const names = [...new Set(replies.map((reply) => authorOf(reply).name))].slice(0, REPLY_FACES)

  // Covers two cases: a box already on screen is focused through its ref, and one that is yet to
  // mount reads `isAsked`. A box restored from a waiting draft mounts with `isAsked` false, so
  // opening the panel doesn't move the focus.
  function startReply() {
    setAsked(true)
    setShown('reply-box')
    inputRef.current?.focus() // A box that appears takes the focus by itself.
  }
  // The focus goes to the first comment element in the thread, because the focused box is about to
  // unmount. Choosing 'replies' rather than 'nothing' leaves the existing replies in view.
  function cancelReply() {
    setShown('replies')
    threadRef.current?.querySelector<HTMLElement>('[data-comment]')?.focus()
  }

  // Folding leads to 'nothing' and unfolding to 'replies', so a reply box that was folded away
  // returns only through the Reply action. Replies get no `onReply`, and the box sends with the id
  // of the top comment, which keeps threads one level deep.
  return (
    <div ref={threadRef}>
      <CommentEntry comment={comment} pinned={pinned} context={context} onReply={startReply} />
      {last && (
        <Fold isOpen={isOpen} onToggle={() => setShown(isOpen ? 'nothing' : 'replies')} className="ml-11 gap-1.5">
          <span className="flex gap-0.5">
            {names.map((name) => (
              <Initial key={name} name={name} size={18} />
            ))}
          </span>
          <span className="text-secondary">
            {replies.length} {replies.length === 1 ? CONVERSATION_COPY.reply1 : CONVERSATION_COPY.replies}
          </span>{' '}
          · {isOpen ? CONVERSATION_COPY.collapse : `last ${ageText(last.at, now)}`}
        </Fold>
      )}
      {isOpen && (
        <fieldset aria-label={repliesTo(authorOf(comment).name)} className="ml-5.5 min-w-0 border-border border-l pl-3">
          {replies.map((reply) => (
            <CommentEntry key={reply.id} comment={reply} pinned={false} context={context} />
          ))}
          {shown === 'reply-box' && (
            <div className="p-2">
              <CommentComposer
                label={CONVERSATION_COPY.replyLabel}
                placeholder={CONVERSATION_COPY.replyPlaceholder}
                submitLabel={CONVERSATION_COPY.send}
                roster={model.roster}
                onSubmit={(body, begun) => model.send(body, comment.id, begun)}
                onCancel={cancelReply}
                addPicture={model.addPicture}
                draftId={comment.id}
                followUnsent={followDraft}
                keepDraft={(body) => drafts.keep(comment.id, body)}
                inputRef={inputRef}
                autoFocus={isAsked}
              />
            </div>
          )}
        </fieldset>
      )}
    </div>
  )
}

type FoldProps = { isOpen: boolean; onToggle: () => void; className: string; children: ReactNode }

/** The quiet switch of a run of events or of a comment's replies. */
function Fold({ isOpen, onToggle, className, children }: FoldProps) {
  // Holds no state: the caller owns `isOpen`, and the same value drives the arrow and what a
  // screen reader hears.
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      onClick={onToggle}
      className={cx(
        'touch-target flex min-h-7 items-center rounded-control text-muted transition-colors duration-80 type-caption hover:text-primary',
        className,
      )}
    >
      <TaskIcon name="next" className={cx('size-3.5', isOpen && 'rotate-90')} />
      {children}
    </button>
  )
}
