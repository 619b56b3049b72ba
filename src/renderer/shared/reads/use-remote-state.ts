import { useCallback, useEffect, useRef, useState } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { recorderArea } from './state-areas'

type StateArea<State> = {
  readonly getState: () => Promise<State>
  readonly onStateChanged: (listener: (state: State) => void) => () => void
}
/** Main's states never use these two statuses, so `status` tells all cases apart. */
export type RemoteStateView<State> = State | { readonly status: 'loading' } | { readonly status: 'error' }
export type RecorderView = RemoteStateView<RecorderState>

const LOADING = { status: 'loading' } as const

/**
 * Follows a state that main owns. It subscribes first, then reads once: a pushed state wins over a read, and the newest
 * read over older ones. `select` must be a stable function, or every render subscribes again.
 */
export function useRetryableRemoteState<State>(select: (bridge: DesktopApi) => StateArea<State>) {
  const [view, setView] = useState<RemoteStateView<State>>(LOADING)
  const newestRead = useRef(0)

  const read = useCallback(() => {
    const readNumber = ++newestRead.current
    const land = (next: RemoteStateView<State>) =>
      setView((shown) => (readNumber === newestRead.current && shown === LOADING ? next : shown))
    select(vemra)
      .getState()
      .then(land, (error) => {
        console.error('remote_state.load_failed', error)
        land({ status: 'error' })
      })
  }, [select])

  useEffect(() => {
    let active = true
    const stop = select(vemra).onStateChanged((state) => active && setView(state))
    read()
    return () => {
      active = false
      newestRead.current += 1
      stop()
      setView(LOADING) // Don't show the previous area's state for the next one.
    }
  }, [select, read])

  const retry = () => {
    setView(LOADING)
    read()
  }
  return { view, retry }
}

export function useRemoteState<State>(select: (bridge: DesktopApi) => StateArea<State>): RemoteStateView<State> {
  return useRetryableRemoteState(select).view
}

export const useAuthState = () => useRemoteState(authArea)
export const useRecorderState = () => useRemoteState(recorderArea)

const authArea = (bridge: DesktopApi) => bridge.auth
