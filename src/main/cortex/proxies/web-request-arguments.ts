/*
 * Checks the arguments of calls from the document's page before a proxy builds an address from
 * them. Small schemas for single fields are combined into one tuple per call. Where one field
 * decides what another may be, a refinement on the whole object compares them. The known routes
 * and actions come from the proxies' own tables, so a new row there is accepted here without a
 * change.
 */
import { z } from 'zod'
import { BRAND_KIT_BUCKET } from '../../../bridge/cortex/brand-kit-upload'
import { CORTEX_SLUG_PATTERN } from '../../../bridge/cortex/cortex-limits'
import { CORTEX_PICTURE_FILE } from '../../../bridge/cortex/cortex-picture'
import {
  CORTEX_SHEET_TAB_MAX,
  CORTEX_SLIDE_PICTURES_MAX,
  PANE_METHODS,
  type PaneRoute,
  SLIDE_ID,
  type WidgetAction,
} from '../../../bridge/cortex/cortex-web-requests'
import { isLowerCaseUuid } from '../../../bridge/is-uuid'
import { parseJson } from '../../../bridge/parse-json'
import type { ArgumentSchemas } from '../../backend/argument-schemas'
import { BRAND_KIT_PATH, fitsPaneRoute, isPaneRoute } from './create-cortex-panes'
import { fitsWidgetRoute, isWidgetAction } from './create-document-proxies'

// Nearly all of these become segments of an address, so only well-formed ones get through.
const slug = z.string().regex(CORTEX_SLUG_PATTERN)
/**
 * Takes any version of UUID, in upper or lower case. Widget ids below are held to lower case.
 */
const id = z.guid()
const bytes = z.instanceof(Uint8Array)
/**
 * Only checked here, and still text afterwards. `relay` parses it without a catch and depends on
 * this check. Null means no body.
 */
const body = z.string().refine(isJson, 'Not JSON').nullable()

/**
 * `what` decides which other fields belong to the call. Tabs count from 1, and null is allowed in
 * place of a number.
 */
const viewerCall = z.union([
  z.object({ slug, what: z.enum(['source', 'source-url', 'export-pdf', 'slides']) }),
  z.object({ slug, what: z.literal('export-sheet'), tab: z.int().min(1).max(CORTEX_SHEET_TAB_MAX).nullable() }),
  z.object({
    slug,
    what: z.literal('slide-pictures'),
    slideIds: z.string().regex(SLIDE_ID).array().min(1).max(CORTEX_SLIDE_PICTURES_MAX),
  }),
])
const workspaceId = z.string().max(200)
/**
 * The id may be any string at this point, because its form depends on the route. `fitsPaneRoute`
 * settles that once the fields have passed.
 */
const paneCall = z.object({
  workspaceId: workspaceId.optional(),
  route: z.custom<PaneRoute>(isPaneRoute),
  method: z.enum(PANE_METHODS),
  id: z.string().nullable(),
  body,
})
const widgetId = z.string().refine(isLowerCaseUuid).nullable()
const sharingCall = z.object({
  target: z.union([z.object({ slug }), z.object({ folderId: id })]),
  method: z.enum(['GET', 'PUT', 'POST', 'DELETE']),
  person: id.nullable(),
  body,
})
/**
 * The bucket and the path become parts of the upload's address, so one is a fixed value and the
 * other has to match the whole pattern.
 */
const brandKitUpload = z.object({
  workspaceId,
  bucket: z.literal(BRAND_KIT_BUCKET),
  storagePath: z.string().regex(BRAND_KIT_PATH),
  token: z.string().min(1),
  mimeType: z.string().regex(/^[\w.+-]+\/[\w.+-]+$/),
  bytes,
})

/** What the document's page and the web parts in it ask for. */
export const WEB_REQUEST_ARGUMENTS = {
  picture: z.tuple([z.object({ documentId: id, file: z.string().regex(CORTEX_PICTURE_FILE) })]),
  addPicture: z.tuple([z.object({ documentId: id, bytes })]),
  viewerRead: z.tuple([viewerCall]),
  downloadOriginal: z.tuple([z.object({ slug })]),
  paneRequest: z.tuple([paneCall.refine(fitsPaneRoute)]),
  brandKitUpload: z.tuple([brandKitUpload]),
  widgetRequest: z.tuple([
    z.object({ slug, action: z.custom<WidgetAction>(isWidgetAction), widgetId, body }).refine(fitsWidgetRoute),
  ]),
  shareRequest: z.tuple([sharingCall.refine(({ method, person }) => (method === 'DELETE') === (person !== null))]),
  mirrorSync: z.tuple([z.object({ slug, body })]),
} satisfies Partial<ArgumentSchemas<'cortex'>>

/**
 * Compares with undefined and not for truth, so that the valid texts 'null', 'false' and '0' pass.
 */
function isJson(text: string): boolean {
  return parseJson(text) !== undefined
}
