import { IPC_CHANNELS } from '../../bridge/contract'
import type { CortexSearchCall, CortexSearchPiece } from '../../bridge/cortex/cortex-search'
import type { Sender } from '../../bridge/page-side'
import type { Backend } from '../backend/create-backend'
import { createPieceWindows } from '../backend/create-piece-windows'
import { logger } from '../backend/logger'
import { type Cortex, createCortex } from './create-cortex'

export function createAppCortex(backend: Backend) {
  return createCortex({ ...backend, dev: false, log: logger.create('cortex') })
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
