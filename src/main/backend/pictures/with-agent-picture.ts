import type { TaskPerson } from '../../../bridge/tasks/task'
import type { PeoplePhotos } from './create-people-photos'

type SentTask = { readonly assignee?: { readonly avatarUrl?: string | null } | null }

/** Gives a task that is assigned to an agent the agent's picture. Pages look up the photos of people themselves. */
export async function withAgentPicture<Built extends { readonly assignee: TaskPerson | null }>(
  sent: SentTask,
  task: Built,
  agentPictures: PeoplePhotos | null,
): Promise<Built> {
  const avatarUrl = sent.assignee?.avatarUrl
  if (!agentPictures || !task.assignee?.agent || !avatarUrl) return task
  const picture = await agentPictures.get(avatarUrl)
  return picture ? { ...task, assignee: { ...task.assignee, agent: { picture } } } : task
}
