/*
 * Reads the brand kit, adds sources to it and words the failures for people. A file and a link
 * both end in `intake`, which turns a failed request into an `Intake` that also says whether the
 * source may have been added after all. `readBrandKit` throws instead, except on a 403. Adding
 * takes its workspace from `beginWork` at the start and names it in each later request, so a
 * switch in between does not redirect it. `withAddedSource` places an added source in a list
 * already at hand.
 */
import { z } from 'zod'
import { BRAND_KIT_BUCKET, type BrandKitUpload } from '../../../bridge/cortex/brand-kit-upload'
import { errorName } from '../../../bridge/error-name'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { holdUntilSent } from '../../../renderer/shared/unsent/unsent-work'
import { describeWriteFailure, mayHaveLanded, reportFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure, serverMessageFrom, userMessageFrom } from '../../runtime/failures/request-failure'
import { sendJson } from '../../runtime/relay/request-ok'
import { type BrandKitSource, brandKitVersionSchema, sourceRowSchema } from './record/brand-kit-facts'
import { brandKitFileRejection, resolveBrandKitMime } from './record/brand-kit-files'

export const BRAND_KIT_PATH = '/api/cortex/brand-kit'
const BRAND_KIT_READ_MALFORMED = "The brand kit couldn't be read."
const BRAND_KIT_UPLOAD_FAILED = 'The file couldn’t be uploaded.'
const BRAND_KIT_LINK_FAILED = "The link couldn't be added. Check it and try again."
const MAYBE_DONE = 'No answer came, so this may or may not have gone through. Check your connection.'

const brandKitSchema = z.object({
  canManage: z.boolean(),
  sources: sourceRowSchema.array(),
  activeKit: brandKitVersionSchema.nullable(),
  latestKit: brandKitVersionSchema.nullable(),
})
const signedUploadSchema = z.object({ token: z.string(), storagePath: z.string() })

/**
 * `readBrandKit` hands out this same object for each 403, so it must not be changed in place.
 */
export const EMPTY_BRAND_KIT: z.infer<typeof brandKitSchema> = {
  canManage: false,
  sources: [],
  activeKit: null,
  latestKit: null,
}

export type Intake =
  | { readonly status: 'added'; readonly source: BrandKitSource }
  /** Without an answer it may have been added. Only a read can show that. */
  | { readonly status: 'failed'; readonly message: string; readonly mayBeDone: boolean }

/** Somebody without access gets an empty kit. */
export async function readBrandKit(workspaceId?: string) {
  const response = await sendJson('GET', BRAND_KIT_PATH, undefined, workspaceId)
  // Has to come before the check of `ok`, which a 403 would fail as well.
  if (response.status === 403) return EMPTY_BRAND_KIT
  if (!response.ok) throw new Error(`brand kit read failed with ${response.status}`)
  const kit = brandKitSchema.safeParse(await response.json())
  if (!kit.success) throw new Error(BRAND_KIT_READ_MALFORMED)
  return kit.data
}

/** Asks for a signed upload, hands the bytes to main, and registers the stored file as a source. */
export async function addFile(file: File): Promise<Intake> {
  const rejection = brandKitFileRejection(file)
  // Nothing has been sent at this point, so it cannot have been added.
  if (rejection) return { status: 'failed', message: rejection, mayBeDone: false }
  const { workspaceId, isOver } = beginWork() // All three requests go where the file was added.
  const about = { fileName: file.name, mimeType: resolveBrandKitMime(file), sizeBytes: file.size }
  return intake(BRAND_KIT_UPLOAD_FAILED, async () => {
    const signing = await sendJson('POST', `${BRAND_KIT_PATH}/sources/upload-url`, about, workspaceId).catch(() => {
      throw new Error('upload failed') // Nothing has been added yet, whether or not this arrived.
    })
    // Keeps the status and the body, from which `messageFromResponse` can take the server's
    // reason.
    if (!signing.ok) throw await RequestFailure.fromResponse(signing)
    const signed = signedUploadSchema.parse(await signing.json())
    // `isOver` is asked before the upload, so that no bytes leave for work that is over, and again
    // after it, since the work may end while the bytes are under way. In both cases no source is
    // registered.
    const isStored = !isOver() && (await uploadToSignedUrl(file, { ...signed, workspaceId, mimeType: about.mimeType }))
    if (!isStored || isOver()) throw new Error('upload failed')
    // This is the request that adds the source. Its errors pass through unchanged, so that
    // `mayHaveLanded` can judge them.
    return sendJson('POST', `${BRAND_KIT_PATH}/sources`, { storagePath: signed.storagePath, ...about }, workspaceId)
  })
}

export function addLinkSource(url: string): Promise<Intake> {
  const { workspaceId } = beginWork()
  return intake(BRAND_KIT_LINK_FAILED, () => sendJson('POST', `${BRAND_KIT_PATH}/sources/link`, { url }, workspaceId))
}

async function intake(fallback: string, register: () => Promise<Response>): Promise<Intake> {
  try {
    // For a file, the held promise covers the whole chain of signing, upload and registration.
    const response = await holdUntilSent(register())
    // Only a 201 counts as added. Even a 200 is treated as a failure.
    if (response.status !== 201) throw await RequestFailure.fromResponse(response)
    return { status: 'added', source: sourceRowSchema.parse(await response.json()) }
  } catch (error) {
    reportFailure(error, { context: 'cortex.brand_kit.add_source' })
    const mayBeDone = mayHaveLanded(error)
    return { status: 'failed', message: mayBeDone ? MAYBE_DONE : messageFromResponse(error, fallback), mayBeDone }
  }
}

/** A refusal says what is wrong with the file or the link. What a failing server says is for the log. */
function messageFromResponse(failure: unknown, fallback: string): string {
  if (!(failure instanceof RequestFailure)) return fallback
  // A 422 with the message "Not a deck." shows that message, while a 500 with "stack trace" gives
  // the fallback. A user message goes first, whatever the status.
  const serverMessage = failure.status < 500 ? serverMessageFrom(failure.body) : null
  return userMessageFrom(failure.body) ?? serverMessage ?? fallback
}

/**
 * Resolves to false on an error and on any answer but `uploaded`. `addFile` turns that into its
 * own failure.
 */
async function uploadToSignedUrl(file: File, upload: Omit<BrandKitUpload, 'bucket' | 'bytes'>) {
  try {
    const bytes = new Uint8Array(await file.arrayBuffer())
    return (await vemra.cortex.brandKitUpload({ bucket: BRAND_KIT_BUCKET, ...upload, bytes })) === 'uploaded'
  } catch (error) {
    console.warn('cortex.brand_kit_upload_failed', errorName(error))
    return false
  }
}

export function writeFailureText(headline: string, error: unknown): string {
  return describeWriteFailure(headline, MAYBE_DONE, error, { context: 'cortex.brand_kit.write' })
}

/** A source that is added again moves to the end. With the same content, it keeps what was found in it before. */
export function withAddedSource(sources: readonly BrandKitSource[], added: BrandKitSource): BrandKitSource[] {
  // Both must match. A source with revision `r1` that is added again as `r1` keeps its notes, but
  // as `r2` it comes with its own. The given list is left unchanged.
  const same = sources.find(({ id, revision }) => id === added.id && revision === added.revision)
  const kept = same ? { ...added, extractionError: same.extractionError, notes: same.notes } : added
  return [...sources.filter(({ id }) => id !== added.id), kept]
}
