import { createRoot } from 'react-dom/client'
import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'
import { Toast } from '../overlays/toast'
import { learnWebOrigin, webOrigin, webOriginKnown } from '../web-origin'

const WEB_LINK_COPY = {
  noOrigin: "Couldn't open the link. This app has no address for Vemra on the web.",
  unsafe: "This link can't be opened from Vemra.",
}

/** Opens a path of the web app, or a full address, in the browser. Says so where it can't. */
export async function openWebLink(href: string): Promise<void> {
  if (!URL.canParse(href)) {
    await learnWebOrigin()
    if (!webOriginKnown()) return showError(WEB_LINK_COPY.noOrigin)
  }
  const base = webOrigin() ?? undefined
  const address = URL.canParse(href, base) ? new URL(href, base).href : ''
  if (!isSafeExternalUrl(address)) return showError(WEB_LINK_COPY.unsafe)
  // Main refuses the new window, and hands its address to the system.
  window.open(address, '_blank', 'noopener,noreferrer')
}

/** Callers are plain functions with no place for a toast, so it gets a root of its own. */
function showError(text: string) {
  const root = createRoot(document.createElement('div'))
  root.render(<Toast text={text} isError onClose={() => root.unmount()} />)
}
