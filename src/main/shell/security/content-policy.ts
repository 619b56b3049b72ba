import { createHash } from 'node:crypto'
import { buildStyles } from 'number-flow/csp'
import { CLIP_SCHEME } from '../../../bridge/clips/clip'
import { WIDGET_SCHEME } from '../../../bridge/widgets/widget-frame-address'

/** The style that the animated figures of boards write into their own markup. */
const FIGURE_STYLE_HASH = `'sha256-${createHash('sha256').update(buildStyles()[2]).digest('base64')}'`

/** What pages may load: their own files, pictures and recordings from the backend's storage, clips, widget frames. */
export function contentPolicy(storageOrigin: string | null): string {
  const storage = storageOrigin ? ` ${storageOrigin}` : ''
  return [
    "default-src 'none'",
    "script-src 'self'",
    `style-src 'self' ${FIGURE_STYLE_HASH}`,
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
