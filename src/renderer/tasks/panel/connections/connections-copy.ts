/*
 * Keeps the wording for a task's connections and for sharing it, and turns refused writes into
 * sentences. connectionNotDone and shareNotDone work alike: an open outcome comes first, then a
 * message that the answer brings itself, then the shared REASONS, and last a general "not saved"
 * text.
 */
import type { LinkKind } from '../../../../bridge/tasks/task-connections'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { mayBeDone, type NotDone } from '../../edits/save-failure'

export const CONNECTIONS_COPY = {
  loading: 'Loading…',
  loadFailed: 'This couldn’t be read.',
  retry: 'Try again',
  failed: 'That wasn’t saved. Try again.',

  lists: 'Lists',
  home: 'Home',
  removeFromList: (name: string) => `Remove from ${name}`,
  addToList: 'Add to list',
  searchLists: 'Search lists',
  noListMatch: 'No lists match',

  related: 'Linked tasks',
  linkTask: 'Link task',
  linkKind: 'Kind of link',
  linkNoSpace: 'Open this task from its space to link it.',
  hiddenTask: 'A task you can’t see',
  removeLink: (title: string) => `Remove the link to ${title}`,
  searchTasks: 'Search tasks to link',
  searchPlaceholder: 'Search this space by name or ID',
  noTaskMatch: 'No tasks match',

  followers: 'Followers',
  noFollowers: 'Nobody follows this task.',
  removeFollower: (name: string) => `Remove ${name} as a follower`,
  follow: 'Follow',
  unfollow: 'Unfollow',
  addFollower: 'Add follower',
  nobodyToAdd: 'Everybody here already follows this task.',
  searchPeople: 'Search people',
  noPersonMatch: 'No one matches',
}

/**
 * Typed by LinkKind, so a new kind doesn't compile until it has a label here.
 */
export const LINK_KIND_LABELS: Readonly<Record<LinkKind, string>> = {
  related: 'Related to',
  blocks: 'Blocks',
  'blocked-by': 'Blocked by',
}

/**
 * Takes its notSaved text from CONNECTIONS_COPY while the module loads, so it has to stay below
 * it.
 */
export const SHARE_COPY = {
  title: 'Share this task',
  text: 'Let somebody read this task without giving them its list.',
  loading: 'Loading who it is shared with…',
  loadFailed: 'The shares couldn’t be read.',
  retry: 'Try again',
  notAvailable: 'Sharing a task needs a newer version of Vemra.',
  sharedWith: 'Shared with',
  nobody: 'This task isn’t shared with anybody.',
  email: 'Email address',
  share: 'Share',
  addPerson: 'Add a person',
  nobodyToAdd: 'There is nobody here to share it with.',
  addList: (listName: string) => `Share with ${listName}`,
  everybodyIn: (listName: string) => `Everybody in ${listName}`,
  anotherList: 'Everybody in another list',
  remove: (name: string) => `Stop sharing with ${name}`,
  removed: 'No longer shared.',
  publicOn: 'The public link is on: anybody who has it can read this task.',
  publicOff: 'The public link is off.',
  done: 'Done',
  notSaved: CONNECTIONS_COPY.failed,
}

export type ConnectionRefusal = NotDone<
  'addToList' | 'removeFromList' | 'addLink' | 'removeLink' | 'follow' | 'unfollow'
>
/**
 * setRepeat is included, so its refusals can be worded by shareNotDone as well.
 */
export type ShareRefusal = NotDone<'setRepeat' | 'share' | 'unshare'>

/**
 * Shared by both groups of writes, so a text here must fit a list, a link and a share alike. A
 * status without an entry falls through to the caller's general text.
 */
const REASONS: Partial<Record<(ConnectionRefusal | ShareRefusal)['status'], string>> = {
  refused: PANEL_COPY.viewOnly,
  'not-found': 'This task no longer exists.',
  'not-available': 'This needs a newer version of Vemra.',
  unavailable: 'We couldn’t reach Vemra. Check your connection and try again.',
}

export function connectionNotDone(answer: ConnectionRefusal): string {
  // Checked before the status: "We couldn't reach Vemra" would sound as if nothing had happened,
  // though the change may have been made.
  if (mayBeDone(answer)) return NOT_KNOWN
  // 'not-linked' carries its own message, which is shown unchanged. For example, 'refused' gives
  // the view-only text.
  return answer.status === 'not-linked' ? answer.message : (REASONS[answer.status] ?? CONNECTIONS_COPY.failed)
}

export function shareNotDone(answer: ShareRefusal): string {
  // As for connections, "try again" would be wrong advice while the first try may have worked.
  if (mayBeDone(answer)) return NOT_KNOWN
  return answer.status === 'not-shared' ? answer.message : (REASONS[answer.status] ?? SHARE_COPY.notSaved)
}
