import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { CallDetail, LiveLine } from '../../../../bridge/calls/call-record'
import { botStillWorking } from '../../../../bridge/calls/call-values'
import { mergeLiveLines } from './merge-live-lines'
import { afterPress, botOf, botOfRecord, keepSame, type LivePatch, outOfSight } from './shown-bot'
import { watchBot } from './watch-bot'

type Options = {
  readonly callId: string
  readonly dto: CallDetail
  /** Reads the call again, and resolves to whether the answer, or a newer one, reached the screen. */
  readonly refresh: () => Promise<boolean>
  readonly readOrder: {
    /** The number of the read that brought the shown record. */
    readonly started: number
    readonly readsStarted: () => number
  }
}
export type LiveBot = ReturnType<typeof useBotLive>

/** Polls the notetaker of one call for as long as it is active. */
export function useBotLive({ callId, dto, refresh, readOrder }: Options) {
  const [shown, setShown] = useState(() => botOfRecord(dto))
  const [taken, setTaken] = useState(dto)
  const [lines, setLines] = useState<readonly LiveLine[]>([])
  const [gaveUp, setGaveUp] = useState(false)
  /** How many reads of the call had begun when the last press settled. */
  const [settledAt, setSettledAt] = useState(0)
  const presses = useRef(0)

  const isWorking = botStillWorking(dto.recorderLive)
  // A record that was read before the press settled would undo the press.
  const isOutOfDate = isWorking && readOrder.started <= settledAt
  if (taken !== dto && !isOutOfDate) {
    const next = botOfRecord(dto)
    setTaken(dto)
    setShown((current) => (gaveUp && isWorking ? { ...current, state: next.state } : keepSame(current, next)))
  }

  const isWatching = isWorking && !gaveUp
  const watch = useEffectEvent(() => {
    const held = mergeLiveLines(dto.liveLines ?? [], lines)
    return watchBot({
      callId,
      cursor: held.at(-1)?.order ?? null,
      presses: () => presses.current,
      onAnswer(live, { isDone, isStale }) {
        setLines((known) => mergeLiveLines(known, live.lines))
        if (isStale) return
        const next = botOf(live)
        setShown((current) => keepSame(current, isDone ? { ...next, state: current.state } : next))
      },
      onUnavailable: () => setShown(outOfSight),
      onGiveUp() {
        setShown(outOfSight)
        setGaveUp(true)
      },
      refresh: () => readAgain(),
    })
  })
  const readAgain = useEffectEvent(refresh)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another call has another notetaker.
  useEffect(() => (isWatching ? watch() : undefined), [isWatching, callId])

  return {
    ...shown,
    lines,
    pressStarted() {
      presses.current += 1
    },
    pressSettled(patch: LivePatch | null) {
      presses.current += 1
      setSettledAt(readOrder.readsStarted())
      if (patch) setShown((current) => afterPress(current, patch))
    },
  }
}
