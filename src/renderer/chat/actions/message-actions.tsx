/*
 * Renders the toolbar under an answer: copy, rate, read aloud and send to Slack. One table gives
 * each action its label and the reason it is off, and `buttonProps` turns an entry into the shared
 * props, including the roving Tab stop. Outcomes go through `say` into a passing notice, which
 * takes precedence over the hint for the button that is pointed at or focused. While an answer is
 * being read, the component also holds the chat's turns.
 */
import { ThumbsUp, Volume2 } from 'lucide-react'
import { type FocusEvent, type KeyboardEvent, memo, useEffect, useState } from 'react'
import { Button, type ButtonProps } from '../../shared/controls/button'
import { StopIcon } from '../../shared/conversation/conversation-icons'
import { cx } from '../../shared/cx'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { StripIcon } from '../../shared/icons/strip-icon'
import { useTransientMessage } from '../../shared/use-transient-message'
import { writeToClipboard } from '../../shared/write-to-clipboard'
import { useChatCards } from '../cards/chat-cards'
import { useFocusHandover } from '../cards/use-kept-for-card'
import { CHAT_COPY } from '../chat-copy'
import { ChatIcon } from '../faces/chat-icon'
import { SlackAction, useSlackOff } from '../slack/slack-action'
import { SLACK_COPY } from '../slack/slack-copy'
import { useReadAloud } from './use-read-aloud'

/**
 * The order must be that of the buttons in the toolbar: `moveFocus` takes an index from this list
 * and uses it on the rendered buttons.
 */
const ACTIONS = ['copy', 'good', 'aloud', 'slack'] as const

type Action = (typeof ACTIONS)[number]

/** The buttons under a finished answer, as one Tab stop. They show while the pointer is on the nearest `group/answer`. */
export const MessageActions = memo(function MessageActions({ text }: { readonly text: string }) {
  const { message: notice, say } = useTransientMessage()
  // Set by the pointer or by visible keyboard focus, and read only for the hint.
  const [pointed, setPointed] = useState<Action | null>(null)
  // Called for real failures only. The hook filters out the codes of a cancelled utterance.
  const aloud = useReadAloud(text, (code) => {
    console.warn('chat.read_aloud_failed', code)
    say(CHAT_COPY.readAloudFailed)
  })
  const slackOff = useSlackOff(text)
  const [tabStop, setTabStop] = useState<Action>('copy')
  const rowRef = useFocusHandover(text)
  const { holdTurns } = useChatCards()
  // The function that `holdTurns` returns becomes the effect's cleanup, so the hold ends when the
  // reading stops or the row unmounts. Unmounting the row would itself cut the speech off.
  useEffect(() => (aloud.isReading ? holdTurns() : undefined), [aloud.isReading, holdTurns])
  const actions: Record<Action, { readonly label: string; readonly off: string | null }> = {
    copy: { label: CHAT_COPY.copy, off: null },
    good: { label: CHAT_COPY.goodReply, off: CHAT_COPY.goodReplyOff },
    aloud: {
      label: aloud.isReading ? CHAT_COPY.stopReading : CHAT_COPY.readAloud,
      off: aloud.isAvailable ? null : CHAT_COPY.readAloudOff,
    },
    slack: { label: SLACK_COPY.send, off: slackOff },
  }

  /** The hint beside the buttons takes the place of their tooltips. */
  function buttonProps(action: Action): ButtonProps {
    const { label, off } = actions[action]
    // An action that is off gets `aria-disabled` and not `disabled`, so that it can still take
    // focus and show its reason. That doesn't block clicks, so a handler has to check for itself,
    // as `aloud.toggle` does.
    return {
      variant: 'quiet',
      size: 'icon-small',
      'aria-label': label,
      ...(off && { 'aria-disabled': true, 'aria-description': off }),
      onMouseEnter: () => setPointed(action),
      onMouseLeave: () => setPointed(null),
      tabIndex: action === tabStop ? 0 : -1,
      onKeyDown: moveFocus,
      onFocus({ target }: FocusEvent) {
        // Any focus moves the Tab stop, even that of a mouse click, but only visible focus brings
        // up the hint. On an arrow key the old button's blur comes first, so its reset doesn't
        // wipe the new hint.
        setTabStop(action)
        if (target.matches(':focus-visible')) setPointed(action)
      },
      onBlur: () => setPointed(null),
    }
  }

  /** Up and down are left to scroll the log. */
  function moveFocus(event: KeyboardEvent) {
    const next = nextRovingIndex(event.key, ACTIONS.indexOf(tabStop), ACTIONS.length)
    // Leaving before `preventDefault` keeps the browser's own handling of Tab, Enter and other
    // keys.
    if (next === null || event.key === 'ArrowUp' || event.key === 'ArrowDown') return
    event.preventDefault()
    // The buttons must share one parent for this lookup. Focusing is enough, as `onFocus` then
    // updates `tabStop`.
    event.currentTarget.parentElement?.querySelectorAll('button')[next]?.focus()
  }

  async function copy() {
    try {
      // The clipboard gets the markdown as it is, unlike the voice, which gets `spokenText`.
      await writeToClipboard(text)
      say(CHAT_COPY.copied)
    } catch (error) {
      console.warn('chat.copy_failed', error)
      say(CHAT_COPY.copyFailed)
    }
  }

  // For an action that is off, the reason replaces the label.
  const hint = notice ?? (pointed && (actions[pointed].off ?? actions[pointed].label))
  // The row is hidden by opacity alone, so it keeps its height and its buttons stay reachable by
  // Tab. The hint is hidden from screen readers, which get the label and description from the
  // button and the notice from the status element.
  return (
    <div
      ref={rowRef}
      role="toolbar"
      aria-label={CHAT_COPY.answerActions}
      className={cx(
        '-ms-1.5 -mt-1 flex h-7 items-center transition-opacity duration-80 any-pointer-coarse:h-11',
        !notice &&
          !aloud.isReading &&
          'opacity-0 group-hover/answer:opacity-100 has-focus-visible:opacity-100 any-pointer-coarse:opacity-100',
      )}
    >
      <Button {...buttonProps('copy')} onClick={copy}>
        <ChatIcon name="copy" size={14} />
      </Button>
      <Button {...buttonProps('good')}>
        <StripIcon icon={ThumbsUp} size={14} />
      </Button>
      <Button {...buttonProps('aloud')} aria-pressed={aloud.isReading} onClick={aloud.toggle}>
        {aloud.isReading ? <StopIcon /> : <StripIcon icon={Volume2} size={14} />}
      </Button>
      <SlackAction text={text} off={slackOff} buttonProps={buttonProps('slack')} onAsked={say} />
      <span aria-hidden className="ms-1.5 line-clamp-2 text-muted type-caption">
        {hint}
      </span>
      <span role="status" className="sr-only">
        {notice}
      </span>
    </div>
  )
})
