import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import type { Task, TaskList } from '../../../../bridge/tasks/task'
import { Button } from '../../../shared/controls/button'
import { Bone } from '../../../shared/states/skeleton'
import type { BegunWork } from '../../../shared/unsent/begin-work'
import { TaskIcon } from '../../common/task-icon'
import { SaveNote } from '../panel-frame'
import { CommentComposer } from './comment-composer'
import { CONVERSATION_COPY, sortSays } from './conversation-copy'
import { Stream, StreamNote } from './stream'
import type { Named } from './use-roster'
import { type TaskConversationModel, useTaskConversation } from './use-task-conversation'

const BONE_WIDTHS = ['w-3/4', 'w-1/2', 'w-2/3']

type TaskConversationProps = {
  readonly userId: string
  readonly task: Task
  readonly list: TaskList | null
  readonly members: readonly Named[]
  /** Its tab is the chosen one. It stays mounted behind the other, so that a half-written comment survives. */
  readonly isShown: boolean
  /** Changes with each read of the task, and the conversation is then read again. */
  readonly taskRead?: unknown
}

/** Fills its tab: the stream scrolls, and the box for a new comment stays under it. Key it by the task. */
export function TaskConversation({ userId, task, list, members, isShown, taskRead }: TaskConversationProps) {
  const model = useTaskConversation(userId, task.id, task.listId, members)
  const { read, sort, note } = model
  const otherSort = sort === 'newest' ? 'oldest' : 'newest'

  // What the person changed in the details meanwhile is new activity.
  const catchUp = useEffectEvent(() => read.state.status === 'ready' && read.refresh())
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new read of the task calls for one here.
  useEffect(() => {
    if (isShown) catchUp()
  }, [isShown, taskRead])

  const streamRef = useRef<HTMLElement>(null)
  const hasSent = useRef(false)
  const showNewest = useEffectEvent(() => {
    const stream = streamRef.current
    if (stream && hasSent.current) stream.scrollTop = sort === 'newest' ? 0 : stream.scrollHeight
    hasSent.current = false
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the sent comment arrives with the next read.
  useLayoutEffect(() => showNewest(), [read.shownRead])

  async function send(body: string, begun: BegunWork) {
    hasSent.current = await model.send(body, null, begun)
    return hasSent.current
  }

  return (
    <div className="-mt-3 flex h-[calc(100%+0.75rem)] flex-col">
      <button
        type="button"
        aria-label={sortSays(CONVERSATION_COPY[sort], CONVERSATION_COPY[otherSort])}
        onClick={() => model.setSort(otherSort)}
        className="touch-target flex min-h-7 items-center gap-1 self-end rounded-control text-muted transition-colors duration-80 type-caption hover:text-primary"
      >
        {CONVERSATION_COPY[sort]}
        <TaskIcon name="caret" className={sort === 'newest' ? 'size-3.5 rotate-180' : 'size-3.5'} />
      </button>
      <section
        ref={streamRef}
        aria-label={CONVERSATION_COPY.heading}
        tabIndex={-1}
        // A size that doesn't depend on its content spares the browser a layout of every comment for each key press.
        className="relative -mx-6 grow overflow-y-auto overscroll-contain px-4 pb-3 outline-hidden contain-size"
      >
        {read.state.status === 'ready' ? (
          <Stream {...{ task, list, userId, model }} data={read.state.data} />
        ) : (
          <NotReady read={read} />
        )}
      </section>
      <div className="-mx-6 grid grid-cols-1 gap-2 border-border border-t px-6 py-3">
        {note && <SaveNote message={note} onDismiss={model.clearNote} />}
        <CommentComposer
          label={CONVERSATION_COPY.composerLabel}
          placeholder={CONVERSATION_COPY.composerPlaceholder}
          submitLabel={CONVERSATION_COPY.send}
          roster={model.roster}
          onSubmit={send}
          draftId={task.id}
          followUnsent={model.followUnsent}
          keepDraft={model.keepDraft}
          addPicture={model.addPicture}
        />
      </div>
    </div>
  )
}

function NotReady({ read: { state, reading, retry } }: Pick<TaskConversationModel, 'read'>) {
  if (state.status === 'loading' || state.status === 'hidden') {
    return (
      <div role="status" aria-busy aria-label={CONVERSATION_COPY.loading} className="grid gap-6 p-2">
        {BONE_WIDTHS.map((width) => (
          <div key={width} className="flex items-center gap-2.5">
            <Bone radius="full" className="size-7" />
            <Bone className={`h-3.5 ${width}`} />
          </div>
        ))}
      </div>
    )
  }
  if (state.status === 'not-available') return <StreamNote>{CONVERSATION_COPY.notAvailable}</StreamNote>
  if (state.status === 'failed' && state.reason === 'not-found')
    return <StreamNote>{CONVERSATION_COPY.gone}</StreamNote>
  return (
    <div role="alert" className="flex items-center justify-between gap-3 p-2 text-secondary">
      {CONVERSATION_COPY.commentsFailed}
      <Button variant="secondary" size="bar" disabled={reading} onClick={retry}>
        {CONVERSATION_COPY.tryAgain}
      </Button>
    </div>
  )
}
