/*
 * Holds the words of a task's history and builds its sentences from single entries. One sentence
 * tells what a change did, the other what undoing it would bring, which is why the second reads
 * the value from before. Both quote values through the same helper, so long ones are cut alike.
 */
import type { ChangeOrigin, HistoryEntry } from '../../../../bridge/tasks/task-detail'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'

export const HISTORY_COPY = {
  title: 'History',
  loading: 'Loading the history…',
  notAvailable: 'The history needs a newer version of Vemra.',
  loadFailed: 'The history couldn’t be read.',
  retry: 'Try again',
  emptyTitle: 'No changes yet',
  emptyDescription: 'Changes to this task will be listed here.',
  undoneBy: 'Undone by',
  undo: 'Undo',
  undoing: 'Undoing…',
  showEarlier: 'Show earlier changes',
  loadingEarlier: 'Loading earlier changes…',
  earlierFailed: 'Earlier changes couldn’t be read.',
  confirmTitle: 'Undo this change?',
  cancel: 'Cancel',
  confirm: 'Undo change',
  undone: 'The change was undone.',
  undoFailed: 'The change couldn’t be undone. Try again.',
}

export const ORIGIN_LABELS: Readonly<Record<ChangeOrigin, string>> = {
  web: 'On the web',
  desktop: 'In the app',
  agent: 'By an agent',
  automation: 'By an automation',
  api: 'Through the API',
  import: 'Imported',
}

/** A description would otherwise fill the section. */
const VALUE_MAX = 80

export function changeSentence({ actorName, fieldName, before, after, isUndo }: HistoryEntry): string {
  const actor = actorName ?? PANEL_COPY.someone
  // Tested first, so the sentences below can count on a new value. An empty string counts as
  // cleared, just like null.
  if (!after) return `${actor} ${isUndo ? 'undid a change and cleared' : 'cleared'} ${fieldName}`
  if (isUndo) return `${actor} changed ${fieldName} back to ${quoted(after)}`
  if (!before) return `${actor} set ${fieldName} to ${quoted(after)}`
  return `${actor} changed ${fieldName} from ${quoted(before)} to ${quoted(after)}`
}

export function confirmSentence({ fieldName, before }: HistoryEntry, taskTitle: string): string {
  return `${fieldName} of ${quoted(taskTitle)} ${before ? `goes back to ${quoted(before)}` : 'will be cleared'}.`
}

function quoted(value: string): string {
  // Spreading splits by code point, so the cut can't halve a surrogate pair. A value of 80
  // characters stays whole; one of 81 keeps its first 80 and gets an ellipsis.
  const characters = [...value]
  return `“${characters.length > VALUE_MAX ? `${characters.slice(0, VALUE_MAX).join('')}…` : value}”`
}
