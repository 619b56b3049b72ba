import { counted } from '../../../bridge/counted'
import { countOf } from '../review/review-copy'

export const NEXT_STEPS_COPY = {
  heading: 'Next steps',
  copy: 'Copy the next steps',
  copyFailed: 'Couldn’t copy the next steps. Try again.',
}

export const TODOS_TOOLBAR_COPY = {
  groupLabel: 'To-do actions',
  selectAll: 'Select all to-dos',
  copyLabel: 'Copy to-dos',
  copyTitle: 'Copy the selected to-dos, or all of them',
  copyFailed: 'Couldn’t copy the to-dos. Try again.',
}

/**
 * The wording of error and unconfirmed must stay apart: the first says that the push failed, the
 * second that tasks may exist already and a blind retry could repeat them.
 */
export const PUSH_TODOS_COPY = {
  addAll: 'Add to a list',
  callsAreaOff: 'Calls are switched off for this workspace',
  disabledNothingToPush: 'Every to-do has been through approval or is waiting for it',
  modalTitle: 'Add to-dos to a list',
  pickListPrompt: 'Choose a list first',
  busy: 'The to-dos are being added',
  retryViaInboxReason: 'The to-dos that failed can be retried from the inbox',
  failuresIntro: 'These couldn’t be added:',
  close: 'Close',
  cancel: 'Cancel',
  confirm: 'Add to-dos',
  conflict: 'These to-dos are already being added. Wait a moment, then check the list.',
  error: 'Couldn’t add the to-dos.',
  unconfirmed: 'No answer came, but the to-dos may have been added. Check the list before you try again.',
  nothingNew: 'There was nothing new to add.',
}

export const LIST_PICKER_COPY = {
  loading: 'Loading…',
  failed: 'Couldn’t load the lists. Close this and try again.',
  empty: 'There are no lists you can add a task to.',
  search: 'Search lists',
  noMatch: 'No list has that name.',
  treeLabel: 'Lists',
}

/**
 * The shared count for the toolbar, the copy message and the push messages.
 */
export const todoCountLine = (count: number) => countOf('actionItems', count)
export const selectedCountLine = (count: number) => `${count} selected`
export const selectTodoLabel = (text: string) => `Select: ${text}`
export const copiedLine = (count: number) => `Copied ${todoCountLine(count)}.`
export const nextStepsCopiedMessage = (count: number) => `Copied ${counted(count, 'next step')}.`

/**
 * The verb and the noun change together: 1 gives "needs no approval will become a task", while 0
 * and 2 take the plural. The ending tells the person that ticks don't limit a push.
 */
export function pushTodosCountLine(count: number) {
  const outcome = count === 1 ? 'needs no approval will become a task' : 'need no approval will become tasks'
  return `${todoCountLine(count)} raised in this call that ${outcome} in the list you choose, selected or not.`
}
export const pushTodosBusySummary = (listName: string) => `Adding to ${listName}…`
export const pushedLine = (count: number, listName: string) => `Pushed ${todoCountLine(count)} to ${listName}.`
/**
 * Takes the failed ones and not the total, which it adds up itself: 3 and 2 give "Created 3 of 5".
 */
export const partlyPushedLine = (created: number, failed: number) =>
  `Created ${created} of ${created + failed} to-dos — ${failed} failed.`
