import { useRef, useState } from 'react'
import {
  COMMENT_PICTURE_MAX_BYTES,
  type ReactionGroup,
  type TaskComment,
  type TaskConversationData,
} from '../../../../bridge/tasks/task-conversation'
import { readPreference, writePreference } from '../../../shared/page-preference'
import { beginUndoableChange } from '../../../shared/undo-offers'
import type { BegunWork } from '../../../shared/unsent/begin-work'
import { holdUntilSent } from '../../../shared/unsent/unsent-work'
import { useLatest } from '../../../shared/use-latest'
import { useInboxScope } from '../../../shared/workspace/use-inbox-scope'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { useRequestInTurn } from '../../common/use-in-turn'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { useTasksRead } from '../../common/use-tasks-read'
import { logged } from '../../edits/save-failure'
import { type CommentAction, type CommentRefusal, commentNotDone, isOwn, pictureNotAdded } from './conversation-text'
import { type Named, useRoster } from './use-roster'
import { useUnsentComments } from './use-unsent-comments'

const SORT_KEY = 'vemra.tasks.conversation-sort.v1'
const NO_REACTIONS: readonly ReactionGroup[] = []
const SENT = { status: 'ok' } as const
const UNREACHABLE = { status: 'unavailable', retryAfterMs: null } as const

const THROWN_EVENTS: Readonly<Record<CommentAction, string>> = {
  send: 'tasks.comment_not_sent',
  edit: 'tasks.comment_not_edited',
  delete: 'tasks.comment_not_deleted',
  react: 'tasks.reaction_not_saved',
  pin: 'tasks.pin_not_saved',
  unpin: 'tasks.pin_not_saved',
}
const CLEARS_NOTE: ReadonlySet<CommentAction> = new Set(['send', 'edit', 'delete'])

export type ConversationSort = 'newest' | 'oldest'
export type TaskConversationModel = ReturnType<typeof useTaskConversation>

/** The person's reactions since the read with this number was shown, by comment id. */
type OwnReactions = { readonly read: number; readonly groups: ReadonlyMap<string, readonly ReactionGroup[]> }

/** A comment that got no answer, with the ids of those that were there before it. */
type UnconfirmedComment = { readonly body: string; readonly knownIds: ReadonlySet<string> }

/** Reads a task's conversation and makes its writes. Only a reaction shows before the server has it. */
export function useTaskConversation(userId: string, taskId: string, listId: string | null, members: readonly Named[]) {
  const scope = useInboxScope(userId)
  const key = scope.key === null ? null : JSON.stringify([scope.key, taskId, 'conversation'])
  const read = useTasksRead<TaskConversationData>(key, key, async () => {
    const answer = await vemra.tasks.conversation(taskId)
    return answer.status === 'ok' ? { status: 'ok', data: answer.conversation } : answer
  })
  const roster = useRoster(userId, scope.key, listId, members)
  const [sort, setSort] = useState(storedSort)
  const [lastNote, setNote] = useState<string | null>(null)
  /** The read on screen when a change got no answer. The next one shows what became of it. */
  const [unknownAt, setUnknownAt] = useState(0)
  const note = lastNote === NOT_KNOWN && read.shownRead > unknownAt ? null : lastNote
  const latestRead = useLatest(read)
  const [overlay, setOverlay] = useState<OwnReactions | null>(null)
  const unconfirmed = useRef<UnconfirmedComment | null>(null)
  const sayIfGone = useSayIfGone()
  const inTurn = useRequestInTurn()
  /** By comment id, what the newest reaction was made on. */
  const newestReactions = useRef(new Map<string, readonly ReactionGroup[]>())
  const { followUnsent, keepIfGone, keepDraft, replies } = useUnsentComments(key)
  const ownReactions = overlay?.read === read.shownRead ? overlay.groups : null

  function fail(message: string) {
    setNote(message)
    setUnknownAt(latestRead.current.shownRead)
    sayIfGone(message)
  }

  /** Whatever the answer, the conversation is read again, so that it shows what the server holds. */
  async function write(action: CommentAction, request: Promise<{ readonly status: 'ok' } | CommentRefusal>) {
    beginUndoableChange()
    const answer = await request.catch(logged(THROWN_EVENTS[action]))
    if (answer.status !== 'ok') fail(commentNotDone(answer, action))
    else if (CLEARS_NOTE.has(action)) setNote((now) => (now === lastNote ? null : now)) // Not that of a later change.
    read.refresh()
    return answer.status === 'ok'
  }

  /**
   * A comment whose answer was lost may have arrived. It is looked for at once and, if that look fails too, again
   * before the same text is sent anew.
   */
  async function addComment(body: string, replyToId: string | null, { workspaceId }: BegunWork) {
    const earlier = unconfirmed.current?.body === body ? unconfirmed.current : null
    unconfirmed.current = null
    const isThere = earlier && (await hasArrived(earlier))
    if (isThere) return SENT
    if (earlier && isThere === null) {
      unconfirmed.current = earlier
      return UNREACHABLE
    }
    const answer = await vemra.tasks.addComment(taskId, body, replyToId, workspaceId)
    if (answer.status !== 'unavailable' || read.state.status !== 'ready') return answer
    const sent = earlier ?? { body, knownIds: new Set(read.state.data.comments.map(({ id }) => id)) }
    const arrived = await hasArrived(sent)
    if (arrived === null) unconfirmed.current = sent
    return arrived ? SENT : answer
  }

  /** Null when the conversation can't be read. */
  async function hasArrived({ body, knownIds }: UnconfirmedComment) {
    const answer = await vemra.tasks.conversation(taskId)
    const isOurs = (comment: TaskComment) =>
      !knownIds.has(comment.id) && comment.body === body && isOwn(comment, userId)
    return answer.status === 'ok' ? answer.conversation.comments.some(isOurs) : null
  }

  function reactionsOf(commentId: string): readonly ReactionGroup[] {
    const reactions = read.state.status === 'ready' ? read.state.data.reactions : null
    return ownReactions?.get(commentId) ?? (reactions === 'off' ? null : reactions?.[commentId]) ?? NO_REACTIONS
  }

  return {
    read,
    roster,
    sort,
    setSort(next: ConversationSort) {
      setSort(next)
      writePreference(SORT_KEY, next, 'tasks.conversation_sort_not_kept')
    },
    note,
    clearNote: () => setNote(null),

    async send(body: string, replyToId: string | null, begun: BegunWork) {
      const isSent = await write('send', addComment(body, replyToId, begun))
      if (!isSent && replyToId === null) keepIfGone(body)
      return isSent
    },
    followUnsent,
    keepDraft,
    replies,
    edit: (commentId: string, body: string) => write('edit', vemra.tasks.editComment(taskId, commentId, body)),
    remove: (commentId: string) => write('delete', vemra.tasks.deleteComment(taskId, commentId)),
    pin: (commentId: string | null) =>
      write(commentId === null ? 'unpin' : 'pin', vemra.tasks.pinComment(taskId, commentId)),

    reactionsOf,
    react(commentId: string, emoji: string) {
      const groups = reactionsOf(commentId)
      newestReactions.current.set(commentId, groups)
      const on = !groups.some((group) => group.emoji === emoji && group.mine)
      setOverlay({ read: read.shownRead, groups: new Map(ownReactions).set(commentId, toggled(groups, emoji, on)) })
      void write(
        'react',
        inTurn((workspaceId) => vemra.tasks.react(taskId, commentId, emoji, on, workspaceId)),
      ).then((isSaved) => {
        // What was read shows again, also when the next read fails.
        if (!isSaved && newestReactions.current.get(commentId) === groups)
          setOverlay((now) => now && { ...now, groups: without(now.groups, commentId) })
      })
    },

    async addPicture(file: File): Promise<string | null> {
      const answer = await uploadPicture(taskId, file).catch(logged('tasks.picture_not_added'))
      if (answer.status === 'ok') {
        setNote(null) // It may tell of a picture that this one replaces.
        return answer.src
      }
      setNote(pictureNotAdded(answer))
      return null
    },
  }
}

function without<Value>(entries: ReadonlyMap<string, Value>, key: string): ReadonlyMap<string, Value> {
  return new Map([...entries].filter(([other]) => other !== key))
}

/** The groups with the person's own reaction added or taken back. */
function toggled(groups: readonly ReactionGroup[], emoji: string, on: boolean): ReactionGroup[] {
  if (on && !groups.some((group) => group.emoji === emoji)) return [...groups, { emoji, count: 1, mine: true }]
  return groups
    .map((group) => (group.emoji === emoji ? { emoji, count: group.count + (on ? 1 : -1), mine: on } : group))
    .filter(({ count }) => count > 0)
}

function storedSort(): ConversationSort {
  return readPreference(SORT_KEY, 'tasks.conversation_sort_unreadable') === 'newest' ? 'newest' : 'oldest'
}

async function uploadPicture(taskId: string, file: File) {
  if (file.size > COMMENT_PICTURE_MAX_BYTES) return { status: 'too-large' } as const
  const bytes = new Uint8Array(await file.arrayBuffer())
  return holdUntilSent(vemra.tasks.addCommentPicture(taskId, { bytes, type: file.type }))
}
