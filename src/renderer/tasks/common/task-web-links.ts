/*
 * Takes tasks and views to the web by copying a link, opening a page, or catching a modified click
 * on a loaded task. The two async functions ask the bridge and report failures through `say`: a
 * refusal shows the answer's own message, a throw shows a text of `LINK_COPY`. The click handler
 * only finds the task and leaves the opening to its callback.
 */
import type { MouseEvent } from 'react'
import { errorName } from '../../../bridge/error-name'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import type { TaskTarget } from '../../../main/shell/create-web-pages'
import { writeToClipboard } from '../../shared/write-to-clipboard'
import { findTask } from './find-task'

export const LINK_COPY = {
  copyViewLink: 'Copy link to this view',
  copied: 'Link copied',
  copyFailed: 'Couldn’t copy the link. Try again.',
  openOnWebFailed: 'Couldn’t open Vemra on the web. Try again.',
}

/** Shows a note. */
type Say = (text: string) => void

export async function copyWebLink(target: TaskTarget, say: Say) {
  const link = await vemra.tasks.webLink(target).catch((error) => {
    console.error('tasks.web_link_failed', { error: errorName(error) })
    // Gives a rejected call the shape of a refused answer, so the one check below handles both.
    return { status: 'failed', message: LINK_COPY.copyFailed } as const
  })
  if (link.status === 'failed') return say(link.message)
  try {
    await writeToClipboard(link.url)
    say(LINK_COPY.copied)
  } catch (error) {
    console.warn('tasks.copy_link_failed', { error: errorName(error) })
    say(LINK_COPY.copyFailed)
  }
}

export async function openOnWeb(target: TaskTarget, say: Say) {
  try {
    const answer = await vemra.tasks.openOnWeb(target)
    if (answer.status === 'failed') say(answer.message)
  } catch (error) {
    console.error('tasks.open_on_web_failed', { error: errorName(error) })
    say(LINK_COPY.openOnWebFailed)
  }
}

/** The `onClickCapture` around a view: a click with Command or Control on a `data-task-id` opens the task on the web. */
export function openTaskElsewhere(event: MouseEvent, data: TaskViewData | null, open: (task: Task) => void) {
  if (!opensElsewhere(event) || !data || !(event.target instanceof Element)) return
  // The click may land on an icon or text inside the row, so the nearest ancestor with an id
  // counts.
  const taskId = event.target.closest('[data-task-id]')?.getAttribute('data-task-id')
  const task = taskId ? findTask(data, taskId) : null
  if (!task) return
  event.preventDefault()
  // In the capture phase this keeps the click from reaching the task's own handler, which would
  // open it in the app too.
  event.stopPropagation()
  open(task)
}

/** As with a link in a browser. */
function opensElsewhere({ metaKey, ctrlKey }: MouseEvent): boolean {
  return metaKey || ctrlKey
}
