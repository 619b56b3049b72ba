/*
 * Makes the action button of a toast: a click writes the given text to the clipboard, and a second
 * toast tells whether that worked.
 */
import { KEPT_TEXT_COPY } from '../../../renderer/shared/kept-text/kept-text-copy'
import type { PageToasts, ToastOptions } from '../../../renderer/shared/overlays/toast-list'
import { writeToClipboard } from '../../../renderer/shared/write-to-clipboard'
import { reportFailure } from '../../runtime/failures/describe-failure'

const TEXT_COPY = KEPT_TEXT_COPY.notice

/** For the toast about a text that wasn't saved: a button that copies it. */
export function copyLostText(text: string, showToast: PageToasts['showToast']): ToastOptions['action'] {
  async function copy() {
    try {
      await writeToClipboard(text)
      showToast({ message: TEXT_COPY.copied, tone: 'success' })
    } catch (error) {
      // A failed write is reported and shown here, so it doesn't reject the promise that `onClick`
      // drops.
      reportFailure(error, { context: 'list.copy_text' })
      showToast({ message: TEXT_COPY.copyFailed, tone: 'error' })
    }
  }
  return { label: TEXT_COPY.copy, onClick: () => void copy() }
}
