import type { Sender } from '../../bridge/page-side'
import type { StreamMessage } from '../../bridge/stream-message'

/** "left": the window cancelled the request itself. */
export type WindowCancelReason = 'window-closed' | 'left'

/**
 * The transport of streamed answers. Pieces go only to the window that started the request, and only that window can
 * cancel it. A request is open until its "ended" piece, until its start answers anything but "streaming", or until its
 * window is destroyed.
 */
export function createPieceWindows<Piece extends { readonly kind: string }>(
  channel: string,
  cancelRequest: (requestId: string, reason: WindowCancelReason) => unknown,
) {
  const openRequestsByWindow = new Map<number, Set<string>>()

  function openRequestsOf(sender: Sender): Set<string> {
    const { id } = sender // Not readable once the window is destroyed.
    const known = openRequestsByWindow.get(id)
    if (known) return known
    const open = new Set<string>()
    openRequestsByWindow.set(id, open)
    sender.once('destroyed', () => {
      openRequestsByWindow.delete(id)
      for (const requestId of [...open]) cancelRequest(requestId, 'window-closed')
    })
    return open
  }

  return {
    /** `begin` starts the service's stream. Its start record is the answer to the page. */
    async start<Started extends { readonly status: string }>(
      sender: Sender,
      requestId: string,
      begin: (sink: (message: StreamMessage<Piece>) => void) => Started | Promise<Started>,
    ): Promise<Started> {
      const open = openRequestsOf(sender)
      const isNew = !open.has(requestId) // A refused duplicate must leave the first request open.
      open.add(requestId)
      let isStreaming = false
      try {
        const started = await begin((message) => {
          if (message.piece.kind === 'ended') open.delete(message.requestId)
          if (!sender.isDestroyed()) sender.send(channel, message)
        })
        isStreaming = started.status === 'streaming'
        return started
      } finally {
        if (isNew && !isStreaming) open.delete(requestId)
      }
    },

    cancel(sender: Sender, requestId: string): void {
      if (openRequestsByWindow.get(sender.id)?.has(requestId)) cancelRequest(requestId, 'left')
    },
  }
}
