import { useEffect, useEffectEvent, useState } from 'react'
import { useCallPrefetch } from '../call-page/call-prefetch-provider'

type MediaLink =
  | { readonly status: 'loading' }
  | { readonly status: 'failed' }
  | { readonly status: 'not-found' }
  | { readonly status: 'ready'; readonly url: string; readonly generation: number }
type Kept = { readonly callId: string; readonly generation: number; readonly link: MediaLink }

const LOADING: MediaLink = { status: 'loading' }

/** The recording's URL. It expires after a while; `ask` fetches a new one. */
export function useMediaLink(callId: string) {
  const prefetch = useCallPrefetch()
  const [generation, setGeneration] = useState(0)
  const [kept, setKept] = useState<Kept | null>(null)

  const read = useEffectEvent(async (): Promise<MediaLink> => {
    const ahead = generation === 0 ? await prefetch?.takeMedia(callId) : null
    try {
      if (ahead?.status === 'failed') throw ahead.error
      // A recording can appear while the page is open, after the prefetch found none.
      const early = ahead?.answer.status === 'not-found' ? null : ahead?.answer
      const answer = early ?? (await vemra.calls.getMediaUrl(callId))
      if (answer.status === 'ok') return { status: 'ready', url: answer.url, generation }
      return { status: answer.status === 'not-found' ? 'not-found' : 'failed' }
    } catch (error) {
      console.error('calls.media_url_failed', error)
      return { status: 'failed' }
    }
  })
  useEffect(() => {
    let isCurrent = true
    read().then((link) => isCurrent && setKept({ callId, generation, link }))
    return () => {
      isCurrent = false
    }
  }, [callId, generation])

  const isKept = kept?.callId === callId && kept.generation === generation
  return { link: isKept ? kept.link : LOADING, ask: () => setGeneration((last) => last + 1) }
}
