/*
 * Serves the connections of one task: the further lists it is in, its links to other tasks and its
 * followers. Each route goes through withExtras, which is told whether the request reads or
 * changes and hands over the task's extras, the task and the workspace's store. Further lists live
 * on the task itself, followers in its extras, and links in one map that the tasks share, so a
 * link made from one task also shows on the other. What the caller can't see is left out, or
 * answered as null.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { type Caller, json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import type { Link } from '../conversation/extras-model'
import { extrasStore, withExtras } from '../conversation/task-extras'
import { addableSpaces } from '../detail/lookup-routes'
import { canSee, findPlace, hasRole, peopleOf, TASKS } from '../task-access'
import type { WorkspaceTasks } from '../task-model'

const DONE = json({ ok: true })
/**
 * The keys are the error codes as well, so notTaken accepts only a code that has a message here.
 */
const MESSAGES = {
  invalid_list: 'That list can’t take this task.',
  already_in_list: 'This task is already in that list.',
  self_link: 'A task can’t be linked to itself.',
  already_linked: 'These tasks are already linked.',
  link_not_found: 'That link was already removed.',
  target_not_found: 'That task isn’t there any more.',
  invalid_follower: 'That person can’t see this task.',
}

const listSchema = z.object({ listId: z.string() })
const linkSchema = z.object({ targetIssueId: z.string(), linkType: z.enum(['related', 'blocks']) })
const followerSchema = z.object({ userId: z.string() })

const notTaken = (code: keyof typeof MESSAGES) => refuse(400, code, { message: MESSAGES[code] })
/**
 * A link is stored once, with a direction, but is looked up from either end.
 */
const endsOf = ({ sourceIssueId, targetIssueId }: Link) => [sourceIssueId, targetIssueId]

/** A task's further lists, its links and its followers. */
export function connectionRoutes(state: PlatformState): ProductRoute[] {
  // Goes through the links of all tasks and keeps those with this task at either end, as source or
  // as target.
  const linksOf = (id: string) => [...extrasStore(state).links.values()].filter((link) => endsOf(link).includes(id))

  return [
    {
      method: 'GET',
      path: `${TASKS}/:id/lists`,
      answer: (request) =>
        withExtras(state, request, 'read', (_, { list, otherLists }, store) => {
          const { folder } = list
          // A caller may see the list but not the folder around it. The folder's name is then
          // null, while the space's name is still given.
          const folderName = canSee(request, folder, store) ? folder.name : null
          // The home list is answered separately, so it is kept out of the others even if
          // otherLists holds it.
          const others = otherLists.filter((other) => other !== list && canSee(request, other, store))
          return json({
            home: { listId: list.id, listName: list.name, spaceName: folder.space.name, folderName },
            others: others.map(({ id, name }) => ({ listId: id, name })),
          })
        }),
    },
    {
      method: 'GET',
      path: `${TASKS}/:id/lists/picker`,
      answer: (request) =>
        withExtras(state, request, 'read', (_extras, _task, store) => json({ spaces: addableSpaces(request, store) })),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/lists`,
      answer: withBody(listSchema, (request) =>
        withExtras(state, request, 'change', (_, task, store) => {
          const list = findPlace(store, 'list', request.body.listId)
          // An unknown list and one where the caller lacks the member role get the same refusal.
          // The role is asked of the list being added, on top of the right to change the task.
          if (!list || !hasRole(request, list, 'member')) return notTaken('invalid_list')
          if (list === task.list || task.otherLists.includes(list)) return notTaken('already_in_list')
          task.otherLists.push(list)
          return DONE
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/:id/lists`,
      answer: withBody(listSchema, (request) =>
        withExtras(state, request, 'change', (_, task) => {
          // Removing a list that the task isn't in changes nothing and still succeeds. The home
          // list is task.list, so this route can't take a task out of it.
          task.otherLists = task.otherLists.filter(({ id }) => id !== request.body.listId)
          return DONE
        }),
      ),
    },

    {
      method: 'GET',
      path: `${TASKS}/:id/links`,
      answer: (request) =>
        withExtras(state, request, 'read', (_, task, store) => {
          // A link whose other task has left the store is dropped from the answer. If that task
          // exists but the caller can't see it, the link stays with other set to null, so it can
          // still be removed by its id.
          const links = linksOf(task.id).flatMap((link) => {
            const otherId = endsOf(link).find((id) => id !== task.id) ?? ''
            return store.tasks.has(otherId) ? [{ ...link, other: visibleTask(request, store, otherId) }] : []
          })
          return json({ links })
        }),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/links`,
      answer: withBody(linkSchema, (request) =>
        withExtras(state, request, 'change', (_, task, store) => {
          const { targetIssueId } = request.body
          if (targetIssueId === task.id) return notTaken('self_link')
          // A task that doesn't exist and one that the caller can't see give the same answer.
          if (!visibleTask(request, store, targetIssueId)) return notTaken('target_not_found')
          // Two tasks have at most one link, whatever its type or direction: once A blocks B, a
          // request from B to relate to A is refused.
          if (linksOf(task.id).some((link) => endsOf(link).includes(targetIssueId))) return notTaken('already_linked')
          const id = randomUUID()
          // The body brings only the target and the type. The source is the task in the path, so
          // for "blocks" that is the task that blocks.
          extrasStore(state).links.set(id, { ...request.body, id, sourceIssueId: task.id })
          return DONE
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/:id/links/:linkId`,
      answer: (request) =>
        withExtras(state, request, 'change', (_, task) => {
          // Searches only this task's links, so the id of a link between two other tasks is not
          // found here. Either end may remove it.
          const link = linksOf(task.id).find(({ id }) => id === request.params.linkId)
          if (!link) return notTaken('link_not_found')
          extrasStore(state).links.delete(link.id)
          return DONE
        }),
    },

    {
      method: 'GET',
      path: `${TASKS}/:id/followers`,
      answer: (request) =>
        withExtras(state, request, 'read', ({ followers }) => {
          // Followers are stored as ids and answered in the order of the company's people, not in
          // the order they began to follow.
          const people = state.company.people.filter(({ id }) => followers.has(id))
          return json({ followers: people.map(({ id, name }) => ({ userId: id, displayName: name })) })
        }),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/followers`,
      answer: withBody(followerSchema, (request) =>
        withExtras(state, request, 'change', ({ followers }, { list }) => {
          const { userId } = request.body
          // A follower has to be among the people of the task's home list; further lists are not
          // looked at.
          const seesTask = peopleOf(state, request.workspace, list).some((person) => person.userId === userId)
          if (!seesTask) return notTaken('invalid_follower')
          // The followers are a set, so adding somebody twice leaves one entry and succeeds both
          // times.
          followers.add(userId)
          return DONE
        }),
      ),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/:id/followers`,
      answer: withBody(followerSchema, (request) =>
        withExtras(state, request, 'change', ({ followers }) => {
          followers.delete(request.body.userId)
          return DONE
        }),
      ),
    },
  ]
}

/**
 * Gives the little that a link shows of its other task, or null both when the task is missing and
 * when the caller can't see its home list.
 */
function visibleTask(caller: Caller, store: WorkspaceTasks, id: string) {
  const task = store.tasks.get(id)
  return task && canSee(caller, task.list, store) ? { id, key: task.key, title: task.title } : null
}
