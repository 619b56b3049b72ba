/**
 * Holds the sentences of the version history and turns a version's raw fields into readable text.
 * The views take fixed wording from `HISTORY_COPY`, while codes sent by the server go through maps
 * with a fallback at the place of use, so an unknown code still gives a sentence.
 */
export const HISTORY_COPY = {
  history: 'History',
  loading: 'Loading history',
  failed: 'Couldn’t load the history.',
  emptyTitle: 'No versions yet',
  empty: 'Versions show up here once the brief has been saved.',
  current: 'Current version',

  back: 'All versions',
  loadingVersion: 'Loading version',
  versionFailed: 'Couldn’t load this version.',
  versionText: 'Text of this version',
  emptyVersion: 'This version is empty.',
  compare: 'Compare with current',
  hideCompare: 'Hide comparison',
  compareCaption: 'What would change if this version were restored',

  restore: 'Restore this version',
  restoring: 'Restoring…',
  confirmTitle: 'Restore this version?',
  confirmText: 'It becomes the brief’s text for everybody. The current version stays in the history.',
  confirm: 'Restore',
  restored: 'Version restored.',
  conflict:
    'The brief changed since you opened its history, so nothing was restored. Check the versions and try again.',
  restoreFailed: 'Couldn’t restore this version. Try again.',
  restoreNotKnown: 'No answer came. This version may have been restored.',
  ofBrief: (title: string, message: string) => `Brief “${title}”: ${message}`,
}

/** By the status of a restore that was answered, but restored nothing. */
export const RESTORE_OUTCOMES: ReadonlyMap<string, string> = new Map([
  ['unchanged', 'This version is the same as the current text, so nothing changed.'],
])

/**
 * Keyed by a version's `source`. A missing key is allowed and reads as 'Changed'.
 */
const SOURCE_PHRASES: ReadonlyMap<string, string> = new Map([
  ['edit', 'Edited'],
  ['agent', 'Agent update'],
  ['restore', 'Restored an earlier version'],
])

/** Who made a version, and how. */
export function revisionOrigin({ authorName, source }: { authorName?: string | null; source: string }): string {
  const how = SOURCE_PHRASES.get(source) ?? 'Changed'
  // 'agent' by Ada gives "Ada · Agent update". A null, absent or empty name leaves "Agent update"
  // alone, without the dot.
  return authorName ? `${authorName} · ${how}` : how
}

/**
 * Shown in the reader's own time zone, as none is set. 'h23' counts hours from 0 to 23, so five
 * past midnight reads 00:05.
 */
export const revisionTime = (iso: string) =>
  new Date(iso).toLocaleString('en-US', { dateStyle: 'medium', timeStyle: 'short', hourCycle: 'h23' })
