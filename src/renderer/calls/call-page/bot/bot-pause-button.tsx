/*
 * One button that pauses or resumes, depending on `mode`. A pause goes straight to `pause.press`,
 * while a resume first opens a dialog and is sent from its confirm handler. The parent owns the
 * request state and says where focus goes when the button can't keep it.
 */
import { useRef, useState } from 'react'
import { Button } from '../../../shared/controls/button'
import { QuestionDialog } from '../../../shared/overlays/question-dialog'
import { BOT_PAUSE_COPY } from './bot-copy'
import { useFocusLost } from './use-bot-focus'
import type { BotPause, PauseAction } from './use-bot-pause'

const BUSY_LABELS = { pause: BOT_PAUSE_COPY.pausing, resume: BOT_PAUSE_COPY.resuming }

type BotPauseButtonProps = {
  readonly mode: PauseAction
  readonly pause: BotPause
  readonly onFocusLost: () => void
}

/** Pauses immediately; asks for confirmation before resuming. */
export function BotPauseButton({ mode, pause, onFocusLost }: BotPauseButtonProps) {
  const button = useRef<HTMLButtonElement>(null)
  const [asking, setAsking] = useState(false)
  const canAsk = mode === 'resume' && !pause.busy
  // Setting state while rendering makes React render again at once. The test on `asking` ends that
  // loop, and clearing it keeps the dialog from reopening by itself when `canAsk` turns true
  // again.
  if (asking && !canAsk) setAsking(false) // Somebody else resumed, or the recording has ended.
  useFocusLost(button, onFocusLost)

  // Null while idle, so the spread below adds no attributes and the label falls back to the one
  // for `mode`.
  const busyLabel = pause.busy && BUSY_LABELS[pause.busy]
  return (
    <>
      <Button
        ref={button}
        variant="secondary"
        size="small"
        busy={pause.busy !== null}
        {...(busyLabel && { 'aria-disabled': true, 'data-tip': busyLabel })}
        onClick={() => (mode === 'pause' ? pause.press('pause') : setAsking(true))}
      >
        {busyLabel ?? BOT_PAUSE_COPY[mode]}
      </Button>
      <QuestionDialog
        open={asking && canAsk}
        copy={BOT_PAUSE_COPY.question}
        onCancel={() => setAsking(false)}
        onConfirm={() => {
          setAsking(false)
          pause.press('resume')
        }}
        // The same button may now pause: nobody should press it by mistake.
        returnFocus={(opener) => (mode === 'resume' && opener?.isConnected ? opener.focus() : onFocusLost())}
      />
    </>
  )
}
