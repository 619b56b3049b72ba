/*
 * Holds the fixed texts of the task screens, so that components and label builders share one
 * wording. `TASKS_COPY` comes first because the tables for failures and priorities read entries
 * from it while the module loads; moved above it, they would throw. Those two tables are keyed by
 * union types, so a new reason or priority without a text fails the type check. Texts that carry
 * names or counts are mostly built in `task-labels` out of the entries here.
 */
import type { TaskPriority } from '../../../bridge/tasks/task'
import type { TasksFailReason } from './use-tasks-read'

/**
 * Some entries have the same text under two keys, such as `taskName` and `taskTitle`, `addTask`
 * and `addTaskPanel`, or `nextWeek` and `nextWeekDay`, so changing one leaves the other as it was.
 * Others are parts of longer labels: `addTask` and `taskAdded` get " to " and a list name behind
 * them, and `dueDate` gets a colon and a value, so these must stay without end punctuation. The
 * label tests spell out "Due date: No due date" and fail when either half changes.
 */
export const TASKS_COPY = {
  // Screen, tabs and toolbar
  title: 'Tasks',
  spaces: 'Spaces',
  loadingSpaces: 'Loading your spaces…',
  loading: 'Loading tasks…',
  views: 'Views',
  path: 'Path',
  brief: 'Brief',
  list: 'List',
  board: 'Board',
  timeline: 'Timeline',
  calendar: 'Calendar',
  workload: 'Workload',
  allLists: 'All lists',
  share: 'Share',
  members: 'Members',
  addTask: 'Add task',
  recentLists: 'Recent',
  newTask: 'New task',
  timelineOptions: 'Timeline options',

  // Task fields and panel
  task: 'Task',
  addColumn: 'Add column',
  status: 'Status',
  assignee: 'Assignee',
  image: 'Image',
  dueDate: 'Due date',
  priority: 'Priority',
  estimate: 'Estimate',
  progress: 'Progress',
  startDate: 'Start date',
  dates: 'Dates',
  details: 'Details',
  conversation: 'Conversation',
  close: 'Close',
  expand: 'Expand',
  more: 'More',
  done: 'Done',
  subtask: 'Subtask',
  subtasks: 'Subtasks',
  moreFields: 'More fields',
  addToTask: 'Add to this task',

  // Calendar and dates
  today: 'Today',
  week: 'Week',
  month: 'Month',
  calendarRange: 'Calendar range',
  previousWeek: 'Previous week',
  nextWeek: 'Next week',
  previousMonth: 'Previous month',
  nextMonth: 'Next month',

  // Screen states
  failedTitle: 'Tasks couldn’t be loaded',
  signedOutTitle: 'You’re signed out of Vemra',
  signedOut: 'Your sign-in ended. Sign in again to see your tasks.',
  signInAgain: 'Sign in again',
  signInAgainFailed: 'Couldn’t open the sign-in screen. Quit Vemra and open it again.',
  spacesFailed: 'Your spaces couldn’t be loaded.',
  notFound: 'This space, folder or list isn’t there any more, or isn’t shared with you.',
  notAvailableTitle: 'Tasks isn’t available here yet',
  notAvailable: 'Your Vemra doesn’t send tasks to the app yet. You can still see them in Vemra on the web.',
  needsWorkspace: 'Its tasks show here.',
  noSpacesTitle: 'No spaces yet',
  noSpaces: 'Spaces you make in Vemra on the web show up here.',
  emptyTitle: 'No tasks here yet',
  empty: 'Tasks added to this list in Vemra on the web show up here.',
  tryAgain: 'Try again',
  refreshFailed: 'Couldn’t refresh your tasks.',
  openInVemra: 'Open in Vemra',
  minimize: 'Minimize',
  showPicture: 'Show picture',
  picturesOnWeb: 'Pictures open in Vemra on the web.',
  moreOnWeb: 'More tasks in this list open in Vemra on the web.',

  // Controls that are not in the app yet
  webOnly: 'This isn’t in the app yet. Open the task in Vemra on the web.',
  columnsOff: 'Columns are changed in Vemra on the web for now.',

  // Adding a task
  taskName: 'Task name',
  addTaskPanel: 'Add task',
  chooseList: 'Choose a list',
  listLabel: 'List',
  searchLists: 'Search lists',
  noListsMatch: 'No lists match',
  loadingLists: 'Loading lists…',
  listsFailed: 'Your lists couldn’t be loaded.',
  noAddableLists: 'There are no lists you can add a task to.',
  cancel: 'Cancel',
  adding: 'Adding…',
  pickListFirst: 'Choose a list first.',
  nameFirst: 'Give the task a name first.',
  taskAdded: 'Task added',

  // Changing a task
  taskTitle: 'Task name',
  unassigned: 'Unassigned',
  checked: 'Checked',
  noPriority: 'No priority',
  noDue: 'No due date',
  dismiss: 'Dismiss',
  searchStatuses: 'Search statuses',
  noStatusesMatch: 'No statuses match',
  loadingPeople: 'Loading people…',
  peopleFailed: 'People couldn’t be loaded.',
  statusOff: 'This task’s list couldn’t be read, so its status can’t be changed here.',
  alreadyDone: 'This task is already done',
  noDoneStatus: 'This list has no done status',
  setDates: 'Set dates',
  taskLocation: 'Task location',
  tomorrow: 'Tomorrow',
  nextWeekDay: 'Next week',
  clear: 'Clear',

  // Why a save did not happen
  saveFailed: 'Your change wasn’t saved. Check your connection and try again.',
  addUnconfirmed: 'Vemra didn’t confirm this task. It may already be in the list, so check before you try again.',
  saveGone: 'This task isn’t there any more, or isn’t shared with you.',
  addGone: 'This list isn’t there any more, or isn’t shared with you.',
  saveRefused: 'You can view this task but not change it.',
  addRefused: 'You can view this list but not add tasks to it.',
  addDatesRefused: 'This task couldn’t be added with these dates. Change or clear the due date and try again.',
  saveDatesRefused:
    'Vemra didn’t take these dates, so they’re back as they were. A start date can’t be after the due date.',
  saveStatusGone: 'That status isn’t on this list any more.',
  saveAssigneeGone: 'That person can’t be assigned here any more.',
  saveSignedOut: 'Sign in again to save your change.',
  saveWorkspace: 'Choose a workspace to save your change.',
  saveNotAvailable: 'Your Vemra doesn’t save tasks from the app yet. Make the change in Vemra on the web.',

  // Why a card's new place did not happen; the task view switch
  placeNotKept:
    'Your Vemra doesn’t keep the order of cards from the app yet, so the card is back. Reorder it in Vemra on the web.',
  placeBoardChanged: 'The board changed meanwhile, so the card is back. It’s been read again: try once more.',
  placeNotMovable: 'This task can’t be moved on this board.',
  taskView: 'Task view',
}

/**
 * The text that `TasksFailed` shows under its title, looked up by the reason of the failed read.
 * Being signed out and tasks not being available have no entry, as they have components of their
 * own with other buttons. `Readonly` stops writes at compile time only; the object isn't frozen.
 */
export const TASKS_FAIL_REASONS: Readonly<Record<TasksFailReason, string>> = {
  thrown: 'Something went wrong on the way. Try again in a moment.',
  'not-found': TASKS_COPY.notFound,
  unavailable: 'Vemra couldn’t be reached. Check your connection and try again.',
  'rate-limited': 'Vemra is busy. Wait a moment and try again.',
}

/**
 * `none` has a text here, so a lookup gives "No priority" and never undefined. It's taken from
 * `TASKS_COPY` so that the two can't drift apart.
 */
export const PRIORITY_LABELS: Readonly<Record<TaskPriority, string>> = {
  urgent: 'Urgent',
  high: 'High',
  medium: 'Medium',
  low: 'Low',
  none: TASKS_COPY.noPriority,
}

/**
 * Monday is index 0 and Sunday 6, while `Date.getDay()` starts with Sunday at 0. An index from
 * there needs a shift, `(day + 6) % 7`: Sunday 0 becomes 6 and Wednesday 3 becomes 2.
 */
export const WEEKDAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'] as const

/**
 * `deleteMaybe` and `deleteFailed` must stay apart. The first leaves open whether the task still
 * exists and so doesn't ask for another try; the second says that it's still there and does.
 */
export const UNDO_COPY = {
  undo: 'Undo',
  nothingToUndo: 'Nothing to undo',
  undoGone: 'That change or its task isn’t there any more.',
  undoRefused: 'You can view this task but not change it, so nothing was undone.',
  undoNotAvailable: 'Undoing from the app needs a newer version of Vemra.',
  undoSignedOut: 'Sign in again to undo.',
  undoFailed: 'Couldn’t undo that. Check your connection and try again.',
  deleteTask: 'Delete task',
  deleteOff: 'You can view this task but not delete it.',
  deleteRefused: 'The task wasn’t deleted: you may not delete it.',
  deleteNotAvailable: 'Deleting from the app needs a newer version of Vemra.',
  deleteSignedOut: 'Sign in again to delete the task.',
  deleteMaybe: 'Vemra didn’t confirm the delete. The task may be gone all the same.',
  deleteFailed: 'The task wasn’t deleted. Try again.',
  // The one entry that is a function, so it has to be called with the text of the change: "Task
  // added" gives "Undo: Task added".
  undoChange: (message: string) => `Undo: ${message}`,
}
