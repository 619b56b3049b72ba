/*
 * Draws the stop control for the notetaker and its confirmation dialog, both driven by one
 * `BotStop` object. Pressing the button only opens the question; the request goes out when the
 * dialog is confirmed.
 */
import { useRef } from 'react'
import { Button } from '../../../shared/controls/button'
import { QuestionDialog } from '../../../shared/overlays/question-dialog'
import { BOT_STOP_COPY } from './bot-copy'
import { useFocusLost } from './use-bot-focus'
import type { BotStop } from './use-bot-stop'

export function ShownStopButton({ stop }: { readonly stop: BotStop }) {
  const button = useRef<HTMLButtonElement>(null)
  // Without this, unmounting the focused button would drop keyboard focus to the document body.
  useFocusLost(button, stop.focusAfterStop)
  return (
    <Button
      ref={button}
      variant="secondary"
      size="small"
      busy={stop.busy}
      {...(stop.busy && { 'aria-disabled': true, 'data-tip': BOT_STOP_COPY.stopping })}
      onClick={stop.ask}
    >
      {!stop.busy && <span aria-hidden className="size-2 rounded-[2px] bg-live" />}
      {stop.busy ? BOT_STOP_COPY.stopping : BOT_STOP_COPY.stop}
    </Button>
  )
}

export function BotStopDialog({ stop }: { readonly stop: BotStop }) {
  // A poll can withdraw the stop while the question is open, so the opener may already be detached
  // when focus should return.
  return (
    <QuestionDialog
      open={stop.asking}
      copy={BOT_STOP_COPY.question}
      variant="confirm-delete"
      onCancel={stop.cancel}
      onConfirm={stop.confirm}
      returnFocus={(opener) => (opener?.isConnected ? opener.focus() : stop.focusAfterStop())}
    />
  )
}
