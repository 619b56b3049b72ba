/*
 * Makes an inbox when a person first opens it in a workspace, and carries out its decisions. Each
 * item is kept in the inbox, and a decision also has an action with the same id in the action
 * store, which holds its status. What waits is therefore read from two places: `actionsOf` for
 * decisions, `otherItemsOf` for the rest. The action keeps a callback to `applySeed`, which
 * changes the tasks or documents once the decision is approved.
 */
import { CORTEX_FILING_ACTION } from '../../../src/bridge/inbox/inbox-list'
import { actionStore } from '../actions/action-store'
import { type AgentAction, isOpen } from '../actions/agent-action'
import { writableLists } from '../calls/todo-tasks'
import { cardChat } from '../chat/cards/seed-card-chat'
import { stableId } from '../company/stable-id'
import { cortexStore } from '../cortex/cortex-store'
import { type Caller, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'
import { addTask } from '../tasks/task-model'
import { taskStore } from '../tasks/task-store'
import { changeTask } from '../tasks/writes/task-changes'
import {
  arrivalSeed,
  type DecisionSeed,
  ITEM_SEEDS,
  type ItemSeed,
  MENTION_SEEDS,
  SMALL_WORKSPACE_SEEDS,
} from './inbox-seeds'

export const HOUR_MS = 3_600_000

export type Item<Seed = ItemSeed> = { readonly id: string; readonly createdAt: number; readonly seed: Seed }

export type Inbox = {
  readonly owner: Caller
  /** By id. Whether a decision still waits is up to its agent action. */
  readonly items: Map<string, Item>
  /** Unread, by id. */
  readonly mentions: Map<string, { readonly id: string; readonly title: string; readonly createdAt: number }>
  /** Every answer that reached an agent, oldest first. */
  readonly answers: { readonly questionId: string; readonly answer: string }[]
  /**
   * Clearing a question adds its id here, while the item itself stays in `items`.
   */
  readonly clearedQuestionIds: Set<string>
}

/** The inboxes that were opened so far, one for each person and workspace. */
export const openInboxes = defineStore(() => new Map<string, Inbox>())

export function inboxOf(state: PlatformState, { person, workspace, role }: Caller): Inbox {
  const key = `${workspace.id} ${person.id}`
  // Copies three fields, so the inbox doesn't hold on to a whole request that was passed as the
  // caller.
  const inbox = openInboxes(state).get(key) ?? seedInbox(state, { person, workspace, role })
  openInboxes(state).set(key, inbox)
  return inbox
}

/** The agent actions that wait, or have waited, on the inbox's owner. */
export function actionsOf(state: PlatformState, { owner }: Inbox): AgentAction[] {
  // Has to come before the store is read, or these proposals would be missing from the result.
  cardChat(state) // Stages the seeded proposals.
  return actionStore(state)
    .all()
    .filter(({ waitsOn, workspaceId }) => waitsOn === owner.person && workspaceId === owner.workspace.id)
}

/** What waits besides the decisions. */
export function otherItemsOf({ items, clearedQuestionIds }: Inbox): Item[] {
  return [...items.values()].filter(({ id, seed }) => seed.kind !== 'decision' && !clearedQuestionIds.has(id))
}

/**
 * Adding a seed with a title the inbox already has replaces that item, since the id is made from
 * workspace, person and title. An arrival passes the current time as `seededAt`, because the
 * default would date it to the start of the platform.
 */
export function addItem(state: PlatformState, inbox: Inbox, seed: ItemSeed, seededAt = state.startedAt) {
  const { person, workspace } = inbox.owner
  const id = stableId('inbox item', `${workspace.id} ${person.id} ${seed.title}`)
  const createdAt = seededAt - seed.hoursAgo * HOUR_MS
  inbox.items.set(id, { id, createdAt, seed })
  if (seed.kind !== 'decision') return
  // Either one blocks approval, but only `cannotDecide` brings a sentence for the refusal.
  const needsWebApp = seed.cannotDecide || seed.status === 'needs_account_choice'
  actionStore(state).add({
    id,
    createdAt,
    workspaceId: workspace.id,
    actionType: seed.actionType,
    title: seed.title,
    agentName: seed.agent,
    waitsOn: person,
    payload: seed.payload,
    status: seed.status ?? 'pending',
    ...(seed.isUndone && { revertStatus: 'reverted' }),
    // Runs when an approval is tried. Null lets it go on.
    refuseApproval: () =>
      needsWebApp ? refuse(409, 'cannot_decide_here', { message: seed.cannotDecide?.sentence }) : null,
    // Uses the caller who approves, who needn't be the inbox's owner. A created task is assigned
    // to that caller.
    apply: (caller) => applySeed(state, caller, id, seed),
  })
}

function seedInbox(state: PlatformState, owner: Caller): Inbox {
  const inbox: Inbox = { owner, items: new Map(), mentions: new Map(), answers: [], clearedQuestionIds: new Set() }
  if (owner.workspace !== state.company.workspaces.tidewell) {
    for (const seed of SMALL_WORKSPACE_SEEDS) addItem(state, inbox, seed)
    return inbox
  }
  for (const seed of ITEM_SEEDS) addItem(state, inbox, seed)
  // Counted after the seeds are in, with the open proposals from the chat. If 20 wait and
  // `inboxItems` is 25, the loop adds numbers 21 to 25. If enough wait already, it adds none and
  // removes none.
  const waiting = otherItemsOf(inbox).length + actionsOf(state, inbox).filter(isOpen).length
  for (let number = waiting + 1; number <= (state.options.inboxItems ?? 0); number++) {
    // At least 301 hours old, so the filling is older than the seeds, which go back 300 hours at
    // most. Each one is an hour older than the one before.
    addItem(state, inbox, arrivalSeed(number, 300 + number))
  }
  for (const { title, hoursAgo } of MENTION_SEEDS) {
    // Takes the text before the first space, such as “Idris”, and compares it with the start of
    // the owner's name.
    if (owner.person.name.startsWith(title.slice(0, title.indexOf(' ')))) continue // Nobody mentions themselves.
    const id = stableId('mention', `${owner.person.id} ${title}`)
    inbox.mentions.set(id, { id, title, createdAt: state.startedAt - hoursAgo * HOUR_MS })
  }
  return inbox
}

/** Changes tasks and documents. What happens outside the platform, such as a mail, just counts as done. */
function applySeed(state: PlatformState, caller: Caller, id: string, seed: DecisionSeed): boolean {
  // A payload without a title falls back to the title of the decision.
  const { title = seed.title, task_title, folder_name, list_name, target_list_name } = seed.payload
  const store = taskStore(state, caller.workspace)
  const listNamed = (name?: string) => writableLists(state, caller).find((list) => list.name === name)
  const task = [...store.tasks.values()].find((candidate) => candidate.title === task_title)

  // The result tells whether the target was found. If a list, task or folder is missing, nothing
  // is changed and it is false.
  switch (seed.actionType) {
    case 'vemra_task_create': {
      const list = listNamed(list_name)
      const assignee = { type: 'user', id: caller.person.id } as const
      // The task's id comes from the decision's id, so the same decision leads to the same task
      // id.
      if (list) addTask(store, { id: stableId('task', id), title, list, assignee })
      return list !== undefined
    }
    case 'update_task':
      if (task) changeTask(state, caller, task, { priority: 'high' })
      return task !== undefined
    case 'move_task': {
      const list = listNamed(target_list_name)
      if (task && list) task.list = list
      return Boolean(task && list)
    }
    case CORTEX_FILING_ACTION: {
      const library = cortexStore(state).libraryOf(caller.workspace)
      const folder = [...library.folders.values()].find(({ name }) => name === folder_name)
      // The seed's summary becomes the text of the document, which is empty without one.
      if (folder)
        library.addDocument({ title, markdown: seed.summary ?? '', folderId: folder.id, source: { kind: 'manual' } })
      return folder !== undefined
    }
    default:
      return true
  }
}
