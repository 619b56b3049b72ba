import { useRead } from '../../shared/reads/use-read'
import { useCallPrefetch } from '../call-page/call-prefetch-provider'

type MediaLink =
  | { readonly status: 'failed' }
  | { readonly status: 'not-found' }
  | { readonly status: 'ready'; readonly url: string; readonly generation: number }

/** The recording's URL. It expires after a while; `ask` fetches a new one. */
export function useMediaLink(callId: string) {
  const prefetch = useCallPrefetch()
  const { state, attempt, retry } = useRead<MediaLink>({
    key: callId,
    read,
    rejected: { status: 'failed' },
    logName: 'calls.media_url_failed',
  })

  async function read(): Promise<MediaLink> {
    const ahead = attempt === 0 ? await prefetch?.takeMedia(callId) : null
    if (ahead?.status === 'failed') throw ahead.error
    // A recording can appear while the page is open, after the prefetch found none.
    const early = ahead?.answer.status === 'not-found' ? null : ahead?.answer
    const answer = early ?? (await vemra.calls.getMediaUrl(callId))
    if (answer.status === 'ok') return { status: 'ready', url: answer.url, generation: attempt }
    return { status: answer.status === 'not-found' ? 'not-found' : 'failed' }
  }
  return { link: state, ask: retry }
}
