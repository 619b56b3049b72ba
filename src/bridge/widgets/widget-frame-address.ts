import { CORTEX_SLUG_PATTERN } from '../cortex/cortex-limits'
import { isLowerCaseUuid } from '../is-uuid'

export const WIDGET_SCHEME = 'vemra-widget'
const WIDGET_FRAME_HOST = 'frame'
const VERSION_QUERY = /^(?:\?v=[0-9a-f]{1,16})?$/

/** Where a widget's frame loads its page. Other code gives another address, so that the frame loads it anew. */
export function desktopWidgetFrame(slug: string, widgetId: string, page: string): string {
  return `${WIDGET_SCHEME}://${WIDGET_FRAME_HOST}/${encodeURIComponent(slug)}/${widgetId}?v=${hashOf(page)}`
}

/** Null for anything but a widget frame's address. No other frame may load. */
export function widgetFrameOf(address: string): { readonly slug: string; readonly widgetId: string } | null {
  if (!URL.canParse(address) || address.includes('#')) return null
  const { protocol, host, username, password, search, pathname } = new URL(address)
  if (protocol !== `${WIDGET_SCHEME}:` || host !== WIDGET_FRAME_HOST || username || password) return null
  const [, encodedSlug = '', widgetId = '', ...more] = pathname.split('/')
  if (!VERSION_QUERY.test(search) || more.length > 0) return null
  try {
    return frameAddress(decodeURIComponent(encodedSlug), widgetId)
  } catch {
    return null // A malformed escape.
  }
}

function frameAddress(slug: string, widgetId: string) {
  return CORTEX_SLUG_PATTERN.test(slug) && isLowerCaseUuid(widgetId) ? { slug, widgetId } : null
}

/** FNV-1a, in hexadecimal. */
function hashOf(text: string): string {
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  return (hash >>> 0).toString(16)
}
