/*
 * Shows the button that sends an answer to Slack, and works out when that isn't possible. `off`
 * holds the reason, if there is one, and a click opens the dialog only without it. The destination
 * chosen there is written into a request to the chat; once the chat takes it, the dialog closes
 * and the caller gets a notice to show.
 */
import { createLucideIcon } from 'lucide-react'
import { useEffect, useState } from 'react'
import { slackRequest } from '../../../bridge/chat/slack-request'
import { Button, type ButtonProps } from '../../shared/controls/button'
import { StripIcon } from '../../shared/icons/strip-icon'
import { OverlayLayer } from '../../shared/overlays/overlay-layer'
import { useChatCards } from '../cards/chat-cards'
import { SendToSlackDialog } from './send-to-slack-dialog'
import { SLACK_COPY } from './slack-copy'
import type { Destination } from './slack-destinations'
import { useSlackChannels } from './slack-reads'

const SLACK_MESSAGE_MAX_LENGTH = 4_000

const SlackMark = createLucideIcon('slack-mark', [
  ['rect', { key: 'top', x: '13', y: '2', width: '3.5', height: '9', rx: '1.75' }],
  ['rect', { key: 'right', x: '13', y: '13', width: '9', height: '3.5', rx: '1.75' }],
  ['rect', { key: 'bottom', x: '7.5', y: '13', width: '3.5', height: '9', rx: '1.75' }],
  ['rect', { key: 'left', x: '2', y: '7.5', width: '9', height: '3.5', rx: '1.75' }],
  ['path', { key: 'dots', d: 'M9.25 3.5v.5M20 9.25h.5M14.75 20v.5M3.5 14.75h.5', strokeWidth: '3' }],
])

/** Why this answer can't be sent to Slack now. */
export function useSlackOff(text: string): string | null {
  const { read } = useSlackChannels()
  const { running } = useChatCards()
  // The first reason that applies wins. A read that is still loading or has failed gives none, so
  // only a known obstacle turns the action off.
  if (read.status === 'unsupported') return SLACK_COPY.unsupported
  if (read.status === 'ok' && read.state === 'not-connected') return SLACK_COPY.notConnected
  // Counts the answer alone, without the words of the request around it. Exactly 4,000 UTF-16
  // units still pass.
  if (text.length > SLACK_MESSAGE_MAX_LENGTH) return SLACK_COPY.tooLong
  // Comes last, so an answer that is too long says so even during a turn, as waiting wouldn't help
  // it.
  return running ? SLACK_COPY.running : null
}

type Props = {
  readonly text: string
  readonly off: string | null
  /** The look, the name and the hint of its row. */
  readonly buttonProps: ButtonProps
  /**
   * Called once the chat has taken the request, which doesn't yet mean that anything is posted in
   * Slack.
   */
  readonly onAsked: (notice: string) => void
}

/** The app doesn't post to Slack. It asks the chat's agent to, in a message like any other. */
export function SlackAction({ text, off, buttonProps, onAsked }: Props) {
  const { send, holdTurns } = useChatCards()
  // Called when the pointer or the focus reaches the button, so the read can be under way before
  // the click.
  const { readIfStale } = useSlackChannels()
  const [isOpen, setOpen] = useState(false)
  // What `holdTurns` returns is the effect's cleanup, so the hold ends when the dialog closes and
  // also if this component unmounts while it is open.
  useEffect(() => (isOpen ? holdTurns() : undefined), [isOpen, holdTurns])

  function sendTo({ where, label }: Destination): boolean {
    // False goes back to the dialog, which stays open and shows its error. Closing first would
    // lose the query and the pick.
    if (!send(slackRequest(where, text))) return false
    setOpen(false)
    onAsked(SLACK_COPY.asked(label))
    return true
  }

  return (
    <>
      <Button
        {...buttonProps}
        aria-haspopup="dialog"
        onPointerEnter={readIfStale}
        onFocusCapture={readIfStale}
        onClick={() => !off && setOpen(true)}
      >
        <StripIcon icon={SlackMark} size={14} />
      </Button>
      {isOpen && (
        // Outside the log, which would announce it as a new message.
        <OverlayLayer>
          <SendToSlackDialog text={text} onClose={() => setOpen(false)} onSend={sendTo} />
        </OverlayLayer>
      )}
    </>
  )
}
