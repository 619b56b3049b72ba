import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'
import { lateNoteFromHere } from '../navigation/late-notes'
import { learnWebOrigin, webOrigin, webOriginKnown } from '../web-origin'

const WEB_LINK_COPY = {
  noOrigin: "Couldn't open the link. This app has no address for Vemra on the web.",
  unsafe: "This link can't be opened from Vemra.",
}

/** Opens a path of the web app, or a full address, in the browser. Says so where it can't. */
export async function openWebLink(href: string): Promise<void> {
  const showError = lateNoteFromHere()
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
