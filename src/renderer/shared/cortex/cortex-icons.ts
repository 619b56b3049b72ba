/*
 * Chooses the icon for an entry in the Cortex tree or for a viewer, and the words for a kind of
 * file. Tree documents and viewers share one table of file icons, so both show the same picture
 * for the same kind.
 */
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import type { CortexIconName } from '../icons/cortex-icon'

/**
 * Kinds without an icon of their own, such as `pdf` and `word`, are left out and get the document
 * icon. The key may be null because a node may have no file kind.
 */
const FILE_ICONS = new Map<string | null, CortexIconName>([
  ['csv', 'sheet'],
  ['google-sheet', 'sheet'],
  ['presentation', 'slides'],
  ['google-slide', 'slides'],
  ['image', 'image'],
  ['video', 'video'],
])

const VIEWER_KIND_WORDS = new Map([
  ['pdf', 'PDFs'],
  ['csv', 'spreadsheets'],
  ['google-sheet', 'spreadsheets'],
  ['image', 'pictures'],
  ['video', 'videos'],
  ['presentation', 'slides'],
  ['google-slide', 'slides'],
  ['word', 'Word files'],
  ['google-doc', 'Google Docs'],
])

export function nodeIcon({ opens, kind, scopeKind, fileKind }: CortexTreeNode): CortexIconName {
  // Comes before the kind, so an entry that opens calls shows a video icon whatever else it is.
  if (opens === 'calls') return 'video'
  switch (kind) {
    case 'scope':
      // For these two the scope kind is also the name of the icon. Other scopes look like folders.
      return scopeKind === 'company' || scopeKind === 'space' ? scopeKind : 'folder'
    case 'folder':
    case 'drive-folder':
      return 'folder'
    case 'sublink':
      return 'link'
    case 'memory':
      return 'memory'
    case 'brand-kit':
      return 'kit'
    case 'document':
      return fileIcon(fileKind)
  }
}

function fileIcon(fileKind: string | null): CortexIconName {
  return FILE_ICONS.get(fileKind) ?? 'document'
}

/** A viewer kind has the icon of the file kind of the same name. */
export const viewerIcon = (viewerKind: string) => fileIcon(viewerKind)

/** For a sentence such as "The app can't show … yet". */
export const viewerKindWords = (viewerKind: string) => VIEWER_KIND_WORDS.get(viewerKind) ?? 'this kind of file'
