import { stableId } from '../company/stable-id'
import type { Caller } from '../route'

/** How many folders may lie inside each other under a scope. */
const MAX_FOLDER_DEPTH = 3

/** The scopes (company, space, client) are folders too: each holds documents and other folders. */
export type Folder = {
  readonly id: string
  readonly kind: 'company' | 'space' | 'client' | 'folder' | 'drive-folder'
  readonly parentId: string | null
  readonly clientId?: string
  /** The ids of the only people who see it, and all that it holds. */
  restrictedTo?: readonly string[]
  name: string
}

export type DocumentSource =
  | { readonly kind: 'manual' }
  | { readonly kind: 'file'; readonly mimeType: string; readonly storagePath: string | null }
  | { readonly kind: 'link'; readonly url: string }

export type StoredDocument = {
  readonly id: string
  readonly slug: string
  readonly source: DocumentSource
  /** The title of a document that says otherwise. */
  readonly contradicts?: string
  /** The names of the agents that rely on it. */
  readonly usedBy?: readonly string[]
  /** The ids of the only people who see it. */
  restrictedTo?: readonly string[]
  title: string
  markdown: string
  category: string | null
  folderId: string
  /** Other folders that show it too. */
  placements: readonly { readonly id: string; readonly folderId: string }[]
  updatedAt: string
}

export type Library = ReturnType<typeof createLibrary>

type NewDocument = Pick<StoredDocument, 'title' | 'markdown' | 'folderId' | 'source'> &
  Partial<Pick<StoredDocument, 'contradicts' | 'usedBy' | 'category' | 'updatedAt'>>

/** One workspace's knowledge base. */
export function createLibrary(workspaceId: string, now: () => number) {
  const folders = new Map<string, Folder>()
  /** By slug. */
  const documents = new Map<string, StoredDocument>()
  let made = 0
  const nextId = () => stableId('cortex', `${workspaceId}:${++made}`)

  /** The folder itself first, its scope's top last. */
  function ancestry(folderId: string | null): Folder[] {
    const folder = folders.get(folderId ?? '')
    return folder ? [folder, ...ancestry(folder.parentId)] : []
  }

  function canSee({ person }: Pick<Caller, 'person'>, folderId: string): boolean {
    return ancestry(folderId).every(({ restrictedTo }) => restrictedTo?.includes(person.id) ?? true)
  }

  function canOpen(caller: Pick<Caller, 'person'>, document: Pick<StoredDocument, 'folderId' | 'restrictedTo'>) {
    return canSee(caller, document.folderId) && (document.restrictedTo?.includes(caller.person.id) ?? true)
  }

  function freeSlug(title: string): string {
    const words = title
      .normalize('NFD')
      .toLowerCase()
      .replace(/\p{M}/gu, '')
      .match(/[a-z0-9]+/g)
    const slug = words?.join('-').slice(0, 80) ?? 'document'
    return documents.has(slug) ? `${slug}-${made}` : slug
  }

  return {
    folders,
    documents,
    nextId,
    ancestry,
    canSee,
    canOpen,

    /** What somebody may not see doesn't exist for them. */
    folderFor(caller: Caller, id: string | undefined): Folder | undefined {
      const folder = folders.get(id ?? '')
      return folder && canSee(caller, folder.id) ? folder : undefined
    },
    documentFor(caller: Caller, slug: string | undefined): StoredDocument | undefined {
      const document = documents.get(slug ?? '')
      return document && canOpen(caller, document) ? document : undefined
    },

    hasRoomBelow: (folder: Folder) =>
      ancestry(folder.id).filter(({ kind }) => kind === 'folder').length < MAX_FOLDER_DEPTH,

    addFolder(fields: Omit<Folder, 'id'>): Folder {
      const folder = { id: nextId(), ...fields }
      folders.set(folder.id, folder)
      return folder
    },
    addDocument(fields: NewDocument): StoredDocument {
      const id = nextId()
      const updatedAt = new Date(now()).toISOString()
      const document = { id, slug: freeSlug(fields.title), category: null, placements: [], updatedAt, ...fields }
      documents.set(document.slug, document)
      return document
    },
    /** Every change gets a later `updatedAt`, also within one millisecond: it is the document's version. */
    change(document: StoredDocument, fields: Partial<Pick<StoredDocument, 'title' | 'markdown' | 'category'>>) {
      const updatedAt = new Date(Math.max(now(), Date.parse(document.updatedAt) + 1)).toISOString()
      Object.assign(document, fields, { updatedAt })
    },
  }
}

/** The company and the clients are addressed by their scope, and have no folder id outside the platform. */
export const publicFolderId = (folder: Folder | undefined) =>
  !folder || folder.kind === 'company' || folder.kind === 'client' ? null : folder.id

export const canWrite = ({ role }: Pick<Caller, 'role'>) => role !== 'guest'

export const canAddTo = (caller: Caller, folder: Folder) => canWrite(caller) && folder.kind !== 'drive-folder'
