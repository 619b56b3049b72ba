import { errorName } from '../../../bridge/error-name'

type Drag = {
  readonly onMove: (pointerX: number) => void
  /** `isCancelled` when the system took the pointer away. */
  readonly onEnd: (isCancelled: boolean) => void
  /** The event logged when pointer capture fails. */
  readonly captureFailed: string
}

/** Tracks a drag of a column divider until the pointer is released. Returns a function that ends it early. */
export function followDrag(handle: HTMLElement, pointerId: number, { onMove, onEnd, captureFailed }: Drag): () => void {
  try {
    handle.setPointerCapture?.(pointerId)
  } catch (error) {
    // The drag goes on, as long as the pointer stays in the window.
    console.warn(captureFailed, { error: errorName(error) })
  }
  const listening = new AbortController()
  const { signal } = listening
  const end = (last?: Event) => {
    if (signal.aborted) return
    listening.abort()
    document.body.classList.remove('cursor-col-resize', 'select-none')
    onEnd(last?.type === 'pointercancel')
  }
  window.addEventListener('pointermove', ({ clientX }) => onMove(clientX), { signal })
  for (const last of ['pointerup', 'pointercancel', 'lostpointercapture'])
    window.addEventListener(last, end, { signal })
  document.body.classList.add('cursor-col-resize', 'select-none')
  return () => end()
}
