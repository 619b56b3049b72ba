export const ASK_CARD_COPY = {
  noChat: 'This chat hasn’t started yet.',
  turnRunning: 'Wait until the answer has finished.',
}

/** @public */
export const PROPOSAL_STATUS_WORDS = {
  pending: 'Pending',
  approved: 'Applying…',
  applying: 'Applying…',
  rejected: 'Rejected',
  applied: 'Created',
  failed: 'Failed',
  superseded: 'Superseded',
  needs_account_choice: 'Needs an account choice',
}

/** @public */
export const LINK_COPY = { noLink: "This link leads somewhere the app can't open." }
