/*
 * Holds the wording of the share dialog and turns the status of a failed call into a sentence for
 * the user. Components take fixed texts from one object, while counts, place kinds and roles go
 * through small helpers beside it. Failed reads and failed changes share one lookup, so a given
 * status reads the same wherever it turns up.
 */
import type { PlaceKind, TaskRole } from '../../../bridge/tasks/space-tree'
import { STRUCTURE_COPY } from '../structure/structure-copy'
import type { Answer } from '../structure/use-structure-run'

export const SHARE_COPY = {
  members: 'Members',
  accessHeading: 'Members',
  addHeading: 'Add people',
  guestsHeading: 'Guests',
  guestSubline: 'People from outside the workspace. They see only this list.',
  loadingMembers: 'Loading members…',
  loadingAddable: 'Loading people…',
  noAccessYet: 'Nobody has been added here yet.',
  allAdded: 'Everyone in the workspace has been added.',
  emptyWorkspace: 'There is nobody else in this workspace.',
  noGuests: 'No guests yet.',
  noResults: 'Nobody matches your search.',
  searchLabel: 'Search people',
  searchPlaceholder: 'Search by name or email',
  role: 'Role',
  roleLabel: 'Add as',
  remove: 'Remove',
  cancelInvite: 'Cancel invitation',
  pending: 'Invited',
  guestTag: 'Guest',
  addPeople: 'Add a member by email',
  guestEmailLabel: 'Invite a guest by email',
  emailPlaceholder: 'name@company.com',
  add: 'Add',
  adding: 'Adding…',
  invite: 'Invite',
  inviting: 'Inviting…',
  close: 'Close',
  roleUpdated: 'Role changed.',
  guestInvited: 'Invitation sent.',
  alreadyInternal: 'This person is already in the workspace. Add them as a member instead.',

  lastLead: 'A Space needs at least one lead. Make somebody else a lead first.',
  notSelf: 'You can’t change your own access. Ask another lead.',
  refused: 'Only a lead can change who has access here.',
  gone: 'That person or place couldn’t be found in this workspace.',
  needsNewerVemra: STRUCTURE_COPY.needsNewerVemra,
  unreachable: 'We couldn’t reach Vemra. If you made a change, it may or may not have been saved.',
  failed: 'That didn’t work. Try again.',

  // Fits a partial failure alone, because it says that the rest were added. With 1 failure among 3
  // picks it reads “Couldn’t add 1 of 3 members.”
  partlyAdded: (notAdded: number, asked: number) =>
    `Couldn’t add ${notAdded} of ${asked} members. The rest were added. Try again.`,
}

/**
 * The Record type makes a role without a label a compile error.
 */
export const ROLE_LABEL: Readonly<Record<TaskRole, string>> = { lead: 'Lead', member: 'Member', viewer: 'Viewer' }

export const shareTitle = (kind: PlaceKind) => `Share this ${kind}`

export const selectedCount = (count: number) => `${count} selected`

/**
 * Neither “ok” nor “already-member” has an entry, so a caller must sort those out before it asks
 * for a failure text.
 */
const FAILURES = new Map([
  ['last-lead', SHARE_COPY.lastLead],
  ['not-self', SHARE_COPY.notSelf],
  ['refused', SHARE_COPY.refused],
  ['not-found', SHARE_COPY.gone],
  ['not-available', SHARE_COPY.needsNewerVemra],
  ['unavailable', SHARE_COPY.unreachable],
])

/** For reads and changes alike. `answer` is null when the call threw. */
export function shareFailure(answer: Answer | null): string {
  // A thrown call gives null, which matches no key and ends in the general text, as does a status
  // that the map doesn't know.
  return FAILURES.get(answer?.status ?? '') ?? SHARE_COPY.failed
}
