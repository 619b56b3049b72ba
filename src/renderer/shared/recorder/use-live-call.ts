import { useEffect, useState } from 'react'
import { applyLiveCallUpdate, type LiveCall, type LiveCallUpdate } from '../../../bridge/recorder/live-call'

export type LiveState =
  | { readonly status: 'loading' | 'failed' }
  /** `live` is null while no live transcript runs. */
  | { readonly status: 'ready'; readonly live: LiveCall | null }

/**
 * The live call of the running recording. It subscribes first and then reads once. Replies and pushes keep their
 * order, so the read's answer already holds every update that came before it.
 */
export function useLiveCall(): LiveState {
  const [state, setState] = useState<LiveState>({ status: 'loading' })
  useEffect(() => {
    let isActive = true
    const stop = vemra.recorder.onLiveChanged((update) => setState((held) => followLiveCall(held, update)))
    vemra.recorder.getLive().then(
      (live) => isActive && setState({ status: 'ready', live }),
      (error) => {
        console.error('live_call.load_failed', error)
        if (isActive) setState((held) => (held.status === 'loading' ? { status: 'failed' } : held))
      },
    )
    return () => {
      isActive = false
      stop()
    }
  }, [])
  return state
}

/** Without a live call to add to, only a reset tells anything. */
function followLiveCall(state: LiveState, update: LiveCallUpdate): LiveState {
  if (update.type === 'reset') return { status: 'ready', live: update.live }
  return state.status === 'ready' ? { status: 'ready', live: applyLiveCallUpdate(state.live, update) } : state
}
