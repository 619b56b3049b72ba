/*
 * Serves reading, creating, changing, deleting, moving and copying documents, and taking them out
 * of a place. A write to an existing document goes through one gate, which finds it for the
 * caller, checks the write right and compares the expected id before the route's own step runs.
 * Creating has no document yet and goes through the folder's check instead. Saving and moving add
 * conflict checks of their own and refuse before they alter anything.
 */
import { z } from 'zod'
import {
  CORTEX_CATEGORY_MAX_LENGTH,
  CORTEX_DOC_CONTENT_MAX_BYTES,
  CORTEX_TITLE_MAX_LENGTH,
} from '../../../src/bridge/cortex/cortex-limits'
import { type Answer, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { cortexStore } from './cortex-store'
import { canAddTo, canWrite, type Library, publicFolderId, type StoredDocument } from './create-library'
import { documentAnswer } from './document-answer'
import { addingTo, placeSchema } from './folder-routes'

const DOCUMENTS = '/api/desktop/cortex/documents'

/**
 * A field that is left out keeps its stored value. An empty category is allowed and clears it,
 * while a title needs at least one character after trimming.
 */
const changeSchema = z.object({
  title: z.string().trim().min(1).max(CORTEX_TITLE_MAX_LENGTH).optional(),
  category: z.string().trim().max(CORTEX_CATEGORY_MAX_LENGTH).optional(),
  contentMarkdown: z.string().optional(),
  expectedUpdatedAt: z.string().optional(),
})
/**
 * expectedFolderId must be sent even when it is null, because null is a value that takes part in
 * the comparison in move.
 */
const moveSchema = z.object({
  toFolderId: z.string(),
  expectedFolderId: z.string().nullable(),
  expectedDocumentId: z.string(),
  confirmVisibilityChange: z.boolean().optional(),
})
const removalSchema = z.object({ place: z.object({ placementId: z.string().optional() }) })

export function documentRoutes(state: PlatformState): ProductRoute[] {
  /** Finds the document that a write is about, if the person may change it and it is the one they expect. */
  function changing(
    request: ProductRequest,
    expectedId: string | null | undefined,
    change: (document: StoredDocument, library: Library) => Answer,
  ): Answer {
    const library = cortexStore(state).libraryOf(request.workspace)
    const document = library.documentFor(request, request.params.slug)
    // The lookup comes before the write check, so 403 is said only of a document that this caller
    // can find. One they can't find gives 404, whatever their rights.
    if (!document) return refuse(404, 'not_found')
    if (!canWrite(request)) return refuse(403, 'read_only')
    // A slug may by now belong to another document, hence the comparison of ids. undefined means
    // that the route asks for no comparison. An absent query parameter arrives as null instead,
    // which equals no id, so a PATCH or DELETE without expectedDocumentId ends in 409.
    if (expectedId === undefined || expectedId === document.id) return change(document, library)
    return refuse(409, 'document_changed', { userMessage: 'Another document has taken this one’s place.' })
  }

  return [
    {
      method: 'GET',
      path: `${DOCUMENTS}/:slug`,
      answer(request) {
        const library = cortexStore(state).libraryOf(request.workspace)
        const document = library.documentFor(request, request.params.slug)
        return document ? json({ document: documentAnswer(library, request, document) }) : refuse(404, 'not_found')
      },
    },
    {
      method: 'POST',
      path: DOCUMENTS,
      answer: withBody(placeSchema, (request) =>
        addingTo(state, request, request.body, ({ id: folderId }, library) => {
          const { slug } = library.addDocument({
            title: 'Untitled',
            markdown: '',
            folderId,
            source: { kind: 'manual' },
          })
          // The answer carries just the slug, with which the client can then fetch the whole
          // document.
          return json({ document: { slug } }, 201)
        }),
      ),
    },
    {
      method: 'PATCH',
      path: `${DOCUMENTS}/:slug`,
      answer: withBody(changeSchema, (request) =>
        changing(request, request.query.get('expectedDocumentId'), (document, library) =>
          save(library, document, request.body),
        ),
      ),
    },
    {
      method: 'DELETE',
      path: `${DOCUMENTS}/:slug`,
      answer: (request) =>
        changing(request, request.query.get('expectedDocumentId'), ({ slug }, library) => {
          // The map is keyed by slug, not by id.
          library.documents.delete(slug)
          return json({ deleted: true })
        }),
    },
    {
      method: 'POST',
      path: `${DOCUMENTS}/:slug/move`,
      answer: withBody(moveSchema, (request) =>
        changing(request, request.body.expectedDocumentId, (document, library) => move(library, document, request)),
      ),
    },
    {
      method: 'POST',
      path: `${DOCUMENTS}/:slug/duplicate`,
      // No id is expected, as the original stays as it is. The copy is given the same folder and
      // the same source, storage path included, but not the placements or the agents that use the
      // original.
      answer: (request) =>
        changing(request, undefined, ({ title, markdown, category, folderId, source }, library) => {
          const { slug } = library.addDocument({ title: `${title} (copy)`, markdown, category, folderId, source })
          return json({ document: { slug } }, 201)
        }),
    },
    {
      method: 'POST',
      path: `${DOCUMENTS}/:slug/remove-from-place`,
      answer: withBody(removalSchema, (request) =>
        changing(request, undefined, (document) => {
          const others = document.placements.filter(({ id }) => id !== request.body.place.placementId)
          // Equal lengths mean that the filter found nothing to take out. With two placements and
          // an unknown or absent placementId, both remain and the answer is 409. The document's
          // own folder is not a placement and can't be removed this way.
          if (others.length === document.placements.length) return refuse(409, 'not_placed_here')
          document.placements = others
          return json({ removed: true })
        }),
      ),
    },
  ]
}

/**
 * Title and category can change without a version, but new text must name the updatedAt it was
 * based on. Without that check, a save would overwrite text that somebody else stored in between.
 */
function save(library: Library, document: StoredDocument, change: z.infer<typeof changeSchema>): Answer {
  const { title = document.title, category = document.category, contentMarkdown, expectedUpdatedAt } = change
  if (contentMarkdown !== undefined) {
    if (expectedUpdatedAt !== document.updatedAt) return refuse(409, 'version_conflict')
    // The limit counts UTF-8 bytes, not characters: “é” takes two.
    if (Buffer.byteLength(contentMarkdown) > CORTEX_DOC_CONTENT_MAX_BYTES) return refuse(413, 'too_large')
  }
  // An emptied category becomes null, whereas an empty text is kept as the new text, because `??`
  // gives way only to null and undefined.
  library.change(document, { title, category: category || null, markdown: contentMarkdown ?? document.markdown })
  // updatedAt is read after the change, since the next save of text has to send the value that the
  // document holds by then.
  return json({ document: { title, updatedAt: document.updatedAt } })
}

function move(
  library: Library,
  document: StoredDocument,
  request: ProductRequest & { readonly body: z.infer<typeof moveSchema> },
): Answer {
  const { toFolderId, expectedFolderId, confirmVisibilityChange } = request.body
  const target = library.folderFor(request, toFolderId)
  if (!target) return refuse(404, 'not_found')
  if (!canAddTo(request, target)) return refuse(403, 'read_only')
  // The client knows the folder as the placementFolderId from documentAnswer, so the stored id
  // goes through the same mapping before the two are compared.
  if (expectedFolderId !== publicFolderId(library.folders.get(document.folderId))) {
    return refuse(409, 'moved_meanwhile', { userMessage: 'Somebody has moved this document in the meantime.' })
  }
  const targetPath = library.ancestry(target.id)
  // Looks for a restricted folder that the document would leave. A move from A/B to A/C with only
  // A restricted finds none, as A is on both paths. includes compares objects by identity, so both
  // paths must hold the library's own folder objects.
  const left = library.ancestry(document.folderId).find((folder) => folder.restrictedTo && !targetPath.includes(folder))
  // The first try is refused with the reason, and the client can repeat it with
  // confirmVisibilityChange set.
  if (left && !confirmVisibilityChange) {
    const userMessage = `“${left.name}” is shared only with specific people. In “${target.name}”, more people can read this document.`
    return refuse(409, 'visibility_widens', { userMessage })
  }
  document.folderId = target.id
  // A placement in the target would now list the document a second time in its own folder.
  document.placements = document.placements.filter(({ folderId }) => folderId !== target.id)
  return json({ moved: true })
}
