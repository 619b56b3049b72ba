/*
 * Checks what the API sends about a task's comments, activity, reactions and pin, and reshapes it
 * for the pages. Each exported reply schema ends in a transform, so parsing a reply gives the
 * finished value in one step. Comments are brought to two levels, top comments and the replies
 * under them, and events are cut to a limit and put oldest first. An entry that can't be read is
 * left out of the comments or the events without failing the rest.
 */
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import type { CommentAuthor, TaskActivityEvent, TaskComment } from '../../../bridge/tasks/task-conversation'
import { textOrNull } from '../records/task-replies'

export const ACTIVITY_LIMIT = 200

export const sentCommentSchema = z.object({
  id: z.string(),
  body: z.string(),
  createdAt: z.string(),
  originKind: textOrNull,
  authorAgentId: textOrNull,
  authorUserId: textOrNull,
  sourceAuthor: z.object({ label: z.string() }).nullish(),
  replyToCommentId: textOrNull,
  // An imported comment names its parent by the id that it had in the other tool.
  externalSource: textOrNull,
  externalId: textOrNull,
  replyToExternalId: textOrNull,
})

/** A custom field can hold a link, a file or an amount of money. It is shown by its name. */
const oneValue = z.union([
  z.string(),
  z.number(),
  z.boolean(),
  z.object({ label: z.string().min(1) }).transform(({ label }) => label),
  z.object({ name: z.string() }).transform(({ name }) => name),
  z.object({ amount: z.number() }).transform(({ amount }) => amount),
  z.object({ url: z.string() }).transform(({ url }) => url),
])
/**
 * The first form that fits wins, so an object with both a label and a url shows its label. A list
 * is joined, ['Paid', 'Social'] to 'Paid, Social', and an empty list joins to '', which becomes
 * null like a cleared field.
 */
const newValue = z.union([oneValue, oneValue.array().transform((values) => values.join(', ') || null)])
/**
 * A `to` that fits no form makes the whole event unreadable, so it is dropped rather than shown
 * without its value. valueRedacted accepts anything, and toEvent counts only a literal true.
 */
const sentEventSchema = z.object({
  id: z.string(),
  field: z.string(),
  to: newValue.nullable().default(null),
  valueRedacted: z.unknown().optional(),
  fieldLabel: textOrNull,
  actorKind: textOrNull,
  actorAgentId: textOrNull,
  actorUserId: textOrNull,
  actorLabel: textOrNull,
  createdAt: z.string(),
})
const groupSchema = z
  .object({ emoji: z.string(), count: z.number(), reactedByViewer: z.boolean() })
  .transform(({ reactedByViewer, ...group }) => ({ ...group, mine: reactedByViewer }))

type SentComment = z.infer<typeof sentCommentSchema>
type SentEvent = z.infer<typeof sentEventSchema>

export const commentsSchema = z
  .object({ comments: readableList(sentCommentSchema) })
  .transform(({ comments }) => threadComments(comments))
export const activitySchema = z
  .object({ events: readableList(sentEventSchema) })
  .transform(({ events }) => toActivity(events))
export const reactionsSchema = z
  .object({ reactions: z.record(z.string(), groupSchema.array()) })
  .transform(({ reactions }) => reactions)
export const pinSchema = z.object({ pinnedCommentId: textOrNull }).transform(({ pinnedCommentId }) => pinnedCommentId)

/** Puts every reply under the top comment of its chain. A reply without a parent, or in a loop, is a top comment. */
function threadComments(comments: readonly SentComment[]): TaskComment[] {
  // An external id is unique only within its tool, so the key holds both: ["mail","7"] and
  // ["chat","7"] stay apart.
  const externalKey = ({ externalSource }: SentComment, id: string | null) => JSON.stringify([externalSource, id])
  const byId = new Map(comments.map((comment) => [comment.id, comment]))
  // Comments without an external id are left out, since they would share one key per source.
  const byExternalId = new Map(
    comments
      .filter(({ externalId }) => externalId)
      .map((comment) => [externalKey(comment, comment.externalId), comment]),
  )

  // An own parent id takes precedence. If it names a comment that isn't in the list, the external
  // id isn't tried and the comment has no parent.
  function parentOf(comment: SentComment) {
    if (comment.replyToCommentId) return byId.get(comment.replyToCommentId)
    return comment.replyToExternalId ? byExternalId.get(externalKey(comment, comment.replyToExternalId)) : undefined
  }
  // Climbs from parent to parent and returns the last id reached. For deeper → reply → top that is
  // 'top'. `visited` ends the climb in a loop, which would otherwise never stop.
  function anchorOf(start: SentComment) {
    const visited = new Set([start])
    let anchor = start
    for (let parent = parentOf(start); parent && !visited.has(parent); parent = parentOf(parent)) {
      visited.add(parent)
      anchor = parent
    }
    return anchor.id
  }

  const anchors = new Map(comments.map((comment) => [comment.id, anchorOf(comment)]))
  return comments.map((comment) => {
    const anchor = anchors.get(comment.id) ?? comment.id
    // A true top is its own anchor. If a and b answer each other, a's anchor is b and b's is a, so
    // neither passes and both get null. A reply that hangs from such a loop also ends up on top.
    return toComment(comment, anchor !== comment.id && anchors.get(anchor) === anchor ? anchor : null)
  })
}

export function toComment(sent: SentComment, threadId: string | null): TaskComment {
  const { id, body, createdAt: at } = sent
  return { id, body, at, author: authorOf(sent), imported: sent.externalSource !== null, threadId }
}

/**
 * The order matters when several fields are set: automation comes before any id, and an agent
 * before a user. The imported label counts only when there is neither id.
 */
function authorOf({ originKind, authorAgentId, authorUserId, sourceAuthor }: SentComment): CommentAuthor {
  if (originKind === 'automation') return { kind: 'automation' }
  if (authorAgentId) return { kind: 'agent', id: authorAgentId }
  if (authorUserId) return { kind: 'person', id: authorUserId }
  return sourceAuthor ? { kind: 'imported', name: sourceAuthor.label } : { kind: 'unknown' }
}

/** The server sends the newest first, so the cut leaves out the oldest. */
function toActivity(sent: readonly SentEvent[]) {
  // The cut must come before the sort. Of 201 events sent newest first, the slice drops the last,
  // the oldest; after sorting it would drop the newest.
  const events = sent.slice(0, ACTIVITY_LIMIT).map(toEvent)
  // Compares by code units, not by locale, which puts ISO times of one format and zone in order of
  // time. Events of the same moment are ordered by id, so their order doesn't depend on how they
  // were sent.
  const compare = (a: string, b: string) => Number(a > b) - Number(a < b)
  return {
    activity: events.sort((a, b) => compare(a.at, b.at) || compare(a.id, b.id)),
    activityCut: sent.length > ACTIVITY_LIMIT,
  }
}

function toEvent(sent: SentEvent): TaskActivityEvent {
  const { id, field, to, fieldLabel, createdAt: at } = sent
  return { id, field, to, valueRedacted: sent.valueRedacted === true, fieldLabel, actor: actorOf(sent), at }
}

/**
 * Any kind but 'system' and 'agent', a missing one included, counts as a person, whose id may then
 * be null.
 */
function actorOf({ actorKind, actorAgentId, actorUserId, actorLabel: name }: SentEvent): TaskActivityEvent['actor'] {
  if (actorKind === 'system') return { kind: 'automation', name }
  return actorKind === 'agent' ? { kind: 'agent', id: actorAgentId, name } : { kind: 'person', id: actorUserId, name }
}
