/*
 * Holds the knowledge base of each workspace and the table of stored files. A library is seeded
 * when it is first asked for and kept after that, so edits last as long as the store. Seeding
 * walks outlines of nested entries and turns them into folders and documents; the Tidewell
 * workspace also gets spaces, client folders and, if the start option asks for more, an archive of
 * logs.
 */
import { cortexUploadMime } from '../../../src/bridge/cortex/cortex-upload'
import { HOUR_MS } from '../../../src/bridge/time/time-units'
import type { Workspace } from '../company/create-company'
import { defineStore, type PlatformState } from '../state'
import { createLibrary, type DocumentSource, type Folder, type Library } from './create-library'
import { addChipsDocument } from './seed/chips-document'
import { clientDocuments } from './seed/client-documents'
import { CHARITY_DOCUMENTS, COMPANY_DOCUMENTS, SPACE_DOCUMENTS } from './seed/company-documents'
import { FILE_DOCUMENTS } from './seed/file-documents'
import { type DocumentEntry, doc, type Entry, folder, OWN_ID } from './seed/outline'

const ARCHIVE_FOLDER_SIZE = 40

/** An object of the storage. It is null from the signing of its upload until the bytes arrive. */
export type StoredFile = { readonly token: string; bytes: Buffer | null }

/** The knowledge base of each workspace, and the files that were uploaded to them, by their storage path. */
export const cortexStore = defineStore((state) => {
  const libraries = new Map<string, Library>()
  return {
    files: new Map<string, StoredFile>(),
    libraryOf(workspace: Workspace): Library {
      const library = libraries.get(workspace.id) ?? seedLibrary(state, workspace)
      libraries.set(workspace.id, library)
      return library
    },
  }
})

function seedLibrary(state: PlatformState, workspace: Workspace): Library {
  const { company, now, startedAt, options } = state
  const library = createLibrary(workspace.id, now)
  // An entry may name a folder that doesn't exist yet, so second placements wait until all folders
  // are made.
  const placeLater: { slug: string; folderName: string }[] = []

  // Works depth first and only adds, so it can be called again for a folder that already holds
  // something.
  function fill(parent: Folder, entries: readonly Entry[]) {
    for (const entry of entries) {
      if ('holds' in entry) {
        const kind = entry.isDrive ? 'drive-folder' : 'folder'
        const restrictedTo = entry.restrictedTo?.map(({ id }) => id)
        fill(library.addFolder({ kind, name: entry.name, parentId: parent.id, restrictedTo }), entry.holds)
        continue
      }
      // The number of documents made so far serves as this one's position, which fixes its age:
      // the first is one hour older than the start.
      const document = library.addDocument({
        ...titleAndSource(entry, workspace),
        markdown: entry.markdown,
        contradicts: entry.contradicts,
        usedBy: entry.usedBy,
        category: entry.category ?? null,
        folderId: parent.id,
        updatedAt: new Date(startedAt - ageMs(library.documents.size)).toISOString(),
      })
      // The text can only refer to its own document once `addDocument` has given out the id.
      document.markdown = document.markdown.replaceAll(OWN_ID, document.id)
      if (entry.alsoIn) placeLater.push({ slug: document.slug, folderName: entry.alsoIn })
    }
  }

  const top = library.addFolder({ kind: 'company', name: 'Company', parentId: null })
  // Compared by identity, so the workspace has to be the company's own object. An archived one
  // keeps an empty top folder.
  if (workspace !== company.workspaces.tidewell) {
    fill(top, workspace.archived ? [] : CHARITY_DOCUMENTS)
    return library
  }
  fill(top, COMPANY_DOCUMENTS)
  const spaces = Object.entries(SPACE_DOCUMENTS).map(([name, entries]) => {
    const space = library.addFolder({ kind: 'space', name, parentId: null })
    fill(space, entries)
    return space
  })
  const clients = company.clients.map((client) => {
    const { id: clientId, name } = client
    // Client folders lie under the first space listed in SPACE_DOCUMENTS, so reordering that list
    // moves them.
    const scope = library.addFolder({ kind: 'client', name, clientId, parentId: spaces[0]?.id ?? null })
    fill(scope, clientDocuments(client))
    return scope
  })
  addChipsDocument(state, library)
  fill(top, [FILE_DOCUMENTS])
  const scopes = [top, ...spaces, ...clients]
  // Rounded up, so the total may pass the wish a little: 1000 wanted, 65 present and 10 scopes
  // give 94 logs each. Without the option the result isn't positive and no archive is made.
  const perScope = Math.ceil(((options.documents ?? 0) - library.documents.size) / scopes.length)
  if (perScope > 0) for (const scope of scopes) fill(scope, [archive(perScope)])

  for (const { slug, folderName } of placeLater) {
    const document = library.documents.get(slug)
    // The first folder made with this name wins. If there is none, the document simply keeps its
    // single place.
    const other = [...library.folders.values()].find(({ name }) => name === folderName)
    if (document && other) document.placements = [{ id: library.nextId(), folderId: other.id }]
  }
  return library
}

function titleAndSource(
  { name, url, lostType }: DocumentEntry,
  workspace: Workspace,
): { title: string; source: DocumentSource } {
  // A link comes before everything else, then a file whose content is lost, which has a type but
  // no storage path. Only then does the name's ending decide between a stored file and a written
  // document.
  if (url) return { title: name, source: { kind: 'link', url } }
  if (lostType) return { title: name, source: { kind: 'file', mimeType: lostType, storagePath: null } }
  const mimeType = cortexUploadMime(name, '')
  if (!mimeType) return { title: name, source: { kind: 'manual' } }
  const source = { kind: 'file', mimeType, storagePath: `${workspace.id}/seed/${name}` } as const
  // The title loses the last ending only, so 'plan.v2.pdf' becomes 'plan.v2'; the storage path
  // keeps the full name.
  return { title: name.slice(0, name.lastIndexOf('.')), source }
}

/** Scattered over a year and a half, the recent weeks more densely. */
function ageMs(position: number): number {
  // 113 is prime, so 113 positions in a row get different steps from 1 to 113 before the ages
  // repeat. Position 1 gives step 38, thus 1444 hours or about 60 days; the greatest age is 12769
  // hours, about 532 days. Squaring puts the small ages close together.
  const step = ((position * 37) % 113) + 1
  return step * step * HOUR_MS
}

/** For those who want to see thousands: daily logs in folders of a handy size. */
function archive(count: number): Entry {
  // 94 logs make three folders of 40, 40 and 14, and the day numbers run on, so the second folder
  // begins with day 41.
  const folders = Array.from({ length: Math.ceil(count / ARCHIVE_FOLDER_SIZE) }, (_, index) => {
    const first = index * ARCHIVE_FOLDER_SIZE
    const logs = Array.from({ length: Math.min(ARCHIVE_FOLDER_SIZE, count - first) }, (_, day) =>
      doc(`Noise log, day ${first + day + 1}`, `The level stayed below ${35 + (day % 9)} dB all night.`),
    )
    return folder(`Monitoring period ${index + 1}`, logs)
  })
  return folder('Noise monitoring', folders)
}
