/*
 * Connects the knowledge base to Electron and the app's backend. The factories pass in the log,
 * requests, clock and shutdown hook, and a search's pieces go back through the window that started
 * it. The save handler is built here and given to `createCortex` as a plain function, which
 * answers with a status instead of throwing when a write fails.
 */
import { writeFile } from 'node:fs/promises'
import { extname } from 'node:path'
import { BrowserWindow, dialog } from 'electron'
import { IPC_CHANNELS } from '../../bridge/contract'
import type { CortexSearchCall, CortexSearchPiece } from '../../bridge/cortex/cortex-search'
import type { Sender } from '../../bridge/page-side'
import { startTimer } from '../../bridge/time/start-timer'
import type { Backend } from '../backend/create-backend'
import { createPieceWindows } from '../backend/create-piece-windows'
import type { KeptTexts } from '../backend/create-unsent-texts'
import { errorMessage } from '../backend/error-message'
import { type Log, logger } from '../backend/logger'
import type { Shell } from '../shell/create-shell'
import { openOutside } from '../shell/security/open-outside'
import { type Cortex, createCortex } from './create-cortex'
import type { SaveFile } from './documents/create-cortex-source'
import { createWidgetFrames } from './documents/create-widget-frames'

/**
 * The options named after the spread win over fields of the same name in `backend`.
 */
export function createAppCortex({ backend, quitHooks: { onShutdown } }: Shell, kept: KeptTexts) {
  const log = logger.create('cortex')
  const unsent = { kept, startTimer, now: Date.now }
  const saveFile = createSaveFile(log, process.platform)
  return createCortex({ ...backend, unsent, onShutdown, log, saveFile, openInBrowser: openOutside })
}

/** The handler of the widget scheme. Its request helper only tells it the chosen workspace. */
export function createAppWidgetFrames({ createRequests, vemra }: Backend) {
  const log = logger.create('cortex')
  return createWidgetFrames({
    requests: createRequests({ log, subject: 'cortex' }),
    stream: vemra?.stream ?? null,
    log,
  })
}

/** Sends a search's pieces to the window that asked. */
export function createCortexWindows(cortex: Cortex) {
  const windows = createPieceWindows<CortexSearchPiece>(IPC_CHANNELS.cortexSearchPiece, cortex.searchCancel)
  return {
    searchStart: (sender: Sender, call: CortexSearchCall) =>
      windows.start(sender, call.requestId, (sink) => cortex.searchStart(call, sink)),
    searchCancel: windows.cancel,
  }
}

export function createSaveFile(log: Log, platform: string): SaveFile {
  return async (name, bytes, signal) => {
    // `extname` keeps the dot, so "A scan.pdf" gives "pdf" after the slice. "LICENSE" gives an
    // empty string, and so no filter.
    const ending = extname(name).slice(1)
    // Windows adds the ending to a name that was typed without it, but only from a filter. A Mac would refuse all others.
    const filters =
      platform === 'win32' && ending ? [{ name: `${ending.toUpperCase()} file`, extensions: [ending] }] : []
    const options = { title: 'Download original', defaultPath: name, filters }
    const window = BrowserWindow.getFocusedWindow()
    const { canceled, filePath } = await (window
      ? dialog.showSaveDialog(window, options)
      : dialog.showSaveDialog(options))
    // The signal is read after the dialog closes, so a download stopped while it was open writes
    // nothing. Once the write has begun, the signal no longer ends it.
    if (canceled || !filePath || signal.aborted) return 'cancelled'
    try {
      // Written straight to the chosen path, which follows a symbolic link and keeps an existing
      // file's permissions. Renaming a temporary file over it would replace the link itself.
      await writeFile(filePath, bytes)
      return 'saved'
    } catch (error) {
      // Node's file errors quote the path, which would put the person's folder and file names into
      // the log.
      log.warn('cortex.download_not_written', { error: errorMessage(error).replaceAll(filePath, '<file>') })
      return 'failed'
    }
  }
}
