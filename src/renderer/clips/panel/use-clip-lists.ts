import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { CLIP_WINDOWS_CHECK_MS, followOpenWindows, type Listed, type Setup } from '../../../bridge/clips/clip-setup'
import { useRead } from '../../shared/reads/use-read'

export type Retryable<List> = List & { readonly retry: () => void }

/** `load` must be the same function on every render. `what` names the list in the log. */
function useListed<Items>(load: () => Promise<Items>, what: string): Retryable<Listed<Items>> {
  const { state, retry } = useRead<Listed<Items>>({
    key: load,
    read: async () => ({ status: 'ready', items: await load() }),
    rejected: { status: 'failed' },
    logName: `clip panel: ${what} could not be listed`,
  })
  return { ...state, retry }
}

type Devices = Awaited<ReturnType<typeof vemra.clips.listDevices>>

/** Microphones and cameras, also those that are plugged in while the setup is open. */
export function useClipDevices(): Retryable<Listed<Devices>> {
  const { retry, ...newest } = useListed<Devices>(vemra.clips.listDevices, 'the microphones and cameras')
  const [items, setItems] = useState<Devices | null>(null)
  if (newest.status === 'ready' && newest.items !== items) setItems(newest.items)
  const reread = useEffectEvent(retry)
  useEffect(() => {
    const onChange = () => reread()
    navigator.mediaDevices.addEventListener('devicechange', onChange)
    // The page may use no camera, so it isn't told of one without a microphone.
    window.addEventListener('focus', onChange)
    return () => {
      navigator.mediaDevices.removeEventListener('devicechange', onChange)
      window.removeEventListener('focus', onChange)
    }
  }, [])
  return items ? { status: 'ready', items, retry } : { ...newest, retry }
}

/** The windows that can be recorded. While `watching`, it follows them as they open and close. */
export function useClipWindows(watching: boolean): Retryable<Setup['windows']> {
  const [windows, setWindows] = useState<Setup['windows']>({ status: 'loading' })
  const latestRead = useRef(0)
  const requestsInFlight = useRef(0)

  /** A list that is shown stays when reading it again fails. */
  const read = useCallback(async () => {
    const thisRead = ++latestRead.current
    requestsInFlight.current += 1
    try {
      const items = await vemra.clips.listWindows()
      if (thisRead === latestRead.current) setWindows({ status: 'ready', items })
    } catch (error) {
      console.error('clip panel: the windows could not be listed', error)
      if (thisRead === latestRead.current)
        setWindows((shown) => (shown.status === 'ready' ? shown : { status: 'failed' }))
    } finally {
      requestsInFlight.current -= 1
    }
  }, [])

  // Names are cheap to list and pictures aren't, so the whole list is read again only for a new window.
  const check = useEffectEvent(async () => {
    if (requestsInFlight.current > 0 || windows.status !== 'ready') return
    requestsInFlight.current += 1
    try {
      const { kept, hasNew } = followOpenWindows(windows.items, await vemra.clips.openWindowIds())
      if (kept.length < windows.items.length) setWindows({ status: 'ready', items: kept })
      if (hasNew) await read()
    } catch (error) {
      console.warn('clip panel: the windows open now could not be checked', error)
    } finally {
      requestsInFlight.current -= 1
    }
  })

  useEffect(() => void read(), [read])
  useEffect(() => {
    if (!watching) return
    const timer = setInterval(() => void check(), CLIP_WINDOWS_CHECK_MS)
    return () => clearInterval(timer)
  }, [watching])

  function retry() {
    setWindows({ status: 'loading' })
    void read()
  }
  return { ...windows, retry }
}
