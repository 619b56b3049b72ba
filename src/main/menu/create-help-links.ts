import { isSafeExternalUrl } from '../../bridge/is-safe-external-url'
import { errorMessage } from '../backend/error-message'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import type { Log } from '../backend/logger'

const VEMRA_ON_THE_WEB = '/'

type Deps = {
  /** The web app's origin, or null in a build without one. */
  readonly origin: string | null
  readonly version: string
  readonly openExternal: (url: string) => Promise<void>
  readonly log: Log
}

/** The links of the Help menu. A menu item has nowhere to show a failure, so they only log it. */
export function createHelpLinks({ origin, version, openExternal, log }: Deps) {
  const feedbackUrl = vemraPageLink(`/feedback?desktop=${encodeURIComponent(version)}`, origin)

  async function open(link: string, url: string | null) {
    if (!url || !isSafeExternalUrl(url)) return log.warn('help_link.refused', { link })
    try {
      await openExternal(url)
      log.info('help_link.opened', { link })
    } catch (error) {
      log.error('help_link.open_failed', { link, error: errorMessage(error) })
    }
  }

  return {
    sendFeedback: () => void open('feedback', feedbackUrl),
    openVemraOnTheWeb: () => void open('vemra-on-the-web', vemraPageLink(VEMRA_ON_THE_WEB, origin)),
  }
}
