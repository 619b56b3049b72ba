/*
 * Serves the document reader with files and renderings fetched through the main process.
 * viewerRead turns a request into a route, streams it, and maps each outcome to an answer shaped
 * like an HTTP response, with a JSON body for errors. Successful bodies pass through answerWith,
 * which reads them whole, checks a video's address and swaps slide picture addresses for the
 * pictures themselves.
 */
import { z } from 'zod'
import type { ViewerAnswer, ViewerRequest } from '../../../bridge/cortex/cortex-web-requests'
import { parseJson } from '../../../bridge/parse-json'
import type { Requests } from '../../backend/api/create-calls-requests'
import type { Fetch } from '../../backend/api/create-net-fetch'
import { isUnknownRoute } from '../../backend/api/refusals'
import { errorWithoutLinks } from '../../backend/error-message'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import { dataAddress } from '../../backend/pictures/create-picture-cache'
import { imageType, readPublicPicture } from '../../backend/pictures/read-public-picture'
import { documentRoute } from '../cortex-addresses'
import {
  CORTEX_DOWNLOAD_MAX_BYTES,
  discard,
  type FileRoute,
  isRedirect,
  readStreamed,
  type Stream,
  type Streamed,
  streamDocument,
} from './stream-document'

const READ_TIMEOUT_MS = 5 * 60_000
/**
 * 4,194,304 bytes, applied to each slide picture separately and not to the whole reply.
 */
const SLIDE_PICTURE_MAX_BYTES = 4 * 1_048_576
/**
 * Accepts first labels such as "lh3" or "lh7-us". The anchors matter: without them, a longer host
 * that merely contains this one would pass.
 */
const GOOGLE_PICTURE_HOST = /^lh\d+(?:-[a-z]+)?\.googleusercontent\.com$/
const DOCUMENT_ID = /^[A-Za-z0-9-]{1,128}$/

const OPENS_ON_WEB = 'This file opens on Vemra on the web.'
const TOO_LARGE = 'This file is too large to show in the app. Open it on Vemra on the web.'

const videoAnswer = z.object({ url: z.string() })
/**
 * The loose object keeps fields not named here, so withPictures can send them on unchanged. A
 * reply without "failed" counts as an empty list.
 */
const picturesAnswer = z.looseObject({
  thumbnails: z.record(z.string(), z.string()),
  failed: z.array(z.string()).default([]),
})

type Deps = {
  readonly requests: Requests
  readonly stream: Stream | null
  readonly fetch: Fetch
  readonly isStorageAddress: IsStorageAddress
  readonly log: Log
}

/** Reads a document's file, or a rendering of it, for the document reader. Every outcome is an answer. */
export function createCortexViewer({ requests, stream, fetch, isStorageAddress, log }: Deps) {
  function refuse(what: ViewerRequest['what'], status: number, code: string | null) {
    log.warn('cortex.viewer_refused', { what, status, code })
  }

  async function answerWith(streamed: Streamed, what: ViewerRequest['what']): Promise<ViewerAnswer> {
    const { status, headers } = streamed
    let bytes: Uint8Array<ArrayBuffer> | null
    try {
      bytes = await readStreamed(streamed, CORTEX_DOWNLOAD_MAX_BYTES)
    } catch (error) {
      log.warn('cortex.viewer_failed', { what, error: errorWithoutLinks(error) })
      return { kind: 'unreachable' }
    }
    // Null means the body went over the limit. The page gets a 413 with a message it can show, in
    // the same form as a refusal from the service.
    if (!bytes) {
      refuse(what, 413, 'too_large')
      return jsonAnswer(413, { error: 'too_large', message: TOO_LARGE })
    }
    // A 200 must hold a storage address, and only the url field is passed on. Any other status
    // falls through and is answered with its body as it came.
    if (what === 'source-url' && status === 200) {
      const url = readJson(videoAnswer, bytes)?.url
      if (url && isStorageAddress(url)) return jsonAnswer(200, { url })
      refuse(what, 200, 'not_storage')
      return jsonAnswer(502, { error: 'not_storage' })
    }
    const body = what === 'slide-pictures' ? await withPictures(bytes) : bytes
    // A header that is missing or has other characters, or more than 128, yields null instead of a
    // doubtful ID.
    const documentId = DOCUMENT_ID.exec(headers.get('x-cortex-document-id') ?? '')?.[0] ?? null
    return { kind: 'answer', status, contentType: headers.get('content-type'), documentId, body }
  }

  /** Pages load no outside picture, so each address is replaced by the picture itself. */
  async function withPictures(bytes: Uint8Array<ArrayBuffer>) {
    const reply = readJson(picturesAnswer, bytes)
    // A body that doesn't fit the schema goes to the page untouched.
    if (!reply) return bytes
    const slides = await Promise.all(
      Object.entries(reply.thumbnails).map(async ([id, address]) => [id, await slidePicture(address)] as const),
    )
    // If slide a loads, b doesn't, and the reply already listed c as failed, the page gets
    // thumbnails with only a, and failed as c, b. The set below keeps an ID that is in both lists
    // from appearing twice.
    const missing = slides.flatMap(([id, picture]) => (picture === null ? id : []))
    const thumbnails = Object.fromEntries(slides.filter(([, picture]) => picture !== null))
    return jsonBytes({ ...reply, thumbnails, failed: [...new Set([...reply.failed, ...missing])] })
  }

  // Null stands for every way a picture can fail, so one bad slide doesn't spoil the others, which
  // load at the same time.
  async function slidePicture(address: string): Promise<string | null> {
    if (!isGooglePictureAddress(address)) return null
    const read = await readPublicPicture(address, SLIDE_PICTURE_MAX_BYTES, {
      fetch,
      onUnreachable: (error) => log.warn('cortex.slide_picture_unreadable', { error: errorWithoutLinks(error) }),
    })
    if (read.kind !== 'ok') return null
    const type = imageType(read.contentType)
    return type && dataAddress(type, read.bytes)
  }

  return {
    async viewerRead(call: ViewerRequest): Promise<ViewerAnswer> {
      if (!stream) return { kind: 'unreachable' }
      const answer = await streamDocument(stream, requests, pathOf(call), READ_TIMEOUT_MS)
      switch (answer.kind) {
        case 'signed-out':
          return jsonAnswer(401, { error: 'unauthenticated', message: 'Session expired.' })
        case 'unreachable':
        case 'cancelled':
          return { kind: 'unreachable' }
        case 'refused':
          // Tested before the refusal is logged, so a service that lacks the route gives
          // 'needs-newer' and no warning.
          if (isUnknownRoute(answer)) return { kind: 'needs-newer' }
          refuse(call.what, answer.status, answer.code)
          // The service's own body is preferred. Without one, the page still gets an error field,
          // from the code or the word 'refused'.
          return jsonAnswer(answer.status, answer.body ?? { error: answer.code ?? 'refused' })
        case 'ok':
          if (!isRedirect(answer)) return answerWith(answer, call.what)
          // A redirect is not followed here. Its body is let go, and the page is told that the
          // file opens on the web.
          await discard(answer)
          refuse(call.what, answer.status, 'redirect')
          return jsonAnswer(415, { error: 'unsupported', message: OPENS_ON_WEB })
      }
    },
  }
}

function pathOf(call: ViewerRequest): FileRoute {
  const route = documentRoute(call.slug)
  switch (call.what) {
    case 'export-pdf':
      return { path: `${route}/export/pdf` }
    case 'export-sheet':
      // No tab and tab 1 make the same request, without a query; tab 3 sends tab=3.
      return { path: `${route}/export/sheet`, query: call.tab === null || call.tab === 1 ? {} : { tab: `${call.tab}` } }
    case 'slide-pictures':
      return { path: `${route}/slides/thumbnails`, query: { ids: call.slideIds.join(',') } }
    // The remaining kinds double as the last part of the path, so a new kind lands here unless it
    // gets its own case.
    default:
      return { path: `${route}/${call.what}` }
  }
}

export function isGooglePictureAddress(address: string): boolean {
  // new URL throws on text it can't parse, so this test has to come first.
  if (!URL.canParse(address)) return false
  // host includes a port that isn't the default, so such an address fails the pattern. Addresses
  // that carry a user name or password are turned down as well.
  const { protocol, host, username, password } = new URL(address)
  return protocol === 'https:' && GOOGLE_PICTURE_HOST.test(host) && !username && !password
}

/**
 * Gives undefined when the schema doesn't match, and callers treat that as an unusable reply.
 */
function readJson<Reply>(schema: z.ZodType<Reply>, bytes: Uint8Array): Reply | undefined {
  return schema.safeParse(parseJson(new TextDecoder().decode(bytes))).data
}

const jsonBytes = (value: unknown) => new TextEncoder().encode(JSON.stringify(value))

/**
 * For answers made up here, which is why they carry no document ID.
 */
function jsonAnswer(status: number, body: unknown): ViewerAnswer {
  return { kind: 'answer', status, contentType: 'application/json', documentId: null, body: jsonBytes(body) }
}
