/**
 * Holds the sharing panel's texts, along with the messages for changes that were saved, refused or
 * left without an answer. Entries that take a name expect the result of `sharePersonName`, which
 * falls back to the e-mail and then to `unnamed`, so no sentence is left with a gap.
 */
export const CALL_SHARE_COPY = {
  title: 'Share this call',
  close: 'Close',
  closesWhenSaved: 'Closes once the change is saved.',
  teamLabel: 'Share with the whole team',
  teamOn: 'Everybody in the workspace can open this call.',
  teamOff: 'Only those who took part and the people below can open it.',
  peopleHeading: 'Shared with',
  loadError: "Couldn't load who has this call.",
  retry: 'Retry',
  emptyPeople: 'Nobody has been added yet.',
  searchLabel: 'Add people',
  searchPlaceholder: 'Add people by name or email',
  addLoadError: "Couldn't load your colleagues.",
  noMatches: 'Nobody matches.',
  addHeading: 'People to add',
  linkAccess: 'The link opens for those who have the call.',
  copyLink: 'Copy link',
  linkCopied: 'Link copied.',
  linkCopyFailed: "Couldn't copy the link. Try again.",
  unnamed: 'Unnamed colleague',

  waitReason: 'Saving the last change…',
  gone: 'This call is no longer here. Somebody may have deleted it.',
  mayHaveSaved: 'No answer came. The change may have been saved: check it before you try again.',
  notTaken: "That change wasn't accepted. The person may have left the workspace.",
  refused: "Only the call's owner can change who has it.",
  saveFailed: "Couldn't save the change. Try again.",
  added: (name: string) => `Shared with ${name}.`,
  removed: (name: string) => `No longer shared with ${name}.`,
  teamAdded: 'Shared with the whole team.',
  teamRemoved: 'No longer shared with the whole team.',
}

/**
 * For changes that are known not to have been made. The keys must match the kinds of `Change`,
 * which are used to look the text up.
 */
export const SHARE_NOT_DONE_COPY = {
  add: (name: string) => `It wasn't shared with ${name}.`,
  remove: (name: string) => `${name} wasn't removed, and still has the call.`,
  team: "Who has the call wasn't changed.",
}

/**
 * Needs the same keys as `SHARE_NOT_DONE_COPY`, as one lookup serves both. The wording leaves the
 * outcome open, because the change may have been made.
 */
export const SHARE_UNKNOWN_COPY = {
  add: (name: string) => `No answer came. It may have been shared with ${name}.`,
  remove: (name: string) => `No answer came. ${name} may still have the call.`,
  team: 'No answer came. Who has the call may have changed.',
}

export const SHARE_BUTTON_COPY = { share: 'Share' }

/**
 * The button shows only an icon, so the name in its label is what tells one row's button from
 * another's.
 */
export const removePersonLabel = (name: string) => `Remove ${name}`
