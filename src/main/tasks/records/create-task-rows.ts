/*
 * Makes the task rows of a reply, with or without their pictures. Each variant builds on `row`,
 * which converts the sent task and then passes it through `withAgentPicture`. The rows of a list
 * are made at the same time, yet keep the order sent, because `Promise.all` returns results by
 * position. One row that rejects makes the whole list reject.
 */
import type { SubtasksByParent, Task } from '../../../bridge/tasks/task'
import type { Log } from '../../backend/logger'
import type { PeoplePhotos } from '../../backend/pictures/create-people-photos'
import type { TaskPictures } from '../../backend/pictures/create-task-pictures'
import { withAgentPicture } from '../../backend/pictures/with-agent-picture'
import { toTask } from './task-records'
import type { SentTask } from './task-replies'

export type TaskRows = ReturnType<typeof createTaskRows>
type Deps = { readonly pictures: TaskPictures | null; readonly agentPictures: PeoplePhotos | null; readonly log: Log }

/** Turns the tasks of a reply into rows, in the order sent. `route` names the reply in the log. */
export function createTaskRows({ pictures, agentPictures, log }: Deps) {
  const logUnreadableDate = (route: string) => log.warn('tasks.date_unreadable', { route })

  function row(route: string, sent: SentTask): Promise<Task> {
    // The callback ties an unreadable date to the reply it came in, as `toTask` isn't told the
    // route.
    const task = toTask(sent, () => logUnreadableDate(route))
    return withAgentPicture(sent, task, agentPictures)
  }

  async function rowWithPicture(route: string, sent: SentTask): Promise<Task> {
    const first = sent.pictures?.images[0]
    // The row and its picture are awaited together. Without an image, or without `pictures`, the
    // second result is undefined and the default makes it null.
    const [task, picture = null] = await Promise.all([row(route, sent), first && pictures?.get(first)])
    return { ...task, picture }
  }

  /** Only for what a list view shows: every picture is a request, and travels to the page whole. */
  function withPictures(route: string, sent: readonly SentTask[]) {
    return Promise.all(sent.map((task) => rowWithPicture(route, task)))
  }

  return {
    row,
    rows: (route: string, sent: readonly SentTask[]) => Promise.all(sent.map((task) => row(route, task))),
    withPictures,
    async subtasksByParent(route: string, sent: Readonly<Record<string, SentTask[]>>): Promise<SubtasksByParent> {
      // Every parent's subtasks start loading at once, and each list stays paired with its
      // parent's id.
      const levels = Object.entries(sent).map(async ([id, tasks]) => [id, await withPictures(route, tasks)] as const)
      return Object.fromEntries(await Promise.all(levels))
    },
    logUnreadableDate,
  }
}
