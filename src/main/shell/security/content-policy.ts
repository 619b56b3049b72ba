import { CLIP_SCHEME } from '../../../bridge/clips/clip'
import { WIDGET_SCHEME } from '../../../bridge/widgets/widget-frame-address'

/** What pages may load: their own files, pictures and recordings from the backend's storage, clips, widget frames. */
export function contentPolicy(storageOrigin: string | null): string {
  const storage = storageOrigin ? ` ${storageOrigin}` : ''
  return [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self'",
    "font-src 'self'",
    `img-src 'self' data: blob:${storage}`,
    `media-src 'self' blob: ${CLIP_SCHEME}:${storage}`,
    "connect-src 'self'",
    `frame-src ${WIDGET_SCHEME}:`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join('; ')
}
