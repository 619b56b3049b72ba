import type { InboxBox, NamedView } from '../data/inbox-data'

export const VIEW_LABELS: Readonly<Record<NamedView, string>> = {
  'needs-you': 'Needs you',
  mentions: 'Mentions',
  approvals: 'Approvals',
  'from-agents': 'From agents',
  completed: 'Sent',
}

export const BOX_LABELS: Readonly<Record<InboxBox, string>> = { inbox: 'Inbox', email: 'E-mail', 'my-work': 'My work' }

export const VIEWS_COPY = {
  views: 'Inbox views',
  showViews: 'Show inbox views',
  hideViews: 'Hide inbox views',
  boxes: 'Inbox boxes',
  newPill: 'New',
  archive: 'Archive',
  archiveReason: "Vemra doesn't keep an archive the app can show yet.",
  projects: 'Projects',
  project: 'Project',
}
