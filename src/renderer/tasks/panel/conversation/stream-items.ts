import type { TaskActivityEvent, TaskComment, TaskConversationData } from '../../../../bridge/tasks/task-conversation'
import type { ConversationSort } from './use-task-conversation'

type Timed = { readonly id: string; readonly at: string }
type CommentItem = Timed & { readonly kind: 'comment'; readonly comment: TaskComment }
type MergedItem = CommentItem | (Timed & { readonly kind: 'event'; readonly event: TaskActivityEvent })

/** A run has the id of its oldest event, so that it stays open when a new one joins it. */
type StreamItem = CommentItem | { readonly kind: 'run'; id: string; readonly events: TaskActivityEvent[] }

/** What the stream shows, in order: the pinned comment, then the others with the events between them in runs. */
export function streamItems({ comments, activity, pinnedId }: TaskConversationData, sort: ConversationSort) {
  const topComments = comments.filter(({ threadId }) => threadId === null)
  const pinned = topComments.find(({ id }) => id === pinnedId)
  const merged = mergeStream(
    topComments.filter((comment) => comment !== pinned),
    activity ?? [],
  )
  if (sort === 'newest') merged.reverse()

  const items: StreamItem[] = []
  for (const item of merged) {
    const last = items.at(-1)
    if (item.kind === 'comment') {
      items.push(item)
    } else if (last?.kind === 'run') {
      last.events.push(item.event)
      if (sort === 'newest') last.id = item.id
    } else {
      items.push({ kind: 'run', id: item.id, events: [item.event] })
    }
  }
  return { pinned, items, repliesByThread: repliesByThreadOf(comments) }
}

function repliesByThreadOf(comments: readonly TaskComment[]): ReadonlyMap<string, readonly TaskComment[]> {
  const threads = new Map<string, TaskComment[]>()
  for (const comment of comments) {
    if (comment.threadId === null) continue
    const replies = threads.get(comment.threadId) ?? []
    threads.set(comment.threadId, replies)
    replies.push(comment)
  }
  return threads
}

/** Oldest first. At the same time, a comment comes before an event. */
function mergeStream(comments: readonly TaskComment[], events: readonly TaskActivityEvent[]): MergedItem[] {
  const compare = (a: string, b: string) => Number(a > b) - Number(a < b)
  return [
    ...comments.map((comment) => ({ kind: 'comment', id: comment.id, at: comment.at, comment }) as const),
    ...events.map((event) => ({ kind: 'event', id: event.id, at: event.at, event }) as const),
  ].sort((a, b) => compare(a.at, b.at) || compare(a.kind, b.kind) || compare(a.id, b.id))
}
