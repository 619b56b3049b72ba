/*
 * Reads and adds the pictures inside documents. A read asks the service where the picture lies,
 * then has the shared picture cache fetch it from there. An addition is checked for size and type
 * before anything is sent, and the address that comes back is checked before the page gets it.
 * Both lower-case the document's ID first, so request paths, cache keys and comparisons agree.
 */
import { z } from 'zod'
import { CORTEX_PICTURE_MAX_BYTES, type CortexPictureRef, cortexPictureOf } from '../../../bridge/cortex/cortex-picture'
import type { ServiceAnswer } from '../../../bridge/service-answer'
import type { Refused } from '../../backend/api/api-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import { isUnknownRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import type { TaskPictures } from '../../backend/pictures/create-task-pictures'
import { EXTENSIONS, pictureTypeOf } from '../../backend/pictures/picture-type-of'
import { BASE } from '../cortex-addresses'
import { sendChange } from '../send-change'

const PICTURES = `${BASE}/pictures`
const NO_PICTURE = { status: 'ok', picture: null } as const

const movedSchema = z.object({ location: z.string() })
const pictureSentSchema = z.object({ src: z.string() })

type PictureAnswer = ServiceAnswer<{ readonly picture: string | null }> | { readonly status: 'needs-newer' }
type Deps = { readonly requests: Requests; readonly pictures: TaskPictures; readonly log: Log }

/** The pictures that were pasted into documents. Pages get them as data addresses, and never see a signed one. */
export function createCortexPictures({ requests, pictures, log }: Deps) {
  return {
    async picture({ documentId, file }: CortexPictureRef): Promise<PictureAnswer> {
      const owner = documentId.toLowerCase()
      const path = `${PICTURES}/${owner}/${encodeURIComponent(file)}`
      // The redirect is wanted as an answer, not followed: its location is read from the body
      // below and goes to the cache.
      const asked = await requests.ask({ method: 'GET', path, redirect: 'answer' })
      if (!asked) return { status: 'not-configured' }
      const { answer } = asked
      if (answer.kind !== 'ok') return requests.refusal('cortex-picture', answer, asked, readRefusal) ?? NO_PICTURE
      const { location } = requests.read('cortex-picture', movedSchema, answer.status, answer.body)
      // The key is built from the document and file, not from the location, so a picture is found
      // again even when its address differs next time.
      const id = `cortex:${owner}/${file}`
      const picture = await pictures.get({ id, url: location })
      // The cache lets go of a passing failure. The page would keep an "ok" for good.
      if (picture === null && !pictures.has(id)) return { status: 'unavailable', retryAfterMs: null }
      return { status: 'ok', picture }
    },

    async addPicture({ documentId, bytes }: { readonly documentId: string; readonly bytes: Uint8Array<ArrayBuffer> }) {
      // A picture of exactly the maximum size still passes.
      if (bytes.byteLength > CORTEX_PICTURE_MAX_BYTES) return { status: 'too-large' } as const
      // The type is judged from the bytes themselves, and it also decides the extension of the
      // uploaded name.
      const type = pictureTypeOf(bytes)
      if (!type) return { status: 'not-a-picture' } as const
      const owner = documentId.toLowerCase()
      const form = new FormData()
      form.set('file', new Blob([bytes], { type }), `pasted.${EXTENSIONS[type]}`)
      form.set('surface', 'cortex-document')
      form.set('ownerId', owner)
      const answer = await sendChange(requests, {
        route: 'cortex-picture-add',
        request: { method: 'POST', path: `${PICTURES}/${owner}`, form },
        reply: pictureSentSchema,
        own: addRefusal,
      })
      if (answer.status !== 'ok') return answer
      const { src } = answer.reply
      // An address that can't be parsed gives undefined here, so it is refused just like one that
      // belongs to another document. The comparison relies on owner being in lower case.
      if (cortexPictureOf(src)?.documentId !== owner) {
        log.warn('cortex.picture_unexpected_address')
        return { status: 'refused', message: null } as const
      }
      log.info('cortex.picture_added')
      return { status: 'ok', src } as const
    },
  }
}

/** A picture that is missing or forbidden is simply not shown. */
function readRefusal(refused: Refused): PictureAnswer | null {
  // Has to come before the status test: an unknown route that answers 404 would otherwise pass for
  // a missing picture.
  if (isUnknownRoute(refused)) return { status: 'needs-newer' }
  return refused.status === 404 || refused.status === 403 ? NO_PICTURE : null
}

/**
 * Gives the service's own limits the same answers as the local checks, so a page handles one set.
 * Null leaves the refusal to sendChange.
 */
function addRefusal({ status }: Refused) {
  if (status === 413) return { status: 'too-large' } as const
  return status === 415 ? ({ status: 'not-a-picture' } as const) : null
}
