export type ShareNoun = 'folder' | 'document'

export const shareDialogTitle = (name: string) => `Share “${name}”`
export const SHARE_DONE_LABEL = 'Done'
export const SHARE_LOADING_LABEL = 'Loading who can see this…'
export const SHARE_LOAD_FAILED_HEADLINE = "Couldn't load who can see this."
export const SHARE_LOAD_FAILED = `${SHARE_LOAD_FAILED_HEADLINE} Try again.`

export const SHARE_MODE_GROUP_LABEL = 'Who can see this'
export const SHARE_MODE_EVERYONE_LABEL = 'Everyone in the workspace'
export const SHARE_MODE_RESTRICTED_LABEL = 'Only specific people'
export const shareModeEveryoneHint = (noun: ShareNoun) => `Anyone who can open the place it is in can see this ${noun}.`
export const shareModeRestrictedHint = (noun: ShareNoun) => `Only the people you list can find and open this ${noun}.`
export const SHARE_READ_ONLY_LIST_REASON = 'Only the first person on the list, or an admin, can change it.'
export const shareReadOnlyReason = (noun: ShareNoun) => `You can't change who sees this ${noun}.`
export const SHARE_SWITCH_BACK_CONFIRM_TITLE = 'Share with everyone in the workspace?'
export const SHARE_SWITCH_BACK_CONFIRM_BODY = 'The list of people is cleared, and everyone can find and open it.'
export const SHARE_SWITCH_BACK_CONFIRM_LABEL = 'Share with everyone'
export const shareRestrictedToast = (noun: ShareNoun) => `Only the people listed can see this ${noun} now.`
export const shareEveryoneToast = (noun: ShareNoun) => `Everyone can see this ${noun} now.`

export const SHARE_PEOPLE_HEADING = 'People with access'
export const SHARE_OWNER_TAG = 'Owner'
export const SHARE_UNNAMED_PERSON = 'Unnamed member'
export const shareRemovePersonLabel = (name: string) => `Remove ${name}`
export const sharePersonAddedToast = (names: string) => `Added ${names}.`
export const sharePersonRemovedToast = (name: string) => `Removed ${name}.`
export const SHARE_ADD_PEOPLE_LABEL = 'Add people'
export const SHARE_CANDIDATES_FAILED = "Couldn't load the workspace's members."
export const SHARE_SHEET_COPY = {
  searchLabel: SHARE_ADD_PEOPLE_LABEL,
  membersPlaceholder: 'Add people by name or email',
  addHeading: 'People you can add',
  addNoResults: 'Nobody else in the workspace matches.',
  addError: SHARE_CANDIDATES_FAILED,
  retry: 'Retry',
}

export const shareChangeFailedHeadline = (name: string) => `Couldn't change who can see “${name}”.`
export const shareChangeMayNotHaveLanded = (name: string) =>
  `No answer came. Who can see “${name}” may or may not have changed: check before you try again.`
export const SHARE_CHANGE_CODE_COPY = {
  not_restricted: 'It has been shared with everyone in the meantime.',
  not_a_member: 'Only members of the workspace can be added.',
  manager_stays: "The first person on the list can't be removed.",
}

export const SHARE_DRIVE_FOLLOWS_PLACE =
  'This file isn’t restricted in Google Drive, so it follows the sharing of the place it is filed in.'
export const SHARE_DRIVE_BLOCKED_NO_DRIVE_CONNECTION =
  'Vemra can’t read this file’s sharing until the person who added it connects Google Drive.'
export const SHARE_DRIVE_PENDING_FIRST_READ = 'Vemra hasn’t read this file’s sharing from Google Drive yet.'
export const SHARE_DRIVE_ENTRIES_UNREADABLE = 'Vemra couldn’t read who this file is shared with in Google Drive.'
export const SHARE_DRIVE_GROUP_LABEL = 'Google group'
export const SHARE_DRIVE_ANYONE_LABEL = 'Anyone with the link'
export const SHARE_DRIVE_ANYONE_HINT = 'Here, that means everyone in the workspace'
export const SHARE_DRIVE_GUEST_LABEL = 'Guest'
export const SHARE_DRIVE_NOT_IN_WORKSPACE = 'Not in this workspace'
export const shareDriveDomainLabel = (domain: string) => `Everyone at ${domain}`
export const shareDriveDomainNotUsedLabel = (domain: string) => `Everyone at ${domain} (gives no access here)`
export const shareDriveLastSyncedLabel = (instant: string) => `Last read from Google Drive ${instant}`
export const CHANGE_IN_GOOGLE_DRIVE_LABEL = 'Change in Google Drive'
export const SHARE_DRIVE_LINK_OPENS_NEW_TAB = '(opens in your browser)'

export function shareDriveUnreadableExplanation(domain: string | null | undefined): string {
  const everyone = domain && shareDriveDomainLabel(domain).replace(/^./, (first) => first.toLowerCase())
  const who = everyone
    ? `only the people who added it, and ${everyone}, can see it here`
    : 'only the people who added it can see it here'
  return `Vemra can’t read this file’s sharing because the account that added it can only view it in Drive, so ${who}. To fix it: ask the file’s owner for edit access, or ask the owner to share it with the team in Drive. A viewer can’t share a file in Drive.`
}
