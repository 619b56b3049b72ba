/**
 * Holds the words that proposal cards show, as plain objects without logic. PROPOSAL_STATUS_WORDS
 * is looked up by status, PROPOSAL_COPY serves the card and its decision, and EDIT_COPY serves the
 * forms and pickers inside it. The keys of the first are the status values themselves, so renaming
 * one breaks the lookup. 'unknown' has no entry, and both pillOf and ProposalLine deal with it
 * before they look up a word. 'approved' and 'applying' share one text, so the step between them
 * doesn't show.
 */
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

/**
 * The three tables of blocked reasons need the same keys, because decisionWords picks a table by
 * the body and then indexes it with approveBlocked. For 'guest' that gives "Guests can't approve
 * this." on an ordinary proposal, "Guests can't save scorecard changes." on a scorecard and
 * "Guests can't build boards." when it creates a board. reasonRequired is used twice in
 * RejectForm, as the field's label and as the reason its button is disabled. `cancel` turns down a
 * self-confirmed action, while cancelReject only closes the form.
 */
export const PROPOSAL_COPY = {
  cancelled: 'Cancelled',
  pending: 'Pending',
  refusedLabel: 'Action refused',
  blocked: 'Blocked',
  refusedFallback: "This couldn't be done.",
  loading: 'Loading the proposal…',
  loadFailed: "This proposal couldn't be loaded.",
  notFound: 'This proposal is no longer available.',
  decideInVemra: 'Approve or reject it in Vemra.',
  decided: 'Someone already decided this proposal.',
  notDone: "That didn't go through. Try again.",
  unconfirmed: "Vemra couldn't be reached, so it isn't known whether that went through.",
  saved: 'Saved',
  built: 'Built',
  discarded: 'Discarded',

  // Deciding
  approve: 'Approve',
  reject: 'Reject',
  confirmApply: 'Confirm & apply',
  cancel: 'Cancel',
  generateDeck: 'Generate deck',
  save: 'Save',
  buildBoard: 'Build board',
  discard: 'Discard',
  recapRecipientMissing: "Add the client's email before approving: this email has no recipient yet.",
  reasonLabel: 'Why are you rejecting it? (optional)',
  reasonRequired: 'Say why you are rejecting it.',
  rejectConfirm: 'Reject proposal',
  cancelReject: 'Keep it',
  blockedReason: {
    owner_or_admin: 'Only an owner or admin can approve this.',
    guest: "Guests can't approve this.",
    unknown: "You can't approve this.",
  },
  saveBlockedReason: {
    owner_or_admin: 'Only an owner or an admin can save this.',
    guest: "Guests can't save scorecard changes.",
    unknown: "You can't save this.",
  },
  buildBlockedReason: {
    owner_or_admin: 'Only an owner or an admin can build this board.',
    guest: "Guests can't build boards.",
    unknown: "You can't build this board.",
  },
}

/**
 * Keeps a change that failed apart from one whose outcome isn't known: decksNotDone says to try
 * again, but decksUnconfirmed asks the person to check the chat first, since the choice may have
 * gone through. `unconfirmed` does the same for a save. decksNotUpdated quotes the button's label,
 * so a new wording of useThisOne has to be repeated there. reloadReason is what Decision shows
 * while it holds back approving an unconfirmed revision.
 */
export const EDIT_COPY = {
  unsupported: "This change can't be saved from the app yet. Make it in Vemra.",
  unconfirmed:
    "Vemra couldn't be reached, so it isn't known whether that was saved. Check the proposal before approving.",
  changed: 'This proposal changed since it was shown. It shows the latest version now: check it before approving.',
  tryAgain: 'Try again.',

  // The assignee of a task
  leaveUnassigned: 'Leave unassigned',
  assignToMe: 'Assign to me',
  assignTasksTo: 'Assign tasks to',
  loadingMembers: 'Loading workspace members…',
  rosterFailed: "Couldn't load the team.",
  rosterInVemra: "The team can't be listed in the app yet. Choose someone else in Vemra.",
  unknownPerson: 'Unknown person',
  loadingName: 'Loading…',
  meUnconfirmed: 'Your workspace membership could not be confirmed',
  assigneeNotSaved: "Couldn't confirm the assignee was saved. Check the proposal before approving.",
  reloadReason: 'Reload the proposal before approving; the assignee change could not be confirmed.',
  reloadProposal: 'Reload proposal',

  // The status field of an import
  statusFieldLabel: 'Which Asana field sets the status?',
  statusFieldNone: 'None — leave every task open',
  statusFieldHint:
    'Asana has no built-in task status. Pick the custom field your team uses as its workflow and each list gets those stages as its board columns. Tasks with no value for it stay open.',
  statusFieldEmpty: 'No Asana dropdown field was found in this import, so every task will be imported as open.',
  statusFieldNotSaved: "Couldn't save that choice, so the import would still use the earlier one.",

  // A recap
  edit: 'Edit',
  subject: 'Subject',
  clientEmail: 'Client email',
  recipientPlaceholder: "Add the client's email before approving",
  recipientNote: "This email has no recipient yet. It cannot be approved until you add the client's email.",
  recipientInvalid: 'Enter a valid email address, like name@example.com.',
  body: 'Body',
  bodyHint: 'Written in Markdown: **bold**, *italics*, - lists and [links](https://…) are kept.',
  subjectEmpty: "Subject can't be empty.",
  bodyEmpty: "Body can't be empty.",
  nothingChanged: 'Nothing has changed yet.',
  save: 'Save',
  saving: 'Saving…',
  cancel: 'Cancel',
  recapNotSaved: "Couldn't save your changes.",

  // The folder of a deck
  useThisOne: 'Use this one',
  decksGone: 'That generate step is no longer in this chat. Ask me to generate the deck again.',
  decksDecided: 'This deck is no longer waiting on a folder choice.',
  decksInvalid: "That folder can't be used for this deck. Try the other one, or ask me again.",
  decksNotUpdated:
    "The deck was generated, but this chat couldn't be updated. Choose Use this one again to show it here.",
  decksUnconfirmed:
    "Your choice may have gone through, but the answer didn't arrive. Check the chat before choosing again.",
  decksNotDone: "Couldn't use that folder. Try again.",
  decksNoChat: 'Open this in the chat thread to choose a folder.',
  decksInVemra: "This choice can't be made from the app yet. Choose the folder in Vemra.",
}
