/** Which files the knowledge base takes. The page and main both ask here, so they refuse in the same words. */

const MB = 1024 * 1024
const CORTEX_UPLOAD_MAX_MB = 20
const CORTEX_MEDIA_UPLOAD_MAX_MB = 100

export const VIDEO: readonly string[] = ['video/mp4', 'video/webm', 'video/quicktime']
export const AUDIO: readonly string[] = ['audio/mpeg', 'audio/mp4', 'audio/x-m4a']

const MIME_BY_EXTENSION = new Map([
  ['txt', 'text/plain'],
  ['md', 'text/markdown'],
  ['markdown', 'text/markdown'],
  ['csv', 'text/csv'],
  ['json', 'application/json'],
  ['pdf', 'application/pdf'],
  ['doc', 'application/msword'],
  ['docx', 'application/vnd.openxmlformats-officedocument.wordprocessingml.document'],
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['mp4', 'video/mp4'],
  ['webm', 'video/webm'],
  ['mov', 'video/quicktime'],
  ['mp3', 'audio/mpeg'],
  ['m4a', 'audio/mp4'],
])
const ACCEPTED = new Set([...MIME_BY_EXTENSION.values(), ...AUDIO])

const CORTEX_UPLOAD_EXTENSIONS = [...MIME_BY_EXTENSION.keys()]
/** For a file chooser's `accept`. */
export const CORTEX_UPLOAD_ACCEPT = [...CORTEX_UPLOAD_EXTENSIONS.map((name) => `.${name}`), ...ACCEPTED].join(',')

export const CORTEX_OVERSIZE_MESSAGE = `File is too large (max ${CORTEX_UPLOAD_MAX_MB} MB)`
export const CORTEX_VIDEO_OVERSIZE_MESSAGE = `Video is too large (max ${CORTEX_MEDIA_UPLOAD_MAX_MB} MB)`
export const CORTEX_AUDIO_OVERSIZE_MESSAGE = `Audio is too large (max ${CORTEX_MEDIA_UPLOAD_MAX_MB} MB)`
export const CORTEX_UNSUPPORTED_TYPE_MESSAGE =
  "That file type isn't supported — try .txt, .md, .csv, .json, .pdf, Word (.doc/.docx), an image (.png/.jpg/.gif/.webp), a video (.mp4/.webm/.mov), or audio (.mp3/.m4a)"
export const CORTEX_UPLOAD_CAP_SUMMARY = `max ${CORTEX_UPLOAD_MAX_MB} MB (video ${CORTEX_MEDIA_UPLOAD_MAX_MB} MB, audio ${CORTEX_MEDIA_UPLOAD_MAX_MB} MB)`

/** The type that a file declares wins. Only one that says nothing is told by its name. */
export function cortexUploadMime(name: string, type: string): string {
  const declared = bareMimeType(type)
  if (declared !== '' && declared !== 'application/octet-stream') return declared
  return MIME_BY_EXTENSION.get(extensionOf(name)) ?? declared
}

/** In bytes. */
export function cortexUploadCap(type: string): number {
  return (VIDEO.includes(type) || AUDIO.includes(type) ? CORTEX_MEDIA_UPLOAD_MAX_MB : CORTEX_UPLOAD_MAX_MB) * MB
}

/** Why a file can't be sent; null when it can. */
export function cortexFileRefusal(name: string, size: number, declaredType: string): string | null {
  const type = cortexUploadMime(name, declaredType)
  if (size <= cortexUploadCap(type)) return ACCEPTED.has(type) ? null : CORTEX_UNSUPPORTED_TYPE_MESSAGE
  if (VIDEO.includes(type)) return CORTEX_VIDEO_OVERSIZE_MESSAGE
  return AUDIO.includes(type) ? CORTEX_AUDIO_OVERSIZE_MESSAGE : CORTEX_OVERSIZE_MESSAGE
}

/** Without parameters such as the charset, in lower case. */
export const bareMimeType = (type: string) => type.replace(/;.*/s, '').trim().toLowerCase()

/** In lower case; empty for a name without a dot. */
export const extensionOf = (name: string) =>
  name.includes('.') ? name.slice(name.lastIndexOf('.') + 1).toLowerCase() : ''
