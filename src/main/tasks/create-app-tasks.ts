/*
 * Builds the tasks area for the app by joining the tasks service to the shell's backend, its web
 * pages and its quit handling. Deletes are routed through `createDeferredDeletes`, which gets the
 * `deleteTask` defined here, so that a finished delete also drops the task's kept description. The
 * returned object lays the deferred deletes and a few links over the service.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { errorName } from '../../bridge/error-name'
import { type Log, logger } from '../backend/logger'
import { createAvatars } from '../backend/pictures/create-avatars'
import { createTaskPictures } from '../backend/pictures/create-task-pictures'
import { createVemraFiles } from '../backend/pictures/create-vemra-files'
import { createFilePicker } from '../shell/create-file-picker'
import type { Shell } from '../shell/create-shell'
import { openOutside } from '../shell/security/open-outside'
import type { createAppKeptBriefs } from './briefs/create-app-kept-briefs'
import { ATTACHMENT_MAX_BYTES } from './conversation/create-task-attachments'
import { createTasks } from './create-tasks'
import { createDeferredDeletes } from './writes/create-deferred-deletes'

/** The bridge area `tasks`: the tasks service, the texts that aren't saved, and the links into the web app. */
export function createAppTasks(
  { backend, webPages, quitHooks: { onShutdown } }: Shell,
  keptTexts: ReturnType<typeof createAppKeptBriefs>,
) {
  const { createRequests, isStorageAddress, vemraOrigin, photos, fetch } = backend
  const log = logger.create('tasks')
  // Without an origin there are no files, and `createAvatars` is given null for them.
  const files = vemraOrigin ? createVemraFiles({ apiUrl: vemraOrigin, fetch, log }) : null
  const tasks = createTasks({
    createRequests,
    pictures: createTaskPictures({ isStorageAddress, fetch, log }),
    agentPictures: createAvatars({ files, vemraOrigin, photos, log }),
    attachments: { pickFile: createAttachmentPicker(log), openExternal: openOutside, isStorageAddress, fetch },
    log,
  })

  async function deleteTask(taskId: string, workspaceId: string | null) {
    const answer = await tasks.deleteTask(taskId, workspaceId)
    // Here and not only in the page, which is gone when a quit sends the delete.
    if (answer.status === 'ok') {
      // Failing to drop the text is logged and swallowed, because the task is already deleted and
      // the caller must still hear ok.
      await keptTexts
        .dropDescription(taskId)
        .catch((error) => log.error('tasks.description_not_dropped', { error: errorName(error) }))
    }
    return answer
  }
  // `forget` is held back from the returned object, since only `setActive` calls it.
  const { forget, ...deletes } = createDeferredDeletes({ deleteTask, onShutdown, sleep })

  // Later spreads win: a name that both hold comes from `deletes`.
  return {
    ...tasks,
    ...deletes,
    keepBrief: keptTexts.keep,
    keptBriefs: keptTexts.list,
    webLink: webPages.taskLink,
    openOnWeb: webPages.openTask,
    // Stands after the spreads to replace the service's own `setActive`, which it calls once
    // `forget` has run.
    setActive(active: boolean) {
      forget()
      tasks.setActive(active)
    },
  }
}

function createAttachmentPicker(log: Log) {
  return createFilePicker(log, {
    title: 'Attach a file',
    maxBytes: ATTACHMENT_MAX_BYTES,
    event: 'tasks.attachment_unreadable',
  })
}
