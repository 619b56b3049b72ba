/*
 * Holds the wording of the clips page in one object, which its components read instead of writing
 * text themselves. Entries taken from CLIP_PANEL_COPY are the same values as there, so a change in
 * that object shows here too.
 */
import { CLIP_PANEL_COPY } from '../../bridge/clips/clip-panel-copy'

/**
 * Not each entry is a string. `unavailable` is looked up by the status 'off' or 'signed-out', and
 * `uploading` and `waitingForConnection` are called with a whole percentage.
 */
export const CLIPS_COPY = {
  title: 'Clips',
  listLabel: 'Your clips',
  loading: 'Loading clips…',
  loadFailed: 'Couldn’t load your clips.',
  empty: 'No clips yet',
  // Without a shortcut its whole phrase drops out, and the sentence reads “… or just you, or with
  // New clip.”
  emptyHint: (shortcut: string | null) =>
    `Record your screen, a window or just you${shortcut ? ` with ${shortcut} from anywhere` : ''}, or with New clip.`,
  newClip: CLIP_PANEL_COPY.newClip,
  newClipFailed: 'Couldn’t open New clip. Try again.',
  shared: 'Shared',
  sharedTip: 'Shared with a link',

  today: 'Today',
  yesterday: 'Yesterday',
  sources: CLIP_PANEL_COPY.sources,

  rename: 'Rename',
  titleLabel: 'Clip title',
  renameFailed: 'Couldn’t rename the clip.',
  showInFinder: 'Show in Finder',
  showInFolder: 'Show in folder',
  showFailed: 'Couldn’t show the clip’s file.',
  fileMissing: 'This clip’s file isn’t on this computer anymore.',
  fileMissingHint: 'It may have been moved or deleted outside Vemra.',

  delete: 'Delete',
  removeFromClips: 'Remove from Clips',
  deleteTitle: 'Delete this clip?',
  deleteText: 'It goes to the Trash on this computer.',
  deleteFromVemra: 'Also delete it from Vemra. The link stops working.',
  deleteConfirm: 'Delete clip',
  deleteFailed: 'Couldn’t delete the clip.',
  cancel: 'Cancel',

  copyLink: CLIP_PANEL_COPY.copyLink,
  linkCopied: 'Link copied',
  tryAgain: 'Try again',
  copyFailed: CLIP_PANEL_COPY.copyFailed,
  unavailable: CLIP_PANEL_COPY.sharingUnavailable,
  uploading: CLIP_PANEL_COPY.uploading,
  uploadingSpoken: 'Uploading the clip',
  waitingForConnection: CLIP_PANEL_COPY.waitingForConnection,
  waitingForConnectionSpoken: 'Waiting for a connection',
  waitingForSignIn: CLIP_PANEL_COPY.waitingForSignIn,
  waitingForItsPerson: CLIP_PANEL_COPY.waitingForItsPerson,

  playerLabel: 'Clip player',
  playerHelp: 'Space or K plays and pauses. Left and Right go back or forward 5 seconds.',
  speed: 'Speed',
  cannotPlay: 'This clip can’t be played.',
}
