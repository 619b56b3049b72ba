/*
 * Runs a pause or resume from press to notice. A press is announced to `useBotLive` before and
 * after its request, so that older polls and records cannot undo it, and its outcome then updates
 * the view, the notice and possibly the hold in `useBotStop`. That hold and the current view
 * decide which action is offered next.
 */
import { useRef, useState } from 'react'
import { useSayAfterLeaving, withSubject } from '../../../shared/navigation/late-notes'
import { useTransientState } from '../../../shared/use-transient-state'
import {
  botPauseOutcome,
  botResumeOutcome,
  type PauseNotice,
  PRESS_COPY,
  type PressOutcome,
  pressFailure,
} from './bot-press-outcomes'
import type { BotControls, BotView } from './shown-bot'
import type { LiveBot } from './use-bot-live'
import type { BotStop } from './use-bot-stop'
import { useIsOpen } from './use-is-open'

/** Long enough to read a sentence beside a control. */
const PAUSE_NOTICE_MS = 8_000

export type PauseAction = 'pause' | 'resume'
type ShownNotice = PauseNotice &
  Pick<PressOutcome, 'clearIfState'> & {
    /** Repeating a message makes a new notice, so that it is announced again. */
    readonly key: number
    /**
     * The view in place when the press began, kept by reference to tell a later report from the
     * one already on screen.
     */
    readonly under: BotView | null
  }
type Options = {
  readonly callId: string
  /** For a failure that comes after the page has closed. */
  readonly title: string
  readonly bot: LiveBot
  readonly stop: Pick<BotStop, 'busy' | 'hold' | 'holdForVisit'>
  readonly refresh: () => Promise<boolean>
}
export type BotPause = ReturnType<typeof useBotPause>

/** Pauses and resumes the recording. */
export function useBotPause({ callId, title, bot, stop, refresh }: Options) {
  const [busy, setBusy] = useState<PauseAction | null>(null)
  const [notice, setNotice] = useTransientState<ShownNotice>(PAUSE_NOTICE_MS)
  // A ref blocks a second press at once, whereas `busy` changes only with the next render.
  const isOut = useRef(false)
  const notices = useRef(0)
  const isOpen = useIsOpen()
  const sayAfterLeaving = useSayAfterLeaving()

  const { view } = bot
  const isAwaited = notice?.clearIfState && view?.kind === 'state' && view.state === notice.clearIfState
  // A notice that ends on "recording" and was made over a recording view survives while that same
  // object is shown. Once the view has gone to paused and back, it is a new object and the notice
  // goes.
  const hasHadItsDay = stop.busy || (isAwaited && view !== notice.under)
  if (notice && hasHadItsDay) setNotice(null)

  function say(message: PauseNotice | null, clearIfState: PressOutcome['clearIfState'] = null) {
    notices.current += 1
    setNotice(message && { ...message, clearIfState, key: notices.current, under: view })
  }

  async function press(action: PauseAction) {
    if (isOut.current) return
    say(null)
    // Checked before `isOut` is set, so a resume that cannot be sent leaves the control usable.
    const send = senderOf(action, callId, bot.controls)
    if (!send) return say({ text: PRESS_COPY.resumeNotSent, tone: 'error' })
    isOut.current = true
    setBusy(action)
    // Must precede the request: polls already in flight then count as stale.
    bot.pressStarted()
    const outcome = await send()
    isOut.current = false
    // After the page has closed, a failure is still reported under the call's title, while success
    // stays silent.
    if (!isOpen.current) {
      const failure = pressFailure(outcome)
      return failure === null ? undefined : sayAfterLeaving(withSubject(failure, title))
    }
    bot.pressSettled(outcome.live)
    setBusy(null)
    if (outcome.hold) stop.holdForVisit()
    say(outcome.notice, outcome.clearIfState)
    if (outcome.reread) void refresh()
  }

  // The pending action comes first, so the control keeps its meaning even if a poll changes the
  // view meanwhile.
  return {
    mode: busy ?? (stop.hold === 'forVisit' ? null : pauseModeOf(view, bot.controls)),
    busy,
    notice,
    press: (action: PauseAction) => void press(action),
  }
}

function pauseModeOf(view: BotView | null, { pausable }: BotControls): PauseAction | null {
  if (view?.kind !== 'state' || view.leftForPause || !pausable) return null
  if (view.state === 'paused') return 'resume'
  return view.state === 'recording' ? 'pause' : null
}

/** Null when the pause's start time, which a resume must send back, is unknown. */
function senderOf(action: PauseAction, callId: string, { pauseStartedAt }: BotControls) {
  // Turns a thrown error into an ordinary answer, so `press` reaches the lines that release
  // `isOut` and `busy`.
  const rejected = (event: string) => (error: unknown) => {
    console.error(event, error)
    return { status: 'rejected' } as const
  }
  if (action === 'pause') {
    return () => vemra.calls.pauseBot(callId).catch(rejected('calls.bot_pause_failed')).then(botPauseOutcome)
  }
  if (pauseStartedAt === null) return null
  return () =>
    vemra.calls.resumeBot(callId, pauseStartedAt).catch(rejected('calls.bot_resume_failed')).then(botResumeOutcome)
}
