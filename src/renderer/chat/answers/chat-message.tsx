/*
 * Draws the two kinds of chat message, a person's question and an agent's answer, for saved rows
 * and for turns still in progress alike. An answer's tools are first sorted into parts: plain
 * steps go to the working line or the finished summary, while the rest are merged where they
 * repeat and listed below the text. `working` and `done` are separate inputs, and an answer can be
 * neither. Both kinds show their sender through `SenderMark`, except that a working answer has the
 * working line in that place.
 */
import { memo, type ReactNode } from 'react'
import type { AnswerTool } from '../../../bridge/answers/ask-row'
import { OpenInVemra } from '../../shared/controls/open-in-vemra'
import { MessageLinks } from '../../shared/conversation/message-links'
import { cx } from '../../shared/cx'
import { StreamedMarkdown } from '../../shared/markdown/streamed-markdown'
import { MessageActions } from '../actions/message-actions'
import { ToolCard } from '../cards/tool-card'
import { CHAT_COPY } from '../chat-copy'
import type { MessageSender } from '../conversation/senders'
import { MemberFace } from '../faces/chat-faces'
import { type AnswerPart, collapseRepeats, partOf, partText } from '../steps/answer-parts'
import { FinishedSteps, Repeated, StepRow, WorkingLine } from '../steps/tool-steps'

// Every catch-up brings new rows with the old texts, which need not be parsed again.
const Markdown = memo(StreamedMarkdown)

/**
 * The wider gap sets off a new sender's run of messages from the one before.
 */
const messageClass = ({ first }: MessageSender) => cx('flex flex-col gap-1.5', first ? 'mt-5' : 'mt-1.5')

type QuestionProps = {
  readonly text: string
  /**
   * May render nothing, in which case its wrapper is hidden by `empty:hidden` and leaves no gap.
   */
  readonly files: ReactNode
  readonly sender: MessageSender
  readonly children?: ReactNode
}

/** A person's message. The viewer's own stand at the end of the row. */
export function ChatQuestion({ text, files, sender, children }: QuestionProps) {
  const end = sender.row.kind === 'you'
  // A message of files alone has an empty text and gets no bubble.
  return (
    <div className={cx(messageClass(sender), end ? 'items-end' : 'items-start')}>
      <SenderMark sender={sender} end={end} />
      <div className={cx('flex max-w-full empty:hidden', end && '*:justify-end')}>{files}</div>
      {text !== '' && (
        <div
          dir="auto"
          className={cx(
            'wrap-anywhere max-w-4/5 rounded-menu px-3 py-1.5',
            end ? 'bg-selected' : 'ring-1 ring-border ring-inset',
          )}
        >
          <Markdown links>{text}</Markdown>
        </div>
      )}
      <MessageLinks markdown={text} end={end} />
      {children}
    </div>
  )
}

type AnswerProps = {
  readonly markdown: string
  readonly tools: readonly AnswerTool[]
  readonly sender: MessageSender
  /**
   * Passed on to the "open" control of each listed tool. Null when there is no link, for which
   * that control has a title of its own.
   */
  readonly webLink: string | null
  /**
   * Still growing: the text is marked busy and the summary of finished steps is held back.
   */
  readonly working?: boolean
  /** It has an end reason. */
  readonly done: boolean
  readonly children?: ReactNode
}

/** An agent's answer: its text, what it changed, and the steps it took. */
export function ChatAnswer({ markdown, tools, sender, webLink, working = false, done, children }: AnswerProps) {
  const parts = tools.map(partOf)
  // Steps are left out of the list below, so that each one is shown in a single place.
  const steps = parts.filter(({ kind }) => kind === 'step').map(({ tool }) => tool)
  // `partText` is what parts are compared by. Each entry carries a `count` for its row and a
  // `position` that serves as its key.
  const shown = collapseRepeats(
    parts.filter(({ kind }) => kind !== 'step'),
    partText,
  )
  // `group/answer` wraps only the text and its buttons, so pointing at a card or a step below
  // doesn't reveal them. Without text there are no buttons either, even when the answer is done.
  return (
    <div className={messageClass(sender)}>
      {working ? <WorkingLine sender={sender.row} steps={steps} /> : <SenderMark sender={sender} />}
      {markdown !== '' && (
        <div className="group/answer flex flex-col gap-1.5">
          {/* Busy while it grows, so that a screen reader doesn't announce each word. */}
          <div dir="auto" aria-busy={working} className="max-w-11/12">
            <Markdown links>{markdown}</Markdown>
          </div>
          {done && <MessageLinks markdown={markdown} className="mt-1" />}
          {done && <MessageActions text={markdown} />}
        </div>
      )}
      {shown.length > 0 && (
        <ul className="flex flex-col gap-1.5">
          {shown.map(({ item, count, position }) => (
            <ShownPart key={position} part={item} count={count} webLink={webLink} />
          ))}
        </ul>
      )}
      {!working && <FinishedSteps steps={steps} />}
      {children}
    </div>
  )
}

/** A run of messages shows its sender once. A screen reader hears the name with each. */
function SenderMark({ sender: { row, first }, end = false }: { sender: MessageSender; end?: boolean }) {
  // The name stays in the document for later messages of a run, but out of sight.
  if (!first) return <span className="sr-only">{row.name}</span>
  return (
    <div className={cx('flex max-w-full items-center gap-2 text-secondary type-caption', end && 'flex-row-reverse')}>
      <MemberFace row={row} size="sm" />
      <span dir="auto" className="truncate">
        {row.name}
      </span>
    </div>
  )
}

/**
 * Chooses the row for a part by its kind. The results stand directly in a `ul`, so the event and
 * the card bring their own `li`.
 */
function ShownPart({ part, count, webLink }: { part: AnswerPart; count: number; webLink: string | null }) {
  if (part.kind === 'event') return <ChatEvent text={part.text} count={count} />
  if (part.kind === 'card') {
    return (
      <li>
        <ToolCard card={part.card} />
      </li>
    )
  }
  // What is left is neither an event nor a card, and `ChatAnswer` has filtered out the plain
  // steps. Such a part looks like a step, with a control to open it in Vemra.
  return (
    <StepRow step={part.tool} count={count}>
      <OpenInVemra href={webLink} noLinkTitle={CHAT_COPY.noLink} />
    </StepRow>
  )
}

/**
 * A centred line of text. The rules on both sides are the `before` and `after` pseudo-elements, so
 * they add nothing for a screen reader.
 */
function ChatEvent({ text, count }: { readonly text: string; readonly count: number }) {
  return (
    <li className="my-1 flex items-center gap-2 text-muted type-caption before:h-px before:grow before:bg-border after:h-px after:grow after:bg-border">
      {text}
      <Repeated count={count} />
    </li>
  )
}
