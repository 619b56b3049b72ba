/*
 * Serves the conversation on a task: comments and replies, reactions, the pinned comment, the
 * pictures in comments, and the history from activityOf. The local helpers read and withComment
 * wrap withExtras, so access to the task is settled before a handler touches its extras. Comments,
 * reactions and the pin live in those extras and refer to each other by comment id. Picture bytes
 * go to taskFiles under the task's id, and are read back through a redirect to a signed address.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { COMMENT_PICTURE_MAX_BYTES } from '../../../../src/bridge/tasks/task-conversation'
import { EXTENSIONS, pictureTypeOf } from '../../../../src/main/backend/pictures/picture-type-of'
import { type Answer, empty, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { hasRole, NOT_ALLOWED, TASKS } from '../task-access'
import type { StoredTask } from '../task-model'
import { activityOf } from './activity'
import type { Comment, Reaction, TaskExtras } from './extras-model'
import { withExtras } from './task-extras'
import { signedUrl, taskFiles } from './task-storage'

const COMMENTS = `${TASKS}/:id/comments`
const COMMENT_GONE = refuse(404, 'comment_not_found')
const DONE = json({ ok: true })

/**
 * Trimming comes before the length check, so a body of spaces alone is refused.
 */
const bodySchema = z.object({ body: z.string().trim().min(1) })
const newCommentSchema = bodySchema.extend({ replyToCommentId: z.string().optional() })

/** Whoever sees a task may comment on it. Replies, reactions and the pin are for those who may change it. */
export function commentRoutes(state: PlatformState): ProductRoute[] {
  // Makes a GET route below the task that needs only read access and answers whatever object reply
  // returns.
  const read = (path: string, reply: (extras: TaskExtras, task: StoredTask, request: ProductRequest) => object) => ({
    method: 'GET' as const,
    path: `${TASKS}/:id/${path}`,
    answer: (request: ProductRequest) =>
      withExtras(state, request, 'read', (extras, task) => json(reply(extras, task, request))),
  })

  // Looks for the comment among this task's own, so the id of a comment on another task answers
  // 404. The access asked for is to the task; whether the caller may touch this comment is left to
  // the handler.
  const withComment = (
    request: ProductRequest,
    access: 'read' | 'change',
    answer: (comment: Comment, extras: TaskExtras, task: StoredTask) => Answer,
  ) =>
    withExtras(state, request, access, (extras, task) => {
      const comment = extras.comments.find(({ id }) => id === request.params.commentId)
      return comment ? answer(comment, extras, task) : COMMENT_GONE
    })

  const reactionRoute = (method: 'POST' | 'DELETE'): ProductRoute => ({
    method,
    path: `${COMMENTS}/:commentId/reactions`,
    answer: withBody(z.object({ emoji: z.string() }), (request) =>
      withComment(request, 'change', ({ id: commentId }, extras) => {
        const [userId, { emoji }] = [request.person.id, request.body]
        const isIt = (one: Reaction) => one.commentId === commentId && one.emoji === emoji && one.userId === userId
        // Removes the caller's own equal reaction first, for both methods. Posting twice therefore
        // leaves one reaction, and deleting one that isn't there succeeds.
        extras.reactions = extras.reactions.filter((one) => !isIt(one))
        if (method === 'POST') extras.reactions.push({ commentId, emoji, userId })
        return DONE
      }),
    ),
  })

  return [
    read('comments', ({ comments }) => ({ comments })),
    read('events', (_, task) => ({ events: activityOf(state, task) })),
    read('reactions', ({ reactions }, _, { person }) => ({ reactions: groupsOf(reactions, person.id) })),
    read('pinned-comment', ({ pinnedId }) => ({ pinnedCommentId: pinnedId })),
    {
      method: 'POST',
      path: COMMENTS,
      answer: withBody(newCommentSchema, (request) => {
        const parentId = request.body.replyToCommentId
        // The body decides the access: a new comment needs only read, a reply needs change.
        return withExtras(state, request, parentId ? 'change' : 'read', ({ comments }) => {
          // The parent has to be a comment on this same task.
          if (parentId && !comments.some(({ id }) => id === parentId)) return refuse(404, 'reply_target_not_found')
          const createdAt = new Date(state.now()).toISOString()
          const comment = { ...request.body, id: randomUUID(), createdAt, authorUserId: request.person.id }
          comments.push(comment)
          return json({ comment }, 201)
        })
      }),
    },
    {
      method: 'PATCH',
      path: `${COMMENTS}/:commentId`,
      answer: withBody(bodySchema, (request) =>
        withComment(request, 'read', (comment) => {
          // Only the author may change the words; a member role doesn't help here as it does for
          // deleting.
          if (comment.authorUserId !== request.person.id) return NOT_ALLOWED
          comment.body = request.body.body
          return DONE
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${COMMENTS}/:commentId`,
      answer: (request) =>
        withComment(request, 'read', (comment, extras, task) => {
          // Authors may delete their own comments, and members of the home list anybody's. A
          // comment with an externalSource stays, even for its author.
          const mayDelete = comment.authorUserId === request.person.id || hasRole(request, task.list, 'member')
          if (!mayDelete || comment.externalSource) return NOT_ALLOWED
          extras.comments = extras.comments.filter((other) => other !== comment)
          // Clears the pin along with its comment, or pinnedId would name a comment that no longer
          // exists.
          if (extras.pinnedId === comment.id) extras.pinnedId = null
          return DONE
        }),
    },
    reactionRoute('POST'),
    reactionRoute('DELETE'),
    {
      method: 'PATCH',
      path: `${TASKS}/:id/pinned-comment`,
      answer: withBody(z.object({ commentId: z.string().nullable() }), (request) =>
        withExtras(state, request, 'change', (extras) => {
          const { commentId } = request.body
          const comment = extras.comments.find(({ id }) => id === commentId)
          // Null unpins. It finds no comment, passes this test and the next, and is then stored as
          // the new pin.
          if (commentId !== null && !comment) return COMMENT_GONE
          // Only a first-level comment without an authorAgentId or originKind can be pinned.
          const isPinnable = !(comment?.replyToCommentId || comment?.authorAgentId || comment?.originKind)
          if (!isPinnable) return refuse(400, 'comment_not_pinnable')
          extras.pinnedId = commentId
          return DONE
        }),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/pictures`,
      async answer(request) {
        const headers = { 'content-type': request.headers['content-type'] ?? '' }
        // Response is used for its form parser. It needs the request's own content-type, because
        // that header carries the boundary between the parts.
        const form = await new Response(new Uint8Array(request.bytes), { headers }).formData()
        const sent = form.get('file')
        // A missing file, or a plain text field in its place, becomes zero bytes instead of
        // throwing.
        const bytes = Buffer.from(sent instanceof Blob ? await sent.arrayBuffer() : new ArrayBuffer(0))
        return withExtras(state, request, 'read', (_, { id }) => {
          // The form names its owner too, and that has to be the task in the path.
          if (form.get('surface') !== 'task-comment' || form.get('ownerId') !== id) return refuse(400, 'invalid_body')
          if (bytes.length > COMMENT_PICTURE_MAX_BYTES) return refuse(413, 'too_large')
          // The type is read from the bytes, not from what the upload claims, and it also decides
          // the file's extension.
          const mimeType = pictureTypeOf(bytes)
          if (!mimeType) return refuse(415, 'not_an_image')
          const path = `${id}/${randomUUID()}.${EXTENSIONS[mimeType]}`
          taskFiles(state).set(path, { bytes, mimeType })
          return json({ src: `/api/attachments/images/task/${path}` }, 201)
        })
      },
    },
    {
      method: 'GET',
      path: `${TASKS}/:id/pictures/:file`,
      answer: (request) =>
        withExtras(state, request, 'read', (_, { id }) => {
          // Putting the task's id in front limits the lookup to pictures stored under the task
          // that the caller was checked for.
          const path = `${id}/${request.params.file}`
          if (!taskFiles(state).has(path)) return refuse(404, 'not_found')
          return empty(302, { location: signedUrl(state, 'read', path) })
        }),
    },
  ]
}

/**
 * Counts reactions by comment and emoji, in the order each emoji first appeared. Two people with
 * the same emoji, one of them the viewer, give one group with count 2 and reactedByViewer true.
 */
function groupsOf(reactions: readonly Reaction[], viewerId: string) {
  const byComment: Record<string, { emoji: string; count: number; reactedByViewer: boolean }[]> = {}
  for (const { commentId, emoji, userId } of reactions) {
    const groups = byComment[commentId] ?? []
    byComment[commentId] = groups
    const group = groups.find((one) => one.emoji === emoji) ?? { emoji, count: 0, reactedByViewer: false }
    // A count of 0 means that the group was made just now, so it is added once, before its first
    // reaction is counted.
    if (group.count === 0) groups.push(group)
    group.count += 1
    // Once true it stays true, whoever reacts after the viewer.
    group.reactedByViewer ||= userId === viewerId
  }
  return byComment
}
