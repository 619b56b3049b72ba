// Records for the cards' tests and for the gallery.
import type { AskToolCard, StagedCard } from '../../../bridge/chat/chat-tool-card'
import type { ProposalAction } from '../../../bridge/chat/proposal-action'
import type { RecapBody } from '../../../bridge/chat/proposal-body'

/**
 * The given fields are spread last and win over the defaults. The merge is shallow: a new body
 * replaces the yes/no body whole, so it has to be complete.
 */
export function askCard(fields: Partial<AskToolCard> = {}): AskToolCard {
  return {
    type: 'ask',
    toolCallId: 'call',
    title: 'Shall I book the hall?',
    dismissal: null,
    skipLabel: null,
    justBuild: false,
    setupStep: null,
    body: { kind: 'yes_no', yesLabel: null, noLabel: null, noLink: null },
    answer: null,
    ...fields,
  }
}

/**
 * "as const" keeps kind as the literal 'multiple_choice', not a plain string, so the record can
 * serve as a card's body. One of its three options is already selected.
 */
export const SEVERAL_CHOICES = {
  kind: 'multiple_choice',
  options: ['Stalls', 'Balcony', 'Stage'],
  allowAddYourOwn: true,
  rows: false,
  selected: ['Balcony'],
  maxSelect: 3,
  otherLabel: 'Elsewhere',
  submitLabel: null,
} as const

/**
 * With an id alone, the title repeats it: stagedCard('a') is titled "a", which is enough to tell
 * several cards apart.
 */
export function stagedCard(actionId: string, title = actionId): StagedCard {
  return { type: 'proposal', state: 'staged', actionId, title, label: 'Proposal' }
}

/**
 * Pending and without a body unless told otherwise. This merge is shallow as well, so an approval
 * passed in replaces the empty one.
 */
export function proposalAction(fields: Partial<ProposalAction> = {}): ProposalAction {
  return {
    status: 'pending',
    actionType: 'rename_list',
    selfConfirm: false,
    approveBlocked: null,
    approveWaitsOn: null,
    body: null,
    approval: {},
    revision: 1,
    ...fields,
  }
}

/**
 * The text goes into the body, the draft and the expected approval, and the channel likewise, so
 * the three agree. For a draft that changed, call it again with other words and a higher revision.
 */
export function slackAction(text: string, revision = 1, channel = '#harbour-hall'): ProposalAction {
  return proposalAction({
    actionType: 'send_slack',
    body: { kind: 'slack', channel, text, draft: { text, stored: true, isDm: false, name: channel } },
    approval: { expectedText: text, expectedDestination: { channel, threadTs: null } },
    revision,
  })
}

/**
 * Spread into both the body and its draft, so the two start out with the same subject and
 * markdown.
 */
const RECAP_TEXT = { subject: 'What we agreed', markdown: 'We measure the **balcony** again.' }
export const RECAP_BODY: RecapBody = {
  kind: 'recap',
  to: null,
  ...RECAP_TEXT,
  recipientMissing: true,
  draft: { ...RECAP_TEXT, recipient: '' },
}

/**
 * The unassigned row, the notice and the empty owner choice tell one story; change them together.
 */
export const OWNERLESS_TASK = proposalAction({
  actionType: 'vemra_task_create',
  body: {
    kind: 'task',
    title: null,
    description: 'Three slat widths, delivered to the stage door.',
    rows: [
      { label: 'List', value: 'Seat measurements' },
      { label: 'Assignee', value: 'Unassigned' },
    ],
    ownerNotice: '“Henrik” is not in this workspace. The task will be created unassigned.',
    ownerChoice: { assigneeUserId: null, assigneeName: null },
  },
})
