/*
 * Uploads one voice clip as a form and gives back the trimmed text, or a status that says why
 * there is none. `transcribe` asks up to three times while the backend is unavailable, and
 * `dictationRefusal` sorts the refusals that belong to this step before the shared rules see them.
 */
import { z } from 'zod'
import type { StartTimer } from '../../bridge/time/start-timer'
import type { Refused } from '../backend/api/api-answer'
import type { Log } from '../backend/logger'
import { outOfCredits } from '../backend/streams/agent-request'
import { type ChatRequests, unsupportedRoute } from './create-chat-requests'

const TRANSCRIBE_TIMEOUT_MS = 60_000
const LAST_REQUEST_AFTER_MS = 10_000
const CLIP_REFUSALS = new Map<string | null, 'empty' | 'unreadable' | 'unsupported' | 'too-large' | 'failed'>([
  ['audio_empty', 'empty'],
  ['audio_unreadable', 'unreadable'],
  ['audio_unsupported', 'unsupported'],
  ['audio_too_large', 'too-large'],
  ['transcription_failed', 'failed'],
])

const retryWait = z.object({ retryAfterSeconds: z.number().nonnegative() })

type Clip = { readonly audio: Uint8Array; readonly mimeType: string; readonly durationMs: number | null }

type Deps = { readonly api: ChatRequests; readonly startTimer: StartTimer; readonly log: Log }

/** Turns a voice clip into text for the composer. */
export function createChatDictation({ api, startTimer, log }: Deps) {
  async function transcribe({ audio, mimeType, durationMs }: Clip) {
    const form = new FormData()
    // `audio/webm;codecs=opus` gives `dictation.webm`; a type that doesn't start with `audio/` and
    // a word gives `dictation.bin`.
    const extension = /^audio\/(\w+)/.exec(mimeType)?.[1] ?? 'bin'
    form.set('file', new Blob([new Uint8Array(audio)], { type: mimeType }), `dictation.${extension}`)
    if (durationMs !== null) form.set('durationMs', String(Math.round(durationMs)))

    // Read once, before the first request, so that the later tries go to the same workspace even
    // if another one is chosen meanwhile.
    const { workspaceId, signIn } = api.requests.current()
    const ask = () =>
      api.ask({
        step: 'transcribe',
        workspaceId: workspaceId ?? '',
        request: { method: 'POST', path: '/api/desktop/chat/transcribe', form, timeoutMs: TRANSCRIBE_TIMEOUT_MS },
        reply: z.object({ text: z.string().trim() }),
        own: dictationRefusal,
      })
    let answer = await ask()
    // Nothing else holds what was said. It isn't sent as whoever has signed in since.
    const asksAgain = () => answer.status === 'unavailable' && signIn === api.requests.current().signIn
    if (asksAgain()) answer = await ask()
    if (asksAgain()) await new Promise<void>((resolve) => startTimer(LAST_REQUEST_AFTER_MS, resolve))
    if (asksAgain()) answer = await ask()
    if (answer.status !== 'ok') return answer.status === 'not-found' ? ({ status: 'unsupported' } as const) : answer
    const { text } = answer.reply
    log.info('chat.dictated', { bytes: audio.byteLength, heard: text !== '' })
    return { status: 'ok', text } as const
  }

  return { transcribe }
}

function dictationRefusal(refused: Refused) {
  const { code, body, retryAfterMs } = refused
  if (code === 'rate_limited') {
    // The wait in the body wins over `retryAfterMs`. Without one in the body, 1500 ms becomes 1.5
    // and is rounded up to 2 seconds, so nobody is told to try too early. A missing or zero wait
    // skips the division and the rounding.
    const seconds = retryWait.safeParse(body).data?.retryAfterSeconds ?? (retryAfterMs && retryAfterMs / 1_000)
    return { status: 'rate-limited', retryAfterSeconds: seconds && Math.ceil(seconds) } as const
  }
  const reason = CLIP_REFUSALS.get(code)
  // The clip's own reasons come first, then spent credits, then an unknown route. Null leaves the
  // refusal to the shared rules in `ask`.
  return reason ? ({ status: 'refused', reason } as const) : (outOfCredits(refused) ?? unsupportedRoute(refused))
}
