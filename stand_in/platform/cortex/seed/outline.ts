import type { Person } from '../../company/people'

/** In a document's text, stands for the id that the document will get. */
export const OWN_ID = '{own id}'

/** The starting content is written as an outline: folders that hold documents and other folders. */
export type Entry = FolderEntry | DocumentEntry

export type FolderEntry = {
  readonly name: string
  readonly holds: readonly Entry[]
  /** Shared with these people only. */
  readonly restrictedTo?: readonly Person[]
  /** Mirrors a folder of an outside drive. Nothing can be added to it. */
  readonly isDrive?: boolean
}

export type DocumentEntry = {
  /** With a file extension, it was uploaded. */
  readonly name: string
  readonly markdown: string
  /** It was imported from this link. */
  readonly url?: string
  /** The title of a document that says otherwise. */
  readonly contradicts?: string
  /** The name of another folder that shows it too. */
  readonly alsoIn?: string
  readonly category?: string
  /** The names of the agents that rely on it. */
  readonly usedBy?: readonly string[]
  /** It was made from a file of this type, which wasn't kept. */
  readonly lostType?: string
}

export function folder(name: string, holds: readonly Entry[], more: Partial<FolderEntry> = {}): FolderEntry {
  return { name, holds, ...more }
}

export function doc(name: string, markdown: string, more: Partial<DocumentEntry> = {}): DocumentEntry {
  return { name, markdown, ...more }
}
