/*
 * Holds the English text for listing, editing and deleting call tags and for tagging older calls.
 * Fixed phrases sit in one object per surface, while sentences that carry a name or a number come
 * from small functions, so callers pass values instead of joining text. Two entries beginning with
 * `mayHave` serve writes that got no answer: the outcome is unknown, so they claim neither success
 * nor failure.
 */
import { counted } from '../../../bridge/counted'

/**
 * Fixes the noun, so the messages below pass just a number and word it alike.
 */
const calls = (count: number) => counted(count, 'call')

/**
 * `aDashboard` is a list entry that follows other reader names, while `dashboardReads` is a full
 * sentence that stands alone.
 */
export const TAGS_COPY = {
  heading: 'Call tags',
  helper: 'Vemra gives each new call the tag whose description fits it best.',
  newTag: 'New tag',
  loading: 'Loading tags…',
  loadFailed: "Couldn't load the tags.",
  needsWorkspace: 'Choose a workspace to see its tags.',
  tableLabel: 'Tags',
  columnTag: 'Tag',
  columnDescription: 'Description',
  columnCalls: 'Calls',
  columnReadBy: 'Read by',
  noTagDescription: 'Calls that no tag fits.',
  defaultMark: 'Default',
  nothingReads: 'Nothing',
  edit: 'Edit',
  delete: 'Delete tag',
  deleteConfirmBody: 'Its calls stay, without a tag.',
  deleteCancel: 'Cancel',
  deleteConfirm: 'Delete tag',
  deleteInUse: "A dashboard or an agent reads this tag, so it can't be deleted.",
  deleteGone: 'That tag is no longer here. Somebody may have deleted it.',
  deleteFailed: "Couldn't delete the tag. Try again.",
  mayHaveDeleted: 'No answer came. The list shows whether the tag was deleted.',
  saveFailed: "Couldn't save the tag. Try again.",
  mayHaveSaved: 'No answer came. The tag may have been saved: close this to see the list.',
  forbidden: 'Only owners and admins can manage tags.',
  aDashboard: 'a dashboard',
  dashboardReads: 'A dashboard reads this tag.',
}

/**
 * With 0 untagged calls the second sentence is dropped, since no call lost anything.
 */
export const tagDeletedMessage = (name: string, untagged: number) =>
  untagged === 0 ? `Deleted “${name}”.` : `Deleted “${name}”. ${calls(untagged)} lost the tag.`
export const tagDeleteConfirmTitle = (name: string) => `Delete “${name}”?`
/**
 * Two names, Weekly and Triage, give “Read by Weekly, Triage.” An empty list would leave “Read by
 * .”, so a caller needs at least one name.
 */
export const tagReadersReason = (names: readonly string[]) => `Read by ${names.join(', ')}.`
export const tagRowMenuLabel = (name: string) => `Actions for ${name}`

export const TAG_FORM_COPY = {
  newTitle: 'New tag',
  editTitle: 'Edit tag',
  nameLabel: 'Name',
  descriptionLabel: 'Description',
  descriptionHelp: 'Say which calls belong here. Vemra reads this to tag new calls.',
  olderLabel: 'Also look at older calls',
  olderHelp: 'You can then have calls without a tag looked at again.',
  cancel: 'Cancel',
  create: 'Create tag',
  save: 'Save tag',
  nameRequired: 'Give the tag a name.',
  descriptionRequired: 'Describe the calls that get this tag.',
  nameTaken: 'Another tag has this name.',
}

export const tagFormTooLong = (max: number) => `Use up to ${max} characters.`
export const tagFormCount = (length: number, max: number) => `${length} of ${max}`

export const TAG_OLDER_COPY = {
  bannerLabel: 'Older calls',
  bannerTail: 'Vemra can look at them and tag those that fit.',
  button: 'Tag older calls',
  buttonBusy: 'Tagging…',
  heldReason: 'The last batch may still be running. Wait a minute.',
  done: 'All older calls have been looked at.',
  failed: 'Tagging stopped early. What was tagged so far stays.',
  switched: 'Tagging stopped, because you changed the workspace.',
}

export const olderBannerLead = (left: number) => `${calls(left)} from before may need a tag.`
export const olderRunningLead = (left: number) => `Tagging older calls, ${left} left…`
/**
 * The shape of `totals` is also the type that the run over older calls adds up into, so a changed
 * count here changes that run too.
 */
export const olderStoppedMessage = (totals: { tagged: number; noTag: number; failed: number }, left: number) =>
  `Tagged ${calls(totals.tagged)}. ${totals.noTag} fit no tag, ${totals.failed} couldn't be judged, and ${left} are left.`
