/*
 * Holds the fixed wording of the inbox's views and boxes. The two label tables are keyed by types
 * from the inbox data, so a view or box added there fails type checking until it has a label here.
 */
import type { InboxBox, NamedView } from '../data/inbox-data'
import { MY_WORK_COPY } from '../my-work/my-work-copy'

export const VIEW_LABELS: Readonly<Record<NamedView, string>> = {
  'needs-you': 'Needs you',
  mentions: 'Mentions',
  approvals: 'Approvals',
  'from-agents': 'From agents',
  completed: 'Sent',
}

export const BOX_LABELS: Readonly<Record<InboxBox, string>> = {
  inbox: 'Inbox',
  email: 'Email',
  'my-work': MY_WORK_COPY.tab,
}

export const VIEWS_COPY = {
  views: 'Inbox views',
  showViews: 'Show inbox views',
  hideViews: 'Hide inbox views',
  boxes: 'Inbox boxes',
  archive: 'Archive',
  archiveReason: "Vemra doesn't keep an archive the app can show yet.",
  projects: 'Projects',
  project: 'Project',
}
