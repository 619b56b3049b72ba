/*
 * Carries requests from the platform's routing to a tus server and back: each one is rebuilt as a
 * web Request, handled, and its reply returned as a status with headers. The server's hooks tie an
 * upload to a clip through the grant in the x-signature header. Creating an upload records its id
 * and size on the clip, and later requests must name that id.
 */
import { mkdirSync } from 'node:fs'
import { SIGNED_RESUMABLE_PATH } from '../../../src/main/clips/sharing/create-clip-tus'
import { empty, type Method, type Route } from '../route'
import { defineStore, type PlatformState } from '../state'
import { clipStore, objectNameOf } from './clip-store'

const TUS_HEADERS = [
  'tus-resumable',
  'x-signature',
  'upload-length',
  'upload-metadata',
  'upload-offset',
  'content-type',
]

/** The storage's resumable uploads, served by the reference implementation of the tus protocol. */
export function uploadRoutes(state: PlatformState): Route[] {
  const route = (method: Method, path: string): Route => ({
    method,
    path,
    async answer({ params: { uploadId }, headers, bytes }) {
      // Counted before the tus server decides, so the bytes of refused requests are included.
      clipStore(state).receivedBytes += bytes.length
      // A Request needs an absolute address, hence the backend's URL in front. The creating path
      // has no placeholder and stays as it is.
      const request = new Request(state.backendUrl + path.replace(':uploadId', uploadId ?? ''), {
        method,
        headers: TUS_HEADERS.flatMap((name): [string, string][] => (headers[name] ? [[name, `${headers[name]}`]] : [])),
        body: method === 'PATCH' ? new Uint8Array(bytes) : null,
      })
      const reply = await (await tusServer(state)).handleWeb(request)
      reply.headers.delete('content-length') // The reply's text is left out.
      return empty(reply.status, Object.fromEntries(reply.headers))
    },
  })
  const uploadPath = `${SIGNED_RESUMABLE_PATH}/:uploadId`
  return [route('POST', SIGNED_RESUMABLE_PATH), route('HEAD', uploadPath), route('PATCH', uploadPath)]
}

/** Imported on first use: most starts of the platform upload nothing. */
const tusServer = defineStore(async (state) => {
  const [{ Server }, { FileStore }] = await Promise.all([import('@tus/server'), import('@tus/file-store')])
  const store = clipStore(state)
  mkdirSync(store.uploadsFolder, { recursive: true })

  function grantedClip({ headers }: Request) {
    const clip = store.grantedClip(headers.get('x-signature'))
    if (!clip) throw refusal(400, 'The signature is invalid or has expired')
    return clip
  }

  return new Server({
    path: SIGNED_RESUMABLE_PATH,
    relativeLocation: true, // It would answer with an http address otherwise.
    datastore: new FileStore({ directory: store.uploadsFolder }),
    async onIncomingRequest(request, uploadId) {
      const clip = grantedClip(request)
      // A POST has no upload id to compare yet. Once a clip gets a second upload, requests for the
      // first one end here.
      if (request.method !== 'POST' && clip.upload?.id !== uploadId) throw refusal(404, 'No such upload')
    },
    async onUploadCreate(request, { id, size = 0, metadata }) {
      const clip = grantedClip(request)
      if (metadata?.objectName !== objectNameOf(clip)) throw refusal(400, 'The signature is for another object')
      // The former upload goes first, because after the next line `clip.upload` names the new one.
      store.dropUpload(clip)
      clip.upload = { id, size }
      return {}
    },
  })
})

function refusal(status: number, text: string) {
  // The tus server builds its error reply from the `status_code` and `body` of what a hook throws.
  return Object.assign(new Error(text), { status_code: status, body: text })
}
