/**
 * Holds the wording of the memory pane, as plain strings and as functions that fit a fact's text,
 * a count or a place into a phrase. The messages for writes come in pairs: the store shows `done`
 * once a write is known to be saved, and `failed` is the fallback for a failure that has no better
 * explanation.
 */
const FACT_NAME_MAX = 80

export const MEMORY_LOADING = 'Loading what the agents have learned…'
export const MEMORY_REFRESHING = 'Refreshing…'
export const MEMORY_ERROR_TITLE = "Couldn't load the agents' memory"
export const MEMORY_ERROR_BODY = 'Nothing is lost. Check your connection and try again.'
export const MEMORY_RETRY_LABEL = 'Try again'
export const MEMORY_EMPTY_TITLE = 'Nothing learned yet'
export const MEMORY_EMPTY_BODY = 'What the agents pick up from your work waits here for review.'
export const MEMORY_FILTER_GROUP_LABEL = 'Review status'
/**
 * The keys are the review statuses. People read "Verified" where the data says `approved`.
 */
export const MEMORY_STATUS_LABEL = { pending: 'Pending', approved: 'Verified', rejected: 'Rejected' }
export const MEMORY_QUEUE_CLEAR_TITLE = 'Nothing to review'
export const MEMORY_QUEUE_CLEAR_BODY = 'New facts appear here as the agents learn them.'
export const MEMORY_NO_VERIFIED = 'No fact has been verified yet.'
export const MEMORY_NO_REJECTED = 'No fact has been rejected.'
export const MEMORY_MANAGE_DENIED_HINT = "Only an owner or an admin can change the agents' memory."
/**
 * Takes the place of a write's `failed` text, whose "Try again" could lead to the same fact being
 * added twice.
 */
export const MEMORY_MAYBE_SAVED = 'No answer came, so this may or may not have been saved. Check before you try again.'
/** A fact's beginning. */
export const factName = (content: string) =>
  content.length > FACT_NAME_MAX ? `${[...content].slice(0, FACT_NAME_MAX).join('')}…` : content
export const MEMORY_ADD_LABEL = 'Add a fact'
export const MEMORY_ADD_INPUT_LABEL = 'New fact'
export const MEMORY_ADD_PLACEHOLDER = 'Something the agents should always know'
export const MEMORY_ADD_SUBMIT_LABEL = 'Add fact'
export const MEMORY_ADD_CANCEL_LABEL = 'Cancel'
/**
 * With 50 shown of 120 it reads "Showing the newest 50 of 120 rejected facts."
 */
export const memoryCappedNote = (shown: number, total: number) =>
  `Showing the newest ${shown} of ${total} rejected facts.`

export const FACT_COPY = {
  verify: 'Verify',
  reject: 'Reject',
  restore: 'Restore',
  edit: 'Edit',
  editLabel: 'Fact',
  save: 'Save',
  addedByHand: 'Added by hand',
  // Null, undefined and an empty place all give the general wording.
  learnedIn: (place: string | null | undefined) => (place ? `Learned in ${place}` : 'Learned by an agent'),
}

/**
 * The places named here must match the store: a new fact starts as `approved`, and a restored one
 * goes to `pending`.
 */
export const MEMORY_WRITE_COPY = {
  approve: { done: 'Fact verified.', failed: "Couldn't verify that fact. Try again." },
  reject: { done: 'Fact rejected.', failed: "Couldn't reject that fact. Try again." },
  restore: { done: 'Fact restored. It’s in Pending.', failed: "Couldn't restore that fact. Try again." },
  edit: { done: 'Fact updated.', failed: "Couldn't save that fact. Try again." },
  create: { done: 'Fact added — it’s in Verified.', failed: "Couldn't add that fact. Try again." },
  delete: { done: 'Learning deleted.', failed: "Couldn't delete that learning. Try again." },
}
