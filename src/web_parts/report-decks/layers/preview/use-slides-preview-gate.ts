import { useEffect, useRef, useState } from 'react'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { webFetch } from '../../../runtime/relay/web-fetch'
import { classifyReverifyResponse, type UnavailableReason } from './reverify-verdict'

// Phases of a live preview of a deck:
//   loading -> shown           its frame has loaded in time
//   loading -> onload-failed   it hasn't
//   shown -> unavailable       the deck is gone, or may not be seen any more
// The last two stay until there is another address.

const SLIDES_PREVIEW_ONLOAD_TIMEOUT_MS = 15_000
/** A return to the window brings a focus and a change of visibility. */
const REVERIFY_MIN_INTERVAL_MS = 5000

type Gate =
  | { readonly phase: 'loading' | 'onload-failed' | 'shown'; readonly unavailableReason?: undefined }
  | { readonly phase: 'unavailable'; readonly unavailableReason: UnavailableReason }

export interface SlidesPreviewGateOptions {
  readonly previewUrl: string
  readonly presentationId: string
  /** How long the frame may take. */
  readonly boundedMs?: number
  readonly request?: typeof webFetch
}

export function useSlidesPreviewGate(options: SlidesPreviewGateOptions) {
  const { previewUrl, presentationId, boundedMs = SLIDES_PREVIEW_ONLOAD_TIMEOUT_MS, request = webFetch } = options
  const [gate, setGate] = useState<Gate>({ phase: 'loading' })
  const generation = useRef(0)
  const latestRequest = useLatest(request)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another address starts over.
  useEffect(() => {
    setGate({ phase: 'loading' })
    const timer = setTimeout(
      () => setGate((current) => (current.phase === 'loading' ? { phase: 'onload-failed' } : current)),
      boundedMs,
    )
    return () => clearTimeout(timer)
  }, [previewUrl, boundedMs])

  const isShown = gate.phase === 'shown'
  useEffect(() => {
    if (!isShown) return
    const listening = new AbortController()
    const { signal } = listening
    let startedAt = 0

    async function reverify() {
      if (Date.now() - startedAt < REVERIFY_MIN_INTERVAL_MS) return
      startedAt = Date.now()
      generation.current += 1
      const own = generation.current
      const isStale = () => signal.aborted || own !== generation.current
      try {
        const address = `/api/brand-templates/verify?presentationId=${encodeURIComponent(presentationId)}`
        const response = await latestRequest.current(address, { cache: 'no-store', signal })
        if (isStale()) return
        const body: unknown = await response.json().catch(() => null)
        if (isStale()) return
        const verdict = classifyReverifyResponse(response.status, body)
        if (verdict === 'transient') {
          console.warn('slides-preview.reverify_failed', { presentationId, status: response.status })
        } else if (verdict !== 'ok') {
          setGate({ phase: 'unavailable', unavailableReason: verdict })
        }
      } catch (error) {
        if (signal.aborted) return
        const message = error instanceof Error ? error.message : String(error)
        console.warn('slides-preview.reverify_failed', { presentationId, error: message })
      }
    }
    window.addEventListener('focus', () => void reverify(), { signal })
    document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && void reverify(), {
      signal,
    })
    return () => listening.abort()
  }, [isShown, presentationId, latestRequest])

  return {
    ...gate,
    /** For the frame's load event. */
    onIframeLoad: () => setGate((current) => (current.phase === 'loading' ? { phase: 'shown' } : current)),
  }
}
