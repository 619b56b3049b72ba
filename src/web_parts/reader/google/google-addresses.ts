import type { GoogleKind } from '../../editor/viewer/google-copy'
import { googleDriveFileIdFromUrl } from './google-file-id'

const GOOGLE_PATH_SEGMENT: Readonly<Record<GoogleKind, string>> = {
  'google-doc': 'document',
  'google-sheet': 'spreadsheets',
  'google-slide': 'presentation',
}

/** The file's id at Google, if the address is one of a file of this kind. */
export function extractGoogleDocId(sourceUrl: string | null, kind: GoogleKind): string | null {
  const isOfKind = sourceUrl?.startsWith('https:') && sourceUrl.includes(`/${GOOGLE_PATH_SEGMENT[kind]}/`)
  return isOfKind ? googleDriveFileIdFromUrl(sourceUrl) : null
}

export function deriveGooglePreviewUrl(sourceUrl: string | null, kind: GoogleKind): string | null {
  const id = extractGoogleDocId(sourceUrl, kind)
  return id && `https://docs.google.com/${GOOGLE_PATH_SEGMENT[kind]}/d/${id}/preview`
}
