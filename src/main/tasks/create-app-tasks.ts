import { setTimeout as sleep } from 'node:timers/promises'
import { type Log, logger } from '../backend/logger'
import { createAvatars } from '../backend/pictures/create-avatars'
import { createTaskPictures } from '../backend/pictures/create-task-pictures'
import { createVemraFiles } from '../backend/pictures/create-vemra-files'
import { createFilePicker } from '../shell/create-file-picker'
import type { Shell } from '../shell/create-shell'
import { noticeBriefPaused } from '../shell/notice-brief-paused'
import { openOutside } from '../shell/security/open-outside'
import { createAppKeptBriefs } from './briefs/create-app-kept-briefs'
import { ATTACHMENT_MAX_BYTES } from './conversation/create-task-attachments'
import { createTasks } from './create-tasks'
import { createDeferredDeletes } from './writes/create-deferred-deletes'

/** The bridge area `tasks`: the tasks service, the store of unsaved text, and the links into the web app. */
export function createAppTasks({ backend, auth, mainWindow, webPages, quitHooks: { onShutdown } }: Shell) {
  const { createRequests, isStorageAddress, vemraOrigin, photos, fetch } = backend
  const log = logger.create('tasks')
  const files = vemraOrigin ? createVemraFiles({ apiUrl: vemraOrigin, fetch, log }) : null
  const keptBriefs = createAppKeptBriefs({
    auth,
    onShutdown,
    onPaused: () => noticeBriefPaused(mainWindow.bringToFront),
  })
  const tasks = createTasks({
    createRequests,
    pictures: createTaskPictures({ isStorageAddress, fetch, log }),
    agentPictures: createAvatars({ files, vemraOrigin, photos, log }),
    attachments: { pickFile: createAttachmentPicker(log), openExternal: openOutside, isStorageAddress, fetch },
    log,
  })
  const { forget, ...deletes } = createDeferredDeletes({ deleteTask: tasks.deleteTask, onShutdown, sleep })
  return {
    ...tasks,
    ...deletes,
    keepBrief: keptBriefs.keep,
    keptBriefs: keptBriefs.list,
    webLink: webPages.taskLink,
    openOnWeb: webPages.openTask,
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
