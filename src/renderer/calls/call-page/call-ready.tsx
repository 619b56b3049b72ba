/*
 * Connects a loaded call to its notetaker and hands the result to the header and the body. One
 * `useBotLive` feeds both, so the controls and the transcript follow the same polls. The stop hook
 * needs that object, and the pause hook needs both, which fixes the order of the calls.
 */
import type { ReactNode } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import { CallFacesProvider } from '../../shared/faces/call-faces'
import { useBotLive } from './bot/use-bot-live'
import { useBotPause } from './bot/use-bot-pause'
import { useBotStop } from './bot/use-bot-stop'
import { CallBody } from './call-body'
import { CallHeader, type CallPageEvents } from './header/call-header'
import type { CallDeletions } from './use-call-deletions'
import type { CallPageView, useCallPage } from './use-call-page'

export type CallReadyProps = Pick<ReturnType<typeof useCallPage>, 'retry' | 'refresh' | 'readsStarted'> & {
  readonly view: Extract<CallPageView, { status: 'ready' }>
  readonly back: ReactNode
  readonly deletions: CallDeletions
  readonly events: CallPageEvents
}

/** The page of a loaded call. */
export function CallReady({ view, back, deletions, events, retry, refresh, readsStarted }: CallReadyProps) {
  const { call, started } = view
  const { dto } = call
  const { callId, participants, participantPictures } = dto
  // The two read numbers let the hook reject a record whose read began before the last press
  // settled.
  const bot = useBotLive({ callId, dto, refresh, readOrder: { started, readsStarted } })
  // Names the call in messages that appear after the user has left this page.
  const title = callDisplayTitle(dto)
  const stop = useBotStop({ callId, title, bot, refresh })
  const pause = useBotPause({ callId, title, bot, stop, refresh })
  return (
    <CallFacesProvider {...{ participants, participantPictures }}>
      <CallHeader live={bot.view} {...{ call, back, pause, stop, deletions }} {...events} onRefresh={refresh} />
      <CallBody call={call} live={bot} onReadCallAgain={retry} refresh={refresh} />
    </CallFacesProvider>
  )
}
