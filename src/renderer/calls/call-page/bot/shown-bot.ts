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
  /** Nobody knows where it is any more. */
  | { readonly kind: 'unavailable' }

export type BotControls = {
  readonly stoppable: boolean
  readonly pausable: boolean
  readonly pauseStartedAt: string | null
}

export type ShownBot = {
  /** Null: there is no notetaker to speak of. */
  readonly view: BotView | null
  readonly controls: BotControls
  /** What the transcript goes by. It can lag behind the view: lines stay until the call's record tells the end. */
  readonly state: RecorderLiveState | null
}

/** What a press has changed, as far as its answer tells. */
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

/** The same objects for the same facts: a look that found nothing new draws nothing. */
export function keepSame(current: ShownBot, next: ShownBot): ShownBot {
  const view = isSame(current.view, next.view) ? current.view : next.view
  const controls = isSame(current.controls, next.controls) ? current.controls : next.controls
  const isAllSame = view === current.view && controls === current.controls && next.state === current.state
  return isAllSame ? current : { view, controls, state: next.state }
}

export function afterPress(shown: ShownBot, patch: LivePatch): ShownBot {
  const { stoppable, pausable, pauseStartedAt, ...told } = patch
  const state = botStillWorking(told.state) ? (told.state ?? null) : shown.state
  if (shown.view?.kind !== 'state') return { ...shown, state }
  return keepSame(shown, {
    state,
    view: { ...shown.view, ...told },
    controls: {
      stoppable: stoppable ?? shown.controls.stoppable,
      pausable: pausable ?? shown.controls.pausable,
      pauseStartedAt: pauseStartedAt === undefined ? shown.controls.pauseStartedAt : pauseStartedAt,
    },
  })
}

/** Flat records: one level tells. */
function isSame(one: object | null, other: object | null): boolean {
  return JSON.stringify(one) === JSON.stringify(other)
}
