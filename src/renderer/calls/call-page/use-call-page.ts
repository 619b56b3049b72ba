import { useLayoutEffect, useRef, useState } from 'react'
import type { CallPageData } from '../../../bridge/calls/call-record'
import type { DesktopApi } from '../../../bridge/contract'
import { useReadOnReturn, useReadWhenOnline } from '../../shared/reads/use-window-return'
import { useCallPrefetch } from './call-prefetch-provider'

export type CallPageView =
  | { readonly status: 'loading' | 'failed' | 'not-found' | 'hidden' }
  /** `started` is the number of the read that brought the call. */
  | { readonly status: 'ready'; readonly call: CallPageData; readonly started: number }

type Landed = { readonly readKey: string; readonly view: CallPageView }
type Answer = Awaited<ReturnType<DesktopApi['calls']['get']>>

const LOADING: CallPageView = { status: 'loading' }

/** Loads one call, and refreshes it on request and on a return to the window. An older response never replaces a newer one. */
export function useCallPage(callId: string) {
  const prefetch = useCallPrefetch()
  const [attempt, setAttempt] = useState(0)
  const [landed, setLanded] = useState<Landed | null>(null)
  const readKey = JSON.stringify([callId, attempt])
  // The latest values, for responses that arrive between renders.
  const now = useRef({ readKey: '', landed: null as Landed | null, reads: 0 })

  function land(next: Landed) {
    now.current.landed = next
    setLanded(next)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: each call and attempt is read once, by its key.
  useLayoutEffect(() => {
    const page = now.current
    page.readKey = readKey
    page.reads += 1
    const started = page.reads
    let isCurrent = true
    const show = (view: CallPageView) => isCurrent && land({ readKey, view })
    prefetch?.start(callId, attempt)
    vemra.calls.get(callId).then(
      (answer) => show(toView(answer, started)),
      (error) => {
        console.error('calls.get_failed', error)
        show({ status: 'failed' })
      },
    )
    return () => {
      isCurrent = false
      page.readKey = ''
      prefetch?.drop(callId)
    }
  }, [readKey, prefetch])

  /** The number of the read that produced the shown call; null while none, or another call, is shown. */
  function shownRead(): number | null {
    const { readKey: currentKey, landed: shown } = now.current
    const isCurrent = currentKey === readKey && shown?.readKey === readKey
    return isCurrent && shown.view.status === 'ready' ? shown.view.started : null
  }

  /** Resolves to whether the page shows this read's answer or a newer one. */
  async function refresh(): Promise<boolean> {
    now.current.reads += 1
    const started = now.current.reads
    try {
      const answer = await vemra.calls.get(callId)
      const shown = shownRead()
      if (answer.status !== 'ok') console.error('calls.refresh_refused', { status: answer.status })
      else if (shown !== null && shown < started) land({ readKey, view: toView(answer, started) })
    } catch (error) {
      console.error('calls.refresh_failed', error)
    }
    return (shownRead() ?? 0) >= started
  }

  const view = landed?.readKey === readKey ? landed.view : LOADING
  const retry = () => setAttempt((count) => count + 1)
  useReadOnReturn(view.status === 'ready' && view, refresh)
  useReadWhenOnline(view.status === 'failed', retry)

  return {
    view,
    retry,
    refresh,
    readsStarted: () => now.current.reads,
  }
}

function toView(answer: Answer, started: number): CallPageView {
  switch (answer.status) {
    case 'ok':
      return { status: 'ready', call: answer.call, started }
    case 'not-found':
      return { status: 'not-found' }
    case 'signed-out':
    case 'not-configured':
      return { status: 'hidden' }
    default:
      return { status: 'failed' }
  }
}
