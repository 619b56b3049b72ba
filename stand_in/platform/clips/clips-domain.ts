/*
 * Shares recorded clips: it exports a Domain made of routes, a terminal command and a start
 * option. A clip is created as 'uploading' together with an upload grant, its bytes arrive through
 * the backend routes, and completing it compares the stored size with the announced one to settle
 * on 'ready' or 'failed'. The public link routes serve a clip only while it is 'ready'. Routes and
 * command reach the clips through `clipStore(state)`, so a typed event can change a clip between
 * two requests of a client.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { CLIP_SOURCE_KINDS, CLIP_TITLE_MAX } from '../../../src/bridge/clips/clip'
import type { Command, Domain } from '../domain'
import { type Answer, empty, file, json, type ProductRoute, page, type Route, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { clipStore, type SharedClip } from './clip-store'
import { uploadRoutes } from './upload-routes'

const CLIPS = '/api/desktop/clips'

const clipFacts = z.object({
  title: z.string().min(1).max(CLIP_TITLE_MAX),
  durationMs: z.number().nonnegative().nullable(),
  sizeBytes: z.int().positive(),
  mimeType: z.enum(['video/mp4', 'video/webm']),
  source: z.enum(CLIP_SOURCE_KINDS).nullable(),
  recordedAt: z.iso.datetime(),
  width: z.number().nullable(),
  height: z.number().nullable(),
})

const clipsCommand: Command = {
  usage: 'clips <event>',
  help: 'sharing goes on or off; upload grants expire; unfinished uploads vanish or fail',
  run([event], state) {
    const store = clipStore(state)
    const unfinished = store.all().filter(({ status }) => status === 'uploading')
    // Switching sharing off stops the GET and the POST on the clips path. The routes under a
    // clip's id don't look at this flag, so clips that already exist can still be uploaded,
    // completed and deleted.
    if (event === 'on' || event === 'off') store.isSharingOn = event === 'on'
    else if (event === 'expire') store.expireGrants()
    else if (event === 'vanish') for (const clip of unfinished) store.dropUpload(clip)
    else if (event === 'fail') for (const clip of unfinished) clip.status = 'failed'
    else return null
    return `Clips: ${event}`
  },
}

export const clipsDomain = {
  productRoutes: sharingRoutes,
  publicRoutes: linkRoutes,
  backendRoutes: uploadRoutes,
  commands: [clipsCommand],
  options: { clipPieceKb: 'the size of the pieces in which clips are uploaded' },
} satisfies Domain

function sharingRoutes(state: PlatformState): ProductRoute[] {
  const store = () => clipStore(state)

  // Wraps an answer so that it runs only for the clip's creator, within the clip's workspace.
  // Another workspace's clip gives the same 404 as an unknown id, while a colleague in the right
  // workspace gets a 403.
  function ownClip(answer: (clip: SharedClip) => Answer): ProductRoute['answer'] {
    return ({ params, person, workspace }) => {
      const clip = store().find(params.clipId)
      // A clip that isn't found has an undefined workspace id here, which never equals a real one,
      // so this comparison covers both cases and `clip` is defined below it.
      if (clip?.workspaceId !== workspace.id) return refuse(404, 'not_found')
      return clip.creatorId === person.id ? answer(clip) : refuse(403, 'not_clip_creator')
    }
  }

  return [
    {
      method: 'GET',
      path: CLIPS,
      answer: () => (store().isSharingOn ? json({ sharing: true }) : refuse(404, 'not_found')),
    },
    {
      method: 'POST',
      path: CLIPS,
      answer: withBody(clipFacts, ({ body, person, workspace }) => {
        if (!store().isSharingOn) return refuse(404, 'not_found')
        const owners = { workspaceId: workspace.id, creatorId: person.id }
        const clip: SharedClip = { ...body, ...owners, id: randomUUID(), status: 'uploading', upload: null }
        store().add(clip)
        return json({ clipId: clip.id, upload: store().issueGrant(clip) }, 201)
      }),
    },
    {
      method: 'POST',
      path: `${CLIPS}/:clipId/upload`,
      answer: ownClip((clip) => {
        if (clip.status === 'failed') return refuse(409, 'clip_failed')
        // A null upload tells the client that no bytes are left to send. Otherwise it gets a new
        // grant, for instance after `clips expire`.
        return json({ upload: store().isWhole(clip) ? null : store().issueGrant(clip) })
      }),
    },
    {
      method: 'POST',
      path: `${CLIPS}/:clipId/complete`,
      answer: ownClip((clip) => {
        if (clip.status === 'failed') return refuse(409, 'clip_failed')
        // This has to come before the sizes are compared: a partial upload would fail that
        // comparison and turn the clip 'failed', a status that this route and the upload route
        // both refuse from then on.
        if (!store().isWhole(clip)) return refuse(409, 'upload_incomplete')
        // With 1000 bytes announced and a whole upload of 900, the clip becomes 'failed' and the
        // answer is 409.
        clip.status = store().storedSize(clip) === clip.sizeBytes ? 'ready' : 'failed'
        return clip.status === 'ready' ? empty(204) : refuse(409, 'upload_mismatch')
      }),
    },
    {
      method: 'DELETE',
      path: `${CLIPS}/:clipId`,
      answer: ownClip((clip) => {
        store().remove(clip)
        return json({ deleted: true })
      }),
    },
  ]
}

/** The page behind a clip's link, which anybody may open. */
function linkRoutes(state: PlatformState): Route[] {
  const route = (path: string, answer: (clip: SharedClip) => Answer): Route => ({
    method: 'GET',
    path,
    answer({ params }) {
      const clip = clipStore(state).find(params.clipId)
      // Unknown, unfinished and failed clips all get one page. The status stands after the spread
      // so that it replaces the page's own.
      return clip?.status === 'ready' ? answer(clip) : { ...page('This clip isn’t available'), status: 404 }
    },
  })
  return [
    route('/clips/:clipId', ({ id, title }) => page(title, `<video controls src="/clips/${id}/video"></video>`)),
    route('/clips/:clipId/video', (clip) => file(clipStore(state).bytesOf(clip), clip.mimeType)),
  ]
}
