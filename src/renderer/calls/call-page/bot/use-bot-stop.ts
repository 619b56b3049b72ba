import { useEffect, useRef, useState } from 'react'
import { useSayAfterLeaving, withSubject } from '../../../shared/navigation/late-notes'
import { type StopAnswer, type StopNotice, settledOf } from './bot-press-outcomes'
import { useBotFocus } from './use-bot-focus'
import type { LiveBot } from './use-bot-live'
import { useIsOpen } from './use-is-open'

type Options = {
  readonly callId: string
  /** For a failure that comes after the page has closed. */
  readonly title: string
  readonly bot: LiveBot
  readonly refresh: () => Promise<boolean>
}
type ShownNotice = StopNotice & { readonly sticky: boolean }
export type BotStop = ReturnType<typeof useBotStop>

/** Stops the recording after a confirmation. */
export function useBotStop({ callId, title, bot, refresh }: Options) {
  const [busy, setBusy] = useState(false)
  const [asking, setAsking] = useState(false)
  const [hold, setHold] = useState<'none' | 'forVisit'>('none')
  const [notice, setNotice] = useState<ShownNotice | null>(null)
  const [answered, setAnswered] = useState(false)
  const isOut = useRef(false)
  const isOpen = useIsOpen()
  const sayAfterLeaving = useSayAfterLeaving()
  const { focusTargets, focusAfterStop } = useBotFocus()

  const { view, controls } = bot
  const shown = view?.kind === 'state' && controls.stoppable && !view.leftForPause && hold === 'none'
  if (asking && !shown) setAsking(false)

  // The notice stays until the notetaker reports another state. Losing contact is not a state change.
  const [seen, setSeen] = useState(view)
  if (seen !== view && view?.kind !== 'unavailable') setSeen(view)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of these is what ends the notice.
  useEffect(() => {
    if (!notice || notice.sticky) return undefined
    return () => setNotice((now) => (now === notice ? null : now))
  }, [notice, seen, controls])

  async function confirm() {
    if (isOut.current) return
    isOut.current = true
    setAsking(false)
    setBusy(true)
    setNotice(null)
    bot.pressStarted()
    const settled = settledOf(await sendStop(callId))
    isOut.current = false
    if (settled.notice.tone === 'alert') sayAfterLeaving(withSubject(settled.notice.text, title))
    if (!isOpen.current) return
    bot.pressSettled(settled.outcome)
    setBusy(false)
    setNotice({ ...settled.notice, sticky: settled.sticky })
    setAnswered(true)
    if (settled.hold === 'forVisit') setHold('forVisit')
    if (settled.reread) void refresh()
  }

  return {
    /** Whether a stop is offered. */
    shown,
    busy,
    asking: asking && shown,
    /** "forVisit": the notetaker is done with this call, whatever a later poll says. */
    hold,
    holdForVisit: () => setHold('forVisit'),
    notice,
    answered,
    focusTargets,
    focusAfterStop,
    ask: () => !isOut.current && setAsking(true),
    cancel: () => setAsking(false),
    confirm: () => void confirm(),
  }
}

async function sendStop(callId: string): Promise<StopAnswer> {
  try {
    const answer = await vemra.calls.stopBot(callId)
    const isKnown = answer.status === 'stopped' || answer.status === 'conflict'
    if (!isKnown) console.error('calls.stop_bot_refused', { status: answer.status })
    return answer
  } catch (error) {
    console.error('calls.stop_bot_failed', error)
    return { status: 'rejected' }
  }
}
