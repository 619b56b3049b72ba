/*
 * Holds the wording of the inbox: fixed texts, a few functions that fit a name or a number into a
 * sentence, and tables from a kind, a reason or a status to words. The tables typed as records
 * must cover each value of their key type, so a value added there without a text here doesn't
 * compile. The map of decisions already handled gives no such guarantee: it takes any string or
 * null, and a status it lacks gives undefined, so its callers need a text to fall back on.
 */
import type {
  InboxCannotDecideReason,
  InboxDecisionStatus,
  InboxItemKind,
  InboxNoticeKind,
} from '../../bridge/inbox/inbox-list'

/**
 * Keep the two sorts of bad news apart. Texts under a `Failed` key say that something didn't work,
 * while those under an `Unknown` key are for a request without an answer, which may have gone
 * through. Swapping them would tell the person something that isn't known.
 */
export const INBOX_COPY = {
  title: 'Inbox',
  markAllRead: 'Mark all read',
  markAllReadReason: "Marking everything read isn't available in the app yet. Mark each note read under Mentions.",

  loading: 'Loading…',
  failed: "Couldn't load your inbox.",
  refreshFailed: "Couldn't refresh your inbox.",
  mentionsHasMore: 'More notes are waiting.',
  loadMore: 'Load more',
  loadingMore: 'Loading…',
  loadMoreFailed: "Couldn't load more items.",
  emptyTitle: "You're all caught up",
  emptyMentions: 'Nothing mentions you right now. When someone mentions you, the note shows up here.',
  emptyAll: 'All clear',
  emptyFiltered: 'Nothing matches these filters',
  emptyMine: 'Nothing assigned to you',
  emptyAgents: 'No agent is waiting on you',

  completedFailed: "Couldn't load completed items.",
  completedEmptyTitle: 'No completed decisions yet',
  completedEmpty: 'Approved, rejected, failed, and applied decisions will appear here as a read-only history.',
  viewOpen: 'View open decisions',

  untitled: 'Untitled',
  untitledCall: 'Call',
  untitledNotice: 'Notification',
  noAgent: 'Agent',
  companyWide: 'Company-wide',
  unnamedFolder: 'Folder',
  from: 'From',
  assignee: 'Assignee',
  urgent: 'Urgent',
  needsAccountChoice: 'Needs an account choice',
  decideInVemra: 'Decide this in Vemra.',

  approve: 'Approve',
  reject: 'Reject',
  approved: 'Approved',
  rejected: 'Rejected',
  markRead: 'Mark read',
  approveFailed: "Couldn't approve this.",
  rejectFailed: "Couldn't reject this.",
  approveUnknown: 'No answer came. It may have been approved.',
  rejectUnknown: 'No answer came. It may have been rejected.',
  markReadFailed: "Couldn't mark the note as read.",
  markReadUnknown: 'No answer came. The note may have been marked as read.',
  messageChanged: "This message was changed, so it wasn't approved. Read it again first.",
  alreadyHandled: 'This action was already handled.',
  gone: 'This may have been deleted or moved.',
}

export const INBOX_EMPTY_NEEDS_YOU = 'When an agent needs a decision or an answer from you, it shows up here.'

/**
 * The endings differ in what the agent has received. `failed` says that the answer wasn't sent,
 * `maybeSent` leaves it open, and `notCleared` says that it was sent and that the card is what
 * remains.
 */
export const ANSWER_COPY = {
  answer: 'Answer',
  label: (agentName: string) => `Your answer to ${agentName}`,
  placeholder: 'Type your answer…',
  options: 'Answer options',
  onItsWay: 'Your answer is already on its way to the agent.',
  // The locale is fixed so that the numbers suit the English sentence whatever the system's
  // language is: `tooLong(12500, 10000)` gives "This answer has 12,500 characters. The most is
  // 10,000."
  tooLong: (length: number, max: number) =>
    `This answer has ${length.toLocaleString('en-US')} characters. The most is ${max.toLocaleString('en-US')}.`,
  send: 'Send answer',
  sending: 'Sending…',
  sent: 'Answer sent — the agent is continuing.',
  alreadyAnswered: 'This has already been answered.',
  outOfCredits: "Your workspace is out of credits, so this message wasn't sent. Add credits to keep chatting.",
  failed: "Couldn't send your answer.",
  notCleared: "Answer sent, but couldn't clear the card — Send again to retry.",
  maybeSent: 'Your answer may not have reached the agent.',
}

/**
 * A task is finished or reopened by giving it another status from its list. `noDoneStatus` and
 * `noOpenStatus` are the reasons for the two directions in which the list has no status to offer.
 */
export const INBOX_TASK_COPY = {
  failed: "Couldn't load your tasks.",
  empty: 'When a task is assigned to you, it shows up here.',
  // `shown` is the part on screen and `total` the whole, so the order of the arguments matters:
  // `truncated(50, 120)` gives "Showing the first 50 of your 120 open tasks."
  truncated: (shown: number, total: number) => `Showing the first ${shown} of your ${total} open tasks.`,
  untitled: 'Untitled task',
  project: 'Project',
  viewOnly: 'View only',
  viewOnlyReason: 'You can view this task, but not change it.',
  updateFailed: "Couldn't update this task.",
  updateUnknown: 'No answer came. The task may have been changed.',
  noDoneStatus: 'Its list has no status for finished tasks.',
  noOpenStatus: 'Its list has no status for open tasks.',
  done: 'Done',
  reopen: 'Reopen',
  // Names what pressing will do and not the state that the task is in: `changeLabel(true, 'Send
  // report')` gives "Reopen: Send report". With the title in it, the controls of several tasks can
  // be told apart.
  changeLabel: (isDone: boolean, title: string) => `${isDone ? 'Reopen' : 'Mark done'}: ${title}`,
  today: 'Today',
  tomorrow: 'Tomorrow',
}

/**
 * The words shown need not match the kind: a 'decision' reads as "Approval".
 */
export const INBOX_KIND_LABELS: Readonly<Record<InboxItemKind, string>> = {
  decision: 'Approval',
  question: 'Question',
  knowledge: 'Knowledge',
  review: 'Review',
  call: 'Call',
}

/**
 * One text for each kind, so that a failure to load one says nothing about the other.
 */
export const INBOX_NOTICES_UNAVAILABLE: Readonly<Record<InboxNoticeKind, string>> = {
  mention: "Couldn't load your mentions.",
  notification: "Couldn't load your notifications.",
}

/**
 * The same reason in two lengths, a few words and a whole sentence. Both are required, so a place
 * that shows either one can rely on it.
 */
export type NotHere = { readonly short: string; readonly full: string }

/** Why a decision has no buttons in the app. */
export const INBOX_NOT_HERE: Readonly<Record<InboxCannotDecideReason | 'unknown', NotHere>> = {
  needs_permission: { short: 'Not yours to decide', full: 'Somebody with more rights has to decide this.' },
  needs_input: { short: 'Needs more from you', full: 'Open this in Vemra to fill in what is missing.' },
  needs_preview: { short: 'Needs a closer look', full: 'Open this in Vemra to see it in full before you decide.' },
  unknown: { short: 'Decide in Vemra', full: 'This can only be decided in Vemra.' },
}

/** By the status that a decision turned out to have. */
export const INBOX_ALREADY_HANDLED: ReadonlyMap<string | null, string> = new Map<InboxDecisionStatus, string>([
  ['approved', 'This was already approved.'],
  ['applied', 'This was already approved and carried out.'],
  ['rejected', 'This was already rejected.'],
  ['failed', "This was already approved, but couldn't be carried out."],
])
