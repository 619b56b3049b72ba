import type { AttachmentDeps } from '../../../src/main/tasks/conversation/create-task-attachments'
import { createTasks } from '../../../src/main/tasks/create-tasks'
import { NO_ATTACHMENTS } from '../../../src/main/tasks/tasks-answering'
import { apiClientFor } from '../api-client-for'
import type { Person } from '../company/people'
import type { Platform } from '../start-platform'
import { spaceOf } from './task-model'
import { taskStore } from './task-store'

/** For tests: the app's tasks service, signed in to this platform's main workspace as this person. */
export function tasksFor(platform: Platform, person: Person, attachments: Partial<AttachmentDeps> = {}) {
  const { createRequests, workspace, isStorageAddress, fetch, log } = apiClientFor(platform, person)
  const { id, name } = platform.company.workspaces.tidewell
  workspace.offer([{ id, name }])
  workspace.choose(id)
  return createTasks({
    createRequests,
    pictures: null,
    agentPictures: null,
    attachments: { ...NO_ATTACHMENTS, isStorageAddress, fetch, ...attachments },
    log,
  })
}

/** For tests: the first task of this title in the main workspace, as it is stored. */
export function taskTitled(platform: Platform, title: string) {
  const task = [...taskStore(platform).tasks.values()].find((candidate) => candidate.title === title)
  if (!task) throw new Error(`No task has the title ${title}`)
  return task
}

/** For tests: the space, folder or list of this name in the main workspace, with the scope that opens it. */
export function placeNamed(platform: Platform, name: string) {
  const { spaces, folders, lists } = taskStore(platform)
  const place = [...spaces, ...folders, ...lists].find((candidate) => candidate.name === name)
  if (!place) throw new Error(`No place is named ${name}`)
  const { kind, id } = place
  const scope = {
    spaceId: spaceOf(place).id,
    folderId: kind === 'folder' ? id : null,
    listId: kind === 'list' ? id : null,
  }
  return { kind, id, scope }
}
