/*
 * Puts one gate in front of the request handlers: the calling frame must be on the app's own page
 * and the sender must pass `accepts`, or the call rejects before the handler runs. Results go back
 * through `packAnswer`; failures are logged and thrown on. Both returned functions share the inner
 * `handle` and differ in their sender check and in what the handler receives: the sender itself or
 * just its id.
 */
import { type AnswerMessage, packAnswer } from '../../../bridge/answer-message'
import type { Sender } from '../../../bridge/page-side'
import { errorMessage } from '../../backend/error-message'
import type { Log } from '../../backend/logger'
import { isAppUrl } from '../security/app-page'

type Handler = (sender: Sender, ...args: unknown[]) => unknown
type CaptureHandler = (senderId: number, ...args: unknown[]) => unknown
type IpcEvent = { readonly sender: Sender; readonly senderFrame: { readonly url: string } | null }
export type IpcMain = {
  readonly handle: (channel: string, listener: (event: IpcEvent, ...args: unknown[]) => Promise<AnswerMessage>) => void
}

export function createIpc({ ipcMain, log }: { ipcMain: IpcMain; log: Log }) {
  function handle(channel: string, appUrl: string, accepts: (senderId: number) => boolean, handler: Handler) {
    ipcMain.handle(channel, async ({ sender, senderFrame }, ...args) => {
      // The address is checked first, so `accepts` is asked only about a sender whose frame is on
      // the app's page.
      if (!isAppUrl(senderFrame?.url ?? '', appUrl) || !accepts(sender.id)) {
        log.warn('ipc.sender_rejected', { channel })
        throw new Error(`IPC call rejected: ${channel}`)
      }
      try {
        // The `await` belongs inside the `try`: a rejected handler lands in the `catch` below, and
        // `packAnswer` gets the value, not a promise.
        return packAnswer(await handler(sender, ...args))
      } catch (error) {
        log.error('ipc.handler_failed', { channel, error: errorMessage(error) })
        // Thrown again after logging, so that the page's call rejects too.
        throw error
      }
    })
  }

  return {
    /** Registers a handler that rejects every sender but the app's own page. */
    handleFrom: (channel: string, appUrl: string, handler: Handler) => handle(channel, appUrl, () => true, handler),

    /** The same for the capture window's page alone. */
    handleCapture(channel: string, appUrl: string, isCaptureSender: (id: number) => boolean, handler: CaptureHandler) {
      handle(channel, appUrl, isCaptureSender, (sender, ...args) => handler(sender.id, ...args))
    },
  }
}
