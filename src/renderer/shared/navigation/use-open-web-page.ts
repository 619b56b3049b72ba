/*
 * Asks the desktop bridge to open a web page and keeps the outcome as a message for the calling
 * component to render. An answer with status `failed` brings its own text, while a thrown error is
 * logged and gets the general text with the label.
 */
import type { DesktopApi } from '../../../bridge/contract'
import { useTransientMessage } from '../use-transient-message'

export type WebPageName = Parameters<DesktopApi['app']['openWebPage']>[0]

export const WEB_PAGE_COPY = {
  opensOnWeb: (label: string) => `${label}, opens in your browser`,
  opensOnWebTitle: 'Opens in your browser',
  failed: (label: string) => `Couldn't open ${label}. Try again.`,
}

/** Opens a page of the web app in the browser, with a message if that fails. */
export function useOpenWebPage() {
  const { message, say } = useTransientMessage()

  async function openPage(page: WebPageName, label: string) {
    // A message from the last attempt must not stay up during this one.
    say(null)
    try {
      const answer = await vemra.app.openWebPage(page)
      if (answer.status === 'failed') say(answer.message)
    } catch (error) {
      console.error('web_page.open_failed', page, error)
      say(WEB_PAGE_COPY.failed(label))
    }
  }
  return { message, open: (page: WebPageName, label: string) => void openPage(page, label) }
}
