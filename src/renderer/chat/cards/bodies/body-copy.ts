/*
 * Holds the wording that the proposal bodies show: row labels, notes, footers, and the sentences
 * that depend on a value. Fixed texts are plain strings, and those with a count or a name are
 * functions that the views call while they render. The views decide which text applies, so a
 * condition such as an empty message isn't tested here.
 */
import { counted } from '../../../../bridge/counted'

/**
 * Some labels are shown and also serve as the accessible name of a list, so a change of wording
 * reaches screen readers too.
 */
export const PROPOSAL_BODY_COPY = {
  // E-mail and Slack
  to: 'To',
  cc: 'Cc',
  subject: 'Subject',
  channel: 'Channel',
  noAddress: 'No address',
  noSubject: 'No subject',
  noEmailText: 'This request has no text to send.',
  emailText: 'Email text',
  messageText: 'Message text',
  // The reason is put in as it stands. The e-mail view calls this only when there is one, so the
  // prefix never stands alone.
  whyNow: (reason: string) => `Why now: ${reason}`,
  messageTo: (destination: string) => `Message to ${destination}`,
  noMessage: 'This message has no text.',

  // Scorecards
  scorecard: 'Scorecard',
  change: 'Change',
  scorecardCreateFooter:
    'Only an owner or an admin can save this. Save creates the scorecard and its Call performance view; Discard creates nothing.',
  scorecardChangeFooter:
    'Only an owner or an admin can save this. Save changes the scorecard; Discard leaves it as it is.',
  boardFooter:
    'Only an owner or an admin can build this. Build board creates the scorecard and its Call performance view; Discard creates nothing.',

  // Decks
  deck: 'Deck',
  template: 'Template',
  reportingWindow: 'Reporting window',
  slides: 'Slides',
  outline: 'Outline',
  deckFooter: 'Nothing is saved to Drive until you approve. Approving generates the deck and returns its link.',
  rationale: 'Rationale',

  // Imports
  destination: 'Destination',
  sourceScope: 'Source scope:',
  deltaImport: 'Delta re-import',
  fullImport: 'Full import',
  deltaScope: 'Only tasks changed since the last import',
  fullScope: 'All tasks in scope',
  // A count of 0 is still shown, because the plan view leaves the line out only for null or a full
  // import.
  changedTasks: (count: number) => counted(count, 'changed task'),
  docsPartial:
    'I couldn’t read your full ClickUp Docs list, so there may be more Docs than the count above. Approving still brings across every Doc I did find.',
  // The count decides the grammar in two places: with 1 the sentence uses "list exceeds" and "this
  // list", with 3 "lists exceed" and "these lists". Both halves must change together.
  oversized: (count: number) =>
    `${counted(count, 'list exceeds', 'lists exceed')} the current single-run import limit (~5,000 tasks each); a full import of ${count === 1 ? 'this list' : 'these lists'} is coming soon.`,
  sampleTasks: 'Sample tasks',
  counts: 'What it brings',
  nothingToImport:
    'Nothing to import — the source connector returned no tasks. You can still approve to create the folder/list structure.',
  // Takes the total, that is the errors listed plus those left out.
  traversalErrors: (count: number) => counted(count, 'traversal error'),
  // Takes just the errors left out of the list: with 1 listed and 2 more, this says "+2 more"
  // under a heading that counts 3.
  moreErrors: (count: number) => `+${count} more — open it in Vemra for the full list.`,
  preparing: 'Preparing preview… it’ll appear here when ready.',

  // Contracts
  pandaDocUnreadable: 'This preview could not be read, so approving it would not import anything.',
  pandaDocWithheld: 'Contract titles, clients and dates are shown only to owners and admins.',
  pandaDocFooter:
    'Nothing is stored until this is approved. Approving imports each contract as a PDF into Cortex and fills in only client dates that are still empty.',
  contractsFound: 'Contracts found',
  clientDates: 'Proposed client dates',
}
