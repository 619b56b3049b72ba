/*
 * Routes capture requests through `handleCapture`, which checks the sender before anything here
 * runs. Chunks and reports then pass their schema before the operation sees them.
 */
import type { CaptureReport } from '../../../bridge/clips/capture-messages'
import { IPC_CHANNELS } from '../../../bridge/contract'
import { captureChunkSchema, captureReportSchema } from '../../clips/clips-arguments'
import type { createIpc } from './create-ipc'

type Capture = {
  readonly isCaptureSender: (senderId: number) => boolean
  readonly captureReady: (senderId: number) => void
  readonly captureChunk: (bytes: Uint8Array) => Promise<void>
  readonly captureReport: (report: CaptureReport) => void
}

/** Connects the three requests of the hidden capture page, which belong to no area. */
export function registerCaptureHandlers(
  { isCaptureSender, captureReady, captureChunk, captureReport }: Capture,
  { handleCapture }: Pick<ReturnType<typeof createIpc>, 'handleCapture'>,
  appUrl: string,
) {
  // Passed on as it is: the sender's id is the one argument it takes, and there is no payload to
  // parse.
  handleCapture(IPC_CHANNELS.clipCaptureReady, appUrl, isCaptureSender, captureReady)
  // `parse` throws on a payload that doesn't fit, so `captureChunk` isn't called and the page's
  // request rejects.
  handleCapture(IPC_CHANNELS.clipCaptureChunk, appUrl, isCaptureSender, (_senderId, bytes) =>
    captureChunk(captureChunkSchema.parse(bytes)),
  )
  handleCapture(IPC_CHANNELS.clipCaptureReport, appUrl, isCaptureSender, (_senderId, report) =>
    captureReport(captureReportSchema.parse(report)),
  )
}
