/**
 * Holds the sentences for when sharing a clip, or deleting a shared one, doesn't work. Keys that
 * begin with `delete` are for deletion. The limit in `tooBig` is plain text and must be kept in
 * step by hand.
 */
export const CLIP_SHARE_MESSAGES = {
  failed: 'Couldn’t upload the clip. Try again.',
  needsWorkspace: 'Choose a workspace to share clips.',
  notMember: 'You’re no longer a member of this workspace.',
  off: 'Sharing clips isn’t on for your workspace yet.',
  signedOut: 'Sign in to share clips.',
  notYours: 'Someone else began sharing this clip, so only they can finish.',
  fileMissing: 'This clip’s file isn’t on this computer anymore.',
  tooBig: 'This clip is too large to share. The limit is 5 GB.',
  mismatch: 'The upload didn’t arrive intact. Try again.',
  deleteSignedOut: 'Sign in to delete the clip from Vemra.',
  deleteNotYours: 'Only the person who shared this clip can delete it from Vemra.',
  deleteOffline: 'Couldn’t reach Vemra to delete the clip. Check your connection and try again.',
}
