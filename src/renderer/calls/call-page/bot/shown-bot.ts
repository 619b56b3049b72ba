import type { BotLive } from '../../../../bridge/calls/bot-live'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { botStillWorking, type RecorderLiveState } from '../../../../bridge/calls/call-values'

export type BotView =
  | {
      readonly kind: 'state'
      readonly state: RecorderLiveState
      readonly failureReason: string | null
      readonly neverJoined: boolean
      /** It had to leave the meeting, because it could not pause in it. */
      readonly leftForPause: boolean
    }
  /** Polling has failed too often: its state is unknown. */
  | { readonly kind: 'unavailable' }

export type BotControls = {
  readonly stoppable: boolean
  readonly pausable: boolean
  readonly pauseStartedAt: string | null
}

export type ShownBot = {
  /** Null when the call has no notetaker. */
  readonly view: BotView | null
  readonly controls: BotControls
  /** Drives the transcript. It can lag behind the view: live lines stay until the call record reports the end. */
  readonly state: RecorderLiveState | null
}

/** The change that a press made, as far as its response shows. */
export type LivePatch = Partial<Omit<Extract<BotView, { kind: 'state' }>, 'kind'> & BotControls>

const UNAVAILABLE: BotView = { kind: 'unavailable' }

export function botOfRecord(record: CallDetail): ShownBot {
  return botOf({
    state: record.recorderLive ?? null,
    failureReason: record.recorderFailureReason ?? null,
    neverJoined: record.recorderNeverJoined === true,
    leftForPause: record.recorderLeftForPause === true,
    stoppable: record.recorderStoppable === true,
    pausable: record.recorderPausable === true,
    pauseStartedAt: record.recorderPauseStartedAt ?? null,
  })
}

type BotFacts = Omit<BotLive, 'state' | 'lines' | 'hasMore'> & { readonly state: RecorderLiveState | null }

export function botOf({ state, failureReason, neverJoined, leftForPause, ...controls }: BotFacts): ShownBot {
  const { stoppable, pausable, pauseStartedAt } = controls
  const isOver = state === null || (state === 'finished' && !leftForPause)
  return {
    view: isOver ? null : { kind: 'state', state, failureReason, neverJoined, leftForPause },
    controls: { stoppable, pausable, pauseStartedAt },
    state,
  }
}

export const outOfSight = (shown: ShownBot): ShownBot => ({ ...shown, view: UNAVAILABLE })

/** Reuses unchanged objects, so that a poll with nothing new causes no render. */
export function keepSame(current: ShownBot, next: ShownBot): ShownBot {
  const view = isSame(current.view, next.view) ? current.view : next.view
  const controls = isSame(current.controls, next.controls) ? current.controls : next.controls
  const isAllSame = view === current.view && controls === current.controls && next.state === current.state
  return isAllSame ? current : { view, controls, state: next.state }
}

export function afterPress(shown: ShownBot, patch: LivePatch): ShownBot {
  const { stoppable, pausable, pauseStartedAt, ...viewPatch } = patch
  const state = botStillWorking(viewPatch.state) ? (viewPatch.state ?? null) : shown.state
  if (shown.view?.kind !== 'state') return { ...shown, state }
  return keepSame(shown, {
    state,
    view: { ...shown.view, ...viewPatch },
    controls: {
      stoppable: stoppable ?? shown.controls.stoppable,
      pausable: pausable ?? shown.controls.pausable,
      pauseStartedAt: pauseStartedAt === undefined ? shown.controls.pauseStartedAt : pauseStartedAt,
    },
  })
}

/** A shallow comparison is enough: the records are flat. */
function isSame(one: object | null, other: object | null): boolean {
  return JSON.stringify(one) === JSON.stringify(other)
}
