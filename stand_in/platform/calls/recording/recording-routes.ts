/*
 * Issues expiring links to recordings and serves the recordings behind them. The number of rounds
 * and the kind travel in the file name of the link, so the route can build the recording from the
 * name alone, while the token only decides whether the link still works.
 */
import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { file, type Route, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { loopRecording, roundMsOf } from './loop-recording'

const RECORDINGS = '/storage/v1/object/sign/call-recordings'
const LINK_LIFE_MS = 3_600_000
/**
 * Read once while the module loads, so a missing file already fails the import. ROUND_MS below
 * needs the MP4 by then.
 */
const SHORT = { mp4: readShort('meeting.mp4'), m4a: readShort('voices.m4a') }
const CONTENT_TYPES = { mp4: 'video/mp4', m4a: 'audio/mp4' }
type Kind = keyof typeof SHORT

export const ROUND_MS = roundMsOf(SHORT.mp4)

/** Signed links to recordings, which expire after an hour. */
export const recordingLinks = defineStore(({ backendUrl, now }) => {
  const links = new Map<string, number>()
  return {
    issue(kind: Kind, durationMs: number) {
      const token = randomUUID()
      links.set(token, now() + LINK_LIFE_MS)
      // If a round took 60,000 ms, a call of 150,000 ms would get 3 rounds, and one of 20,000 ms
      // would round to 0 and be raised to 1.
      const rounds = Math.max(1, Math.round(durationMs / ROUND_MS))
      return { url: `${backendUrl}${RECORDINGS}/${rounds}.${kind}?token=${token}`, contentType: CONTENT_TYPES[kind] }
    },
    // A missing or unknown token counts as expiring at 0, so it fails like an expired one.
    isValid: (token: string | null) => (links.get(token ?? '') ?? 0) > now(),
    /** Expires every link issued so far. */
    expireAll: () => links.clear(),
  }
})

export function recordingRoutes(state: PlatformState): Route[] {
  /** The last recording built, since a player requests many ranges of it. */
  let playing: { readonly name: string; readonly recording: Buffer } | null = null
  return [
    {
      method: 'GET',
      path: `${RECORDINGS}/:name`,
      answer({ params: { name = '' }, query }) {
        if (!recordingLinks(state).isValid(query.get('token'))) return refuse(400, 'link_expired')
        const [rounds, kind] = name.split('.') as [string, Kind]
        if (playing?.name !== name) playing = { name, recording: loopRecording(SHORT[kind], Number(rounds)) }
        return file(playing.recording, CONTENT_TYPES[kind])
      },
    },
  ]
}

function readShort(name: string): Buffer {
  return readFileSync(join(import.meta.dirname, name))
}
