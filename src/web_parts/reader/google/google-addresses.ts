import type { GoogleKind } from '../../editor/viewer/google-copy'

const GOOGLE_PATH_SEGMENT: Readonly<Record<GoogleKind, string>> = {
  'google-doc': 'document',
  'google-sheet': 'spreadsheets',
  'google-slide': 'presentation',
}

/** The file's id at Google, if the address is one of a file of this kind. */
export function extractGoogleDocId(sourceUrl: string | null, kind: GoogleKind): string | null {
  if (!sourceUrl || !URL.canParse(sourceUrl)) return null
  const { protocol, hostname, pathname } = new URL(sourceUrl)
  if (protocol !== 'https:' || !hostname.endsWith('.google.com')) return null
  return new RegExp(`^/${GOOGLE_PATH_SEGMENT[kind]}/d/([\\w-]+)`).exec(pathname)?.[1] ?? null
}

export function deriveGooglePreviewUrl(sourceUrl: string | null, kind: GoogleKind): string | null {
  const id = extractGoogleDocId(sourceUrl, kind)
  return id && `https://docs.google.com/${GOOGLE_PATH_SEGMENT[kind]}/d/${id}/preview`
}
