/*
 * Draws Markdown text with its notes, if there are any, in one caption below; a heading stands
 * bare in a div, and other text goes into a card.
 */
import { ChatMarkdown } from '../../editor/chat-markdown'
import { ChartCaption } from '../charts/card/card-notes'
import { ChatCard } from '../charts/card/chat-card'
import { a2uiTextWrittenOnCaption } from './written-on'

const A2UI_TEXT_SHORTENED_NOTE = 'This text was shortened.'

type TextBlockProps = {
  /** Markdown. */
  readonly text: string
  readonly writtenAt?: string | undefined
  readonly shortened?: boolean
  /** Stands without a card, over what follows. */
  readonly heading: boolean
}

export function TextBlock({ text, writtenAt, shortened = false, heading }: TextBlockProps) {
  // Falsy entries, such as the false from a text that isn't shortened, drop out here, so no empty
  // caption or stray separator is drawn.
  const notes = [a2uiTextWrittenOnCaption(writtenAt), shortened && A2UI_TEXT_SHORTENED_NOTE].filter(Boolean)
  const body = (
    <>
      <ChatMarkdown>{text}</ChatMarkdown>
      {notes.length > 0 && <ChartCaption>{notes.join(' · ')}</ChartCaption>}
    </>
  )
  if (heading) return <div data-testid="genui-heading">{body}</div>
  return (
    <ChatCard>
      <div className="p-4">{body}</div>
    </ChatCard>
  )
}
