// What hangs on a task without showing in a view. It is kept apart, so that it doesn't move a list's change mark.
import type { RepeatRule } from '../../../../src/bridge/tasks/task-detail'
import type { Answer, ProductRequest } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { seedExtras } from '../seed/seed-extras'
import { ISSUE_NOT_FOUND, withTask } from '../task-access'
import type { StoredTask, WorkspaceTasks } from '../task-model'

/** As the API sends it. */
export type Comment = {
  readonly id: string
  body: string
  readonly createdAt: string
  readonly authorUserId?: string
  readonly authorAgentId?: string
  readonly originKind?: 'automation'
  readonly sourceAuthor?: { readonly label: string }
  readonly externalSource?: string
  readonly replyToCommentId?: string
}

export type Reaction = { readonly commentId: string; readonly emoji: string; readonly userId: string }

export type Attachment = { readonly id: string } & (
  | { readonly kind: 'file'; readonly fileName: string; readonly sizeBytes: number; readonly path: string }
  | { readonly kind: 'url'; readonly url: string }
)

export type Share = {
  readonly id: string
  readonly sharedWithUserId?: string
  readonly sharedWithEmail?: string
  readonly sharedWithListId?: string
}

export type Link = {
  readonly id: string
  readonly linkType: 'related' | 'blocks'
  readonly sourceIssueId: string
  readonly targetIssueId: string
}

export type TaskExtras = {
  /** Oldest first. */
  comments: Comment[]
  reactions: Reaction[]
  pinnedId: string | null
  attachments: Attachment[]
  /** User ids. */
  readonly followers: Set<string>
  shares: Share[]
  repeat: RepeatRule | null
}

export type ExtrasStore = { readonly of: (task: StoredTask) => TaskExtras; readonly links: Map<string, Link> }

export const extrasStore = defineStore((state): ExtrasStore => {
  const byTask = new Map<string, TaskExtras>()
  function of({ id }: StoredTask) {
    const extras = byTask.get(id) ?? noExtras()
    byTask.set(id, extras)
    return extras
  }
  const store = { of, links: new Map() }
  seedExtras(state, store)
  return store
})

/** Runs `answer` on the task in the route's `:id`. Anybody who sees it may "read"; only its list's members "change". */
export function withExtras(
  state: PlatformState,
  request: ProductRequest,
  access: 'read' | 'change',
  answer: (extras: TaskExtras, task: StoredTask, store: WorkspaceTasks) => Answer,
): Answer {
  const needs = access === 'change' ? 'member' : undefined
  return withTask(state, request, { id: request.params.id, needs, missing: ISSUE_NOT_FOUND }, (task, store) =>
    answer(extrasStore(state).of(task), task, store),
  )
}

function noExtras(): TaskExtras {
  return {
    comments: [],
    reactions: [],
    pinnedId: null,
    attachments: [],
    followers: new Set(),
    shares: [],
    repeat: null,
  }
}
