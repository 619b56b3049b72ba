/*
 * Zod schemas for the arguments of the knowledge base's calls, keyed by call name, as tuples with
 * one entry per argument. Shared pieces at the top are reused and extended below, so tightening
 * one changes several calls at once. Keys that an object schema doesn't name are left out of the
 * parsed result.
 */
import { z } from 'zod'
import {
  CORTEX_CATEGORY_MAX_LENGTH,
  CORTEX_FOLDER_NAME_MAX_LENGTH,
  CORTEX_LINK_MAX_LENGTH,
  CORTEX_SLUG_PATTERN,
  CORTEX_TITLE_MAX_LENGTH,
} from '../../bridge/cortex/cortex-limits'
import { type ArgumentSchemas, idArgument } from '../backend/argument-schemas'
import { WEB_REQUEST_ARGUMENTS } from './proxies/web-request-arguments'

// Slugs and ids become segments of a route. URL-encoding leaves ".." as it is, so only well-formed ones get through.
const slug = z.string().regex(CORTEX_SLUG_PATTERN)
/**
 * One to 200 letters, digits, underscores or hyphens. Neither ".." nor "a/b" matches.
 */
const id = z.string().regex(/^[\w-]{1,200}$/)

const document = z.object({ slug, documentId: id })
/**
 * The first branch that fits wins, so a place with both a valid `folderId` and an `agencyClientId`
 * keeps only the folder. `agencyClientId` may be null but not left out.
 */
const place = z.union([z.object({ folderId: id }), z.object({ agencyClientId: id.nullable() })])
/**
 * Here the client id can't be null. At most one of the two keys survives parsing, and
 * `removeFromPlace` tells the kinds apart by whether `placementId` is there.
 */
const copyPlace = z.union([z.object({ placementId: id }), z.object({ agencyClientId: id })])
const folderName = z.string().min(1).max(CORTEX_FOLDER_NAME_MAX_LENGTH)
/**
 * The type may be an empty string and the bytes may be empty. `uploadFile` has a status of its own
 * for an empty file.
 */
const file = z.object({ name: z.string().min(1), type: z.string(), bytes: z.instanceof(Uint8Array) })

const workspaceId = z.string().max(200)

export const CORTEX_ARGUMENTS = {
  document: z.tuple([slug]),

  editorRequest: z.tuple([
    z.discriminatedUnion('method', [
      z.object({ method: z.literal('GET'), slug, workspaceId: idArgument.optional() }),
      document.extend({
        method: z.literal('PATCH'),
        save: z.record(z.string(), z.unknown()),
        workspaceId: idArgument.optional(),
      }),
    ]),
  ]),
  rename: z.tuple([document.extend({ title: z.string().min(1).max(CORTEX_TITLE_MAX_LENGTH) })]),
  setCategory: z.tuple([document.extend({ category: z.string().max(CORTEX_CATEGORY_MAX_LENGTH) })]),
  delete: z.tuple([document]),

  createDocument: z.tuple([z.object({ place })]),
  createFolder: z.tuple([z.object({ place, name: folderName })]),
  renameFolder: z.tuple([z.object({ folderId: id, name: folderName })]),
  deleteFolder: z.tuple([z.object({ folderId: id })]),
  move: z.tuple([
    document.extend({ toFolderId: id, expectedFolderId: id.nullable(), confirmVisibilityChange: z.boolean() }),
  ]),

  duplicate: z.tuple([z.object({ slug })]),
  removeFromPlace: z.tuple([z.object({ slug, place: copyPlace })]),

  uploadFile: z.tuple([
    z.object({ place, file, workspaceId: workspaceId.optional(), uploadId: idArgument.optional() }),
  ]),
  noteUploads: z.tuple([
    z
      .object({ uploadId: idArgument, fileName: z.string().max(1_000), workspaceId })
      .array()
      .max(100),
  ]),
  uploadsEnded: z.tuple([idArgument.array().max(1_000)]),
  addLink: z.tuple([
    z.object({ place, url: z.string().max(CORTEX_LINK_MAX_LENGTH), privateImportAcknowledged: z.boolean() }),
  ]),

  ...WEB_REQUEST_ARGUMENTS,

  searchStart: z.tuple([z.object({ requestId: idArgument, body: z.object({ query: z.string() }) })]),
  searchCancel: z.tuple([idArgument]),
} satisfies ArgumentSchemas<'cortex'>
