/*
 * Reads a task's comments together with its reactions, pin and activity, saves changes to them,
 * and carries comment pictures both ways. `createTaskConversation` keeps no state of its own: its
 * calls go through the `requests` helper it is given. A read stands or falls with the comments,
 * while the parts beside them may be missing. Refused writes become small statuses through
 * `writeRefused` or `pictureRefused`, after a call has picked out the codes that mean something
 * special to it. A new picture is judged by its bytes before it is sent, and a stored one is
 * fetched through `pictures`.
 */
import { type ZodType, z } from 'zod'
import { COMMENT_PICTURE_MAX_BYTES, type TaskConversationData } from '../../../bridge/tasks/task-conversation'
import type { ApiRequest, Refused } from '../../backend/api/api-answer'
import { askFields, askRoute, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, workspaceRefusal } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import type { TaskPictures } from '../../backend/pictures/create-task-pictures'
import { EXTENSIONS, pictureTypeOf } from '../../backend/pictures/picture-type-of'
import { missingIssue } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import {
  activitySchema,
  commentsSchema,
  pinSchema,
  reactionsSchema,
  sentCommentSchema,
  toComment,
} from './conversation-replies'

/**
 * The routes here that change something. `create-tasks.ts` logs their refusals as not saved, so a
 * new write needs its route name in this list.
 */
export const CONVERSATION_CHANGING_ROUTES = [
  'tasks-comment-add',
  'tasks-comment-edit',
  'tasks-comment-delete',
  'tasks-react',
  'tasks-pin-set',
  'tasks-picture-add',
]

const COMMENT_GONE = 'comment_not_found'
/**
 * Either code means that the thread can't be joined any more, so `addComment` answers both with
 * the same status as a comment that is gone.
 */
const REPLY_GONE = new Set(['reply_target_not_found', 'invalid_reply_target'])

/**
 * `as const` keeps each status a literal type, so callers can tell the results apart by `status`.
 */
const GONE = { status: 'comment-gone' } as const
const NOT_TAKEN = { status: 'not-taken' } as const
const TOO_LARGE = { status: 'too-large' } as const
const NOT_A_PICTURE = { status: 'not-a-picture' } as const
const NO_PICTURE = { status: 'ok', picture: null } as const

const addedSchema = z.object({ comment: sentCommentSchema })
const storedPictureSchema = z.object({ src: z.string() })
const redirectSchema = z.object({ location: z.string() })

type Deps = { readonly requests: Requests; readonly pictures: TaskPictures | null; readonly log: Log }

/** A task's comments, with their reactions, pin and pictures, and its activity. */
export function createTaskConversation({ requests, pictures, log }: Deps) {
  /** A refusal costs the conversation this part only. */
  async function readBeside<Part>(route: string, path: string, reply: ZodType<Part>): Promise<Part | 'off' | null> {
    // No answer at all ends up as null below, just like an answer that is neither ok nor refused.
    // Those cases aren't logged here.
    const answer = (await requests.ask({ method: 'GET', path }))?.answer
    if (answer?.kind === 'ok') return requests.read(route, reply, answer.status, answer.body)
    if (answer?.kind !== 'refused') return null
    const { status, code } = answer
    log.warn('tasks.not_read', { route, status, code })
    // A 404 means that the server lacks this part, which is 'off', unless its code says that the
    // task itself is missing. So a 404 with `issue_not_found` gives null, and so does a 500.
    return status === 404 && code !== 'issue_not_found' ? 'off' : null
  }

  // For writes that go to the current `requests` and have no reply to hand back. `own` lets a call
  // handle a code of its own first, as `pinComment` does. `addComment` and `react` stay outside
  // because they bind a workspace.
  const write = (route: string, request: ApiRequest, own = writeRefused) =>
    askFields(requests, { route, request, reply: unreadReply, refused: mapActionRefusal(requests, own) })

  return {
    async conversation(taskId: string) {
      // The four reads run side by side, so the wait is that of the slowest one. Only the comments
      // go through `askRoute`, whose refusal becomes the answer of the whole call.
      const [comments, events, reactions, pinnedId] = await Promise.all([
        askRoute(requests, {
          route: 'tasks-comments',
          request: { method: 'GET', path: tasksPath(taskId, 'comments') },
          reply: commentsSchema,
          refused: mapWorkspaceRefusal(requests, missingIssue),
        }),
        readBeside('tasks-activity', tasksPath(taskId, 'events'), activitySchema),
        readBeside('tasks-reactions', tasksPath(taskId, 'reactions'), reactionsSchema),
        readBeside('tasks-pin', tasksPath(taskId, 'pinned-comment'), pinSchema),
      ])
      if (comments.status !== 'ok') return comments
      // Activity has no 'off' of its own: both ways of missing it become null with nothing cut.
      // `reactions` and `pinnedId` do pass 'off' on, so the page can tell a part that isn't there
      // from one that failed.
      const activity = events === null || events === 'off' ? { activity: null, activityCut: false } : events
      const conversation: TaskConversationData = { comments: comments.reply, ...activity, reactions, pinnedId }
      return { status: 'ok', conversation } as const
    },

    /** `replyToId` is the top comment of the thread that a reply joins. */
    addComment: async (taskId: string, body: string, replyToId: string | null, workspaceId?: string) =>
      askFields(requests.bound(workspaceId), {
        route: 'tasks-comment-add',
        request: {
          method: 'POST',
          path: tasksPath(taskId, 'comments'),
          body: { body, ...(replyToId !== null && { replyToCommentId: replyToId }) },
        },
        reply: addedSchema.transform(({ comment }) => ({ comment: toComment(comment, replyToId) })),
        refused: mapActionRefusal(requests, (refused) =>
          REPLY_GONE.has(refused.code ?? '') ? GONE : writeRefused(refused),
        ),
      }),
    // The new text replaces the old one under the comment's own address.
    editComment: async (taskId: string, commentId: string, body: string) =>
      write('tasks-comment-edit', { method: 'PATCH', path: tasksPath(taskId, 'comments', commentId), body: { body } }),
    deleteComment: async (taskId: string, commentId: string) =>
      write('tasks-comment-delete', { method: 'DELETE', path: tasksPath(taskId, 'comments', commentId) }),

    // Adding and removing share one address, and the method alone tells them apart. The emoji
    // travels in the body both times, for DELETE too.
    react: async (taskId: string, commentId: string, emoji: string, on: boolean, workspaceId?: string) =>
      askFields(requests.bound(workspaceId), {
        route: 'tasks-react',
        request: {
          method: on ? 'POST' : 'DELETE',
          path: tasksPath(taskId, 'comments', commentId, 'reactions'),
          body: { emoji },
        },
        reply: unreadReply,
        refused: mapActionRefusal(requests, writeRefused),
      }),
    /** Null unpins. */
    pinComment: async (taskId: string, commentId: string | null) =>
      write(
        'tasks-pin-set',
        { method: 'PATCH', path: tasksPath(taskId, 'pinned-comment'), body: { commentId } },
        (refused) => (refused.code === 'comment_not_pinnable' ? NOT_TAKEN : writeRefused(refused)),
      ),

    /** The bytes decide the type, whatever the page says. */
    async addCommentPicture(taskId: string, { bytes }: { bytes: Uint8Array<ArrayBuffer>; type?: string }) {
      // A picture of exactly the maximum size still passes. Checking the size first means that a
      // picture over it is neither inspected nor copied into a form.
      if (bytes.byteLength > COMMENT_PICTURE_MAX_BYTES) return TOO_LARGE
      // The `type` in the argument isn't read. The type found here labels the blob and picks the
      // file name's extension, so the two agree.
      const type = pictureTypeOf(bytes)
      if (!type) return NOT_A_PICTURE
      // The form and the path both use the lower-cased id, so they name the same owner letter for
      // letter.
      const ownerId = taskId.toLowerCase()
      const form = new FormData()
      form.set('file', new Blob([bytes], { type }), `pasted.${EXTENSIONS[type]}`)
      form.set('surface', 'task-comment')
      form.set('ownerId', ownerId)
      return askFields(requests, {
        route: 'tasks-picture-add',
        request: { method: 'POST', path: tasksPath(ownerId, 'pictures'), form },
        reply: storedPictureSchema,
        refused: mapActionRefusal(requests, pictureRefused),
      })
    },

    /** A data address. The signed address that the route redirects to stays here. */
    async commentPicture(taskId: string, file: string) {
      const route = 'tasks-picture'
      // With `redirect: 'answer'` the redirect comes back as an answer, and its target is read
      // below as `location`, so `pictures` can fetch it under a key of its own.
      const asked = await requests.ask({ method: 'GET', path: tasksPath(taskId, 'pictures', file), redirect: 'answer' })
      if (!asked) return { status: 'not-configured' } as const
      const { answer } = asked
      if (answer.kind !== 'ok') {
        // A 404 is an ordinary result here: the picture is null and the status is still ok. The
        // same result stands in when `workspaceRefusal` has nothing to say about the answer.
        const missing = ({ status }: Refused) => (status === 404 ? NO_PICTURE : null)
        return workspaceRefusal(requests, route, answer, asked, missing) ?? NO_PICTURE
      }
      const { location } = requests.read(route, redirectSchema, answer.status, answer.body)
      // The prefix keeps these keys apart from the bare picture ids that the task detail uses with
      // the same `pictures`. File `a` of task `t` is kept as `comment:t/a`. Without `pictures` the
      // result is null, still with status ok.
      const picture = pictures && (await pictures.get({ id: `comment:${taskId}/${file}`, url: location }))
      return { status: 'ok', picture } as const
    },
  }
}

/**
 * The code alone decides that a comment is gone. A plain 404 `not_found` counts as a write that
 * wasn't taken, and the rest is left to `missingIssue`.
 */
function writeRefused(refused: Refused) {
  if (refused.code === COMMENT_GONE) return GONE
  return refused.status === 404 && refused.code === 'not_found' ? NOT_TAKEN : missingIssue(refused)
}

/**
 * 413 and 415 give the same statuses as the checks made before sending, so the page needs one way
 * to handle each, whichever side refused.
 */
function pictureRefused(refused: Refused) {
  if (refused.status === 413) return TOO_LARGE
  return refused.status === 415 ? NOT_A_PICTURE : missingIssue(refused)
}
