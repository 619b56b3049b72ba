/*
 * Holds the wording of the brief page in one constant: the editor, the edited line, failed saves
 * and conflicts. Most entries are plain strings; those that depend on a kind, an age or a number
 * are functions that the caller fills in.
 */
import { BRIEF_MAX_LENGTH } from '../../bridge/tasks/brief'
import type { PlaceKind } from '../../bridge/tasks/space-tree'

export const BRIEF_COPY = {
  // The page
  region: 'Brief content',
  text: 'Brief text',
  loadingEditor: 'Loading editor…',
  // The kind is put into the sentence as it is, so it has to read as a noun after "this".
  placeholder: (kind: PlaceKind) => `What is this ${kind} for? Write, or type / for commands`,
  unwritten: 'Nobody has written this brief yet.',
  save: 'Save',
  nothingToSave: 'No changes to save',
  savingPaused: 'Saving is paused until you choose a version',
  tooLong: 'The brief is too long to save',

  // The edited line
  saving: 'Saving…',
  unsaved: 'Unsaved changes',
  // The age must arrive already worded: "2 hours ago" gives "Edited 2 hours ago".
  edited: (age: string) => `Edited ${age}`,
  neverSaved: 'Not saved yet',

  // A save that failed
  overCap: (excess: number) =>
    `Brief is ${excess.toLocaleString()} characters over the ${BRIEF_MAX_LENGTH.toLocaleString()}-character cap.`,
  saveFailed: "Couldn't save the brief.",
  maybeSaved: 'Your changes may or may not have been saved. They’ll be saved again with your next edit.',
  outOfSync: 'This brief was changed somewhere else, so saving is paused.',
  outOfSyncQuestion: 'The brief is out of sync. Reloading gets the latest version, and your unsaved text will be lost.',

  // A conflict
  changed: 'This brief was changed somewhere else.',
  paused:
    'Saving is paused so your text can’t overwrite the newer version. Reload to get the latest; your unsaved text will be lost.',
  keepMine: 'Keep my version',
  reload: 'Reload',
  reloadTitle: 'Reload the brief?',
  reloadQuestion:
    'Your unsaved text will be lost. Copy it first if you want to keep it, then reload to get the latest version of the brief.',
}
