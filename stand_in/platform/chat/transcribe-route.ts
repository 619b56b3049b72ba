/*
 * Takes a dictated clip as form data and answers with fixed sentences. The checks go from the form
 * to the size, the declared type and last the bytes, so a clip with several problems gets the code
 * of the first.
 */
import { MAX_DICTATION_BYTES } from '../../../src/bridge/chat/dictation-limits'
import { json, type ProductRoute, refuse } from '../route'

const WEBM_START = Buffer.from([0x1a, 0x45, 0xdf, 0xa3])
const SENTENCES = [
  'Book the hall for Friday.',
  'We need it empty for two hours.',
  'Ask Tomasz to bring the second microphone.',
  'I will send the seating plan tonight.',
]
const SENTENCE_MS = 4_000

/** It can't hear. It checks that the clip is a recording, and answers with as much text as fits its length. */
export const transcribeRoute: ProductRoute = {
  method: 'POST',
  path: '/api/desktop/chat/transcribe',
  async answer({ bytes, headers }) {
    // A Response is used for its form parser, which needs the request's content type to find the
    // boundary between the parts.
    const body = new Response(new Uint8Array(bytes), { headers: { 'content-type': headers['content-type'] ?? '' } })
    const form = await body.formData().catch(() => null)
    const clip = form?.get('file')
    if (!(clip instanceof Blob)) return refuse(400, 'invalid_body')
    if (clip.size === 0) return refuse(400, 'audio_empty')
    if (clip.size > MAX_DICTATION_BYTES) return refuse(413, 'audio_too_large')
    if (!clip.type.startsWith('audio/')) return refuse(415, 'audio_unsupported')
    if (!isRecording(Buffer.from(await clip.arrayBuffer()))) return refuse(400, 'audio_unreadable')
    // A started stretch counts in full: 9,000 ms gives 2.25 and so three sentences. Beyond 12
    // seconds the answer has all four.
    const count = Math.ceil(Number(form?.get('durationMs') ?? SENTENCE_MS) / SENTENCE_MS)
    return json({ text: SENTENCES.slice(0, count).join(' ') })
  },
}

function isRecording(audio: Buffer): boolean {
  // The second test reads bytes 4 to 7, where an MP4 file names its first box.
  return audio.subarray(0, 4).equals(WEBM_START) || audio.toString('latin1', 4, 8) === 'ftyp'
}
