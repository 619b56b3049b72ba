/*
 * Holds the wording for spaces, folders and lists: fixed texts, texts built around a kind or a
 * name, and the question put before a removal. `Entity` is derived from `ENTITY_OF`, so the
 * functions accept only the nouns listed there. `removeConfirm` takes its button words from
 * `STRUCTURE_COPY`, and its split, where a folder is deleted but a space or list is archived, has
 * to agree with `structureDone.removed`.
 */
import { counted } from '../../../bridge/counted'
import { type PlaceKind, STRUCTURE_NAME_MAX } from '../../../bridge/tasks/space-tree'
import type { TaskSwatch } from '../../../bridge/tasks/task-colors'

/** A kind of place as the messages name it. */
export type Entity = (typeof ENTITY_OF)[PlaceKind]
/**
 * `as const` keeps the nouns as literal types. Without it `Entity` would widen to `string`, and
 * the functions below would take any text.
 */
export const ENTITY_OF = { space: 'Space', folder: 'Folder', list: 'List' } as const

export const STRUCTURE_COPY = {
  // The tree
  newSpace: 'New Space',
  archivedSpaces: 'Archived spaces',
  addToSpace: 'Add to Space',
  addToFolder: 'Add to Folder',
  addToList: 'Add to List',
  newFolder: 'New folder',
  newList: 'New list',
  newListUncategorized: 'New list (uncategorized)',
  newSiblingList: 'New sibling list',
  folderPlaceholder: 'e.g. Q4 planning',
  listPlaceholder: 'e.g. Email & SMS',
  uncategorizedPlaceholder: 'e.g. Misc',
  siblingPlaceholder: 'e.g. Paid social',
  folderName: 'Folder name',
  listName: 'List name',
  color: 'Color',
  folderColor: 'Folder color',
  noColor: 'No color',
  back: 'Back',
  create: 'Create',
  creating: 'Creating…',
  cancel: 'Cancel',
  save: 'Save',
  saving: 'Saving…',
  rename: 'Rename',
  changeIcon: 'Change icon',
  archive: 'Archive',
  delete: 'Delete',
  nameRequired: 'Name is required.',
  nameTooLong: `Name must be ${STRUCTURE_NAME_MAX} characters or fewer.`,
  listCreateDenied: 'You need Member access to this folder to add a list',
  folderEditDenied: 'You need edit access to this client to change its settings',
  folderDeleteDenied: 'You need Lead access to this folder to delete it',

  // Creating a space
  createSpace: 'Create a Space',
  name: 'Name',
  spacePlaceholder: 'Marketing',
  none: 'None',
  defaultPermission: 'Default permission',
  fullEdit: 'Full edit',
  viewOnly: 'View only',
  private: 'Private',
  nameYourSpace: 'Name your Space first',
  spaceCreated: 'Space created',
  spaceNameTaken: 'A Space with this name already exists. Choose another name.',
  createSpaceRefused: 'Only workspace owners and admins can create a Space.',
  createSpaceMaybe:
    'We couldn’t reach Vemra, so the Space may or may not have been created. Check Spaces before trying again.',

  // Archived spaces
  noArchivedSpaces: 'No archived spaces.',
  archivedLoading: 'Loading archived spaces…',
  archivedFailed: 'Your archived spaces couldn’t be loaded.',
  restore: 'Restore',
  restoring: 'Restoring…',
  restoreSpace: 'Restore space',
  newName: 'New name',
  restoreFailed: 'Couldn’t restore the Space.',
  restoreRefused: 'Only a lead of this Space can restore it.',
  restoreGone: 'It may already be active.',
  restoreNameTaken: 'An active Space already uses this name. Rename it to restore.',
  restoreMaybe:
    'We couldn’t reach Vemra, so the Space may or may not have been restored. Check Spaces, then try again if it’s still archived.',

  // Undoing the archiving of a list
  listRestored: 'List restored',
  listNotRestored: 'Couldn’t restore the List.',
  listRestoreChanged: 'The List changed meanwhile, so it couldn’t be restored.',
  listAlreadyActive: 'The List is already active.',

  needsNewerVemra:
    'This needs a newer version of Vemra. Ask your workspace admin to update it, or make this change in Vemra on the web.',

  // Texts that carry a name
  nameOf: (entity: Entity) => `${entity} name`,
  // Takes the noun, not the `PlaceKind` key: 'Folder' gives "Folder color", where the key would
  // give "folder color".
  colorOf: (entity: Entity) => `${entity} color`,
  archivedOn: (day: string, year: string) => `Archived ${day} ${year}`,
  restoreNamed: (name: string) => `Restore ${name}`,
  /** Before and after the space's name. */
  restoreQuestion: ['Restore ', '? It will re-appear in Spaces with its members, folders, and lists intact.'],
}

/**
 * The `Record` type makes a swatch without a name a type error. The names must also differ from
 * each other and from `noColor`, since `SwatchPicker` uses them as React keys.
 */
export const SWATCH_NAMES: Readonly<Record<TaskSwatch, string>> = {
  gray: 'Gray',
  green: 'Green',
  blue: 'Blue',
  purple: 'Purple',
  amber: 'Amber',
  red: 'Red',
}

/** The notes of changes that were made. */
export const structureDone = {
  created: (entity: Entity, name: string) => `${entity} “${name}” created`,
  renamed: (entity: Entity, name: string) => `${entity} renamed to “${name}”`,
  // `hasColor` is about the state after the change: a folder set to no color gives "Folder color
  // removed", and one set to red gives "Folder color changed".
  recolored: (entity: Entity, hasColor: boolean) => `${entity} color ${hasColor ? 'changed' : 'removed'}`,
  icon: (hasIcon: boolean) => `Space icon ${hasIcon ? 'changed' : 'removed'}`,
  // Only a folder is "deleted"; a space or a list is "archived". A folder named Misc gives “Folder
  // “Misc” deleted”.
  removed: (entity: Entity, name: string) => `${entity} “${name}” ${entity === 'Folder' ? 'deleted' : 'archived'}`,
  restored: (name: string) => `Space “${name}” restored`,
}

export const rowActionsLabel = (entity: Entity) => `${entity} actions`

/**
 * Takes lower-case kinds instead of `Entity`, because the word stands inside the sentence: 'list'
 * ends it with "to add a list".
 */
export const spaceAddDenied = (kind: 'folder' | 'list') => `You need Member access to this Space to add a ${kind}`

/**
 * Gives the title, text and button word of the question. `listCount` matters only for a folder.
 * There is no default case, so a further `Entity` needs a case here, or the function would give
 * undefined for it.
 */
export function removeConfirm(entity: Entity, name: string, listCount: number) {
  const { archive } = STRUCTURE_COPY
  switch (entity) {
    case 'Space':
      return {
        title: `Archive space “${name}”?`,
        text: 'This hides the Space + everything in it from everyone.',
        confirm: archive,
      }
    case 'Folder': {
      // Used only from a count of 1 upwards; at 0 the text says that the folder is empty instead.
      const lists = counted(listCount, 'List')
      return {
        title: `Delete folder “${name}”?`,
        text: listCount > 0 ? `This Folder has ${lists} that will also be removed.` : 'This Folder is empty.',
        confirm: STRUCTURE_COPY.delete,
      }
    }
    case 'List':
      return {
        title: `Archive list “${name}”?`,
        text: 'The List will be archived. You can undo this right after.',
        confirm: archive,
      }
  }
}
