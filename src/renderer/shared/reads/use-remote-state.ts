import { useSyncExternalStore } from 'react'
import type { DesktopApi } from '../../../bridge/contract'
import { createListeners } from '../../../bridge/create-listeners'
import type { RecorderState } from '../../../bridge/recorder/recorder-state'
import { authArea, recorderArea } from './state-areas'

type StateArea<State> = {
  readonly getState: () => Promise<State>
  readonly onStateChanged: (listener: (state: State) => void) => () => void
}
type SelectArea<State> = (bridge: DesktopApi) => StateArea<State>
/** Main's states never use these two statuses, so `status` tells all cases apart. */
export type RemoteStateView<State> = State | { readonly status: 'loading' } | { readonly status: 'error' }
export type RecorderView = RemoteStateView<RecorderState>

type RemoteState<State> = {
  readonly get: () => RemoteStateView<State>
  readonly subscribe: (listener: () => void) => () => void
  readonly retry: () => void
}

const LOADING = { status: 'loading' } as const
const FAILED = { status: 'error' } as const

/** One for each selector: everybody who follows the same state shares a subscription and a read. */
const remoteStates = new Map<unknown, unknown>()

/**
 * Follows a state that main owns. `select` must be a stable function, or every render subscribes again. Whoever comes
 * while others follow it has the state at once.
 */
export function useRetryableRemoteState<State>(select: SelectArea<State>) {
  const { subscribe, get, retry } = remoteStateOf(select)
  return { view: useSyncExternalStore(subscribe, get), retry }
}

export function useRemoteState<State>(select: SelectArea<State>): RemoteStateView<State> {
  return useRetryableRemoteState(select).view
}

export const useAuthState = () => useRemoteState(authArea)
export const useRecorderState = () => useRemoteState(recorderArea)

/** Follows a state for as long as the page lives, so that the first render doesn't wait for it. */
export function followFromStart<State>(select: SelectArea<State>) {
  remoteStateOf(select).subscribe(() => {})
}

function remoteStateOf<State>(select: SelectArea<State>): RemoteState<State> {
  const known = remoteStates.get(select)
  if (known) return known as RemoteState<State> // It was made for this selector.
  const made = createRemoteState(select)
  remoteStates.set(select, made)
  return made
}

/** It subscribes first, then reads once: a pushed state wins over a read, and the newest read over older ones. */
function createRemoteState<State>(select: SelectArea<State>): RemoteState<State> {
  const listeners = createListeners()
  let view: RemoteStateView<State> = LOADING
  let followers = 0
  let stop = () => {}
  let newestRead = 0

  function show(next: RemoteStateView<State>) {
    view = next
    listeners.notify()
  }

  function read() {
    newestRead += 1
    const mine = newestRead
    const land = (next: RemoteStateView<State>) => {
      if (mine === newestRead && view === LOADING) show(next)
    }
    select(vemra)
      .getState()
      .then(land, (error) => {
        console.error('remote_state.load_failed', error)
        land(FAILED)
      })
  }

  function retry() {
    show(LOADING)
    read()
  }

  return {
    get: () => view,
    subscribe(listener) {
      const remove = listeners.add(listener)
      followers += 1
      if (followers === 1) {
        stop = select(vemra).onStateChanged(show)
        read()
      } else if (view === FAILED) retry()
      return () => {
        remove()
        followers -= 1
        if (followers > 0) return
        stop()
        newestRead += 1
        view = LOADING // Nobody hears of changes any more.
      }
    },
    retry,
  }
}
