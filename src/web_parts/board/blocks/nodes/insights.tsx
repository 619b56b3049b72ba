import { ChatMarkdown } from '../../../editor/chat-markdown'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import type { BoundInsights } from '../../contract/bound-answer'
import { DataNote } from '../../views/data-note'
import { a2uiTextWrittenOnCaption } from '../written-on'

const NOT_WRITTEN_MESSAGE = 'These insights haven’t been written yet.'

type A2uiInsightsProps = { readonly title?: string | undefined; readonly entry: BoundInsights | undefined }

/** What an agent noticed about some figures of the board. */
export function A2uiInsights({ title, entry }: A2uiInsightsProps) {
  if (!entry) return <DataNote title={title} message={NOT_WRITTEN_MESSAGE} />
  const { lines, writtenAt } = entry
  if (lines.length === 0) return null
  const written = a2uiTextWrittenOnCaption(writtenAt)
  return (
    <ChatCard>
      <div className="p-4">
        {title && <CardTitle>{title}</CardTitle>}
        <ChatMarkdown>{a2uiInsightsMarkdown(lines)}</ChatMarkdown>
        {written && <ChartCaption>{written}</ChartCaption>}
      </div>
    </ChatCard>
  )
}

/** A list, or a paragraph when there is only one line. */
function a2uiInsightsMarkdown(lines: readonly string[]): string {
  const [first = '', ...others] = lines
  // A line break would end the item.
  return others.length === 0 ? first : lines.map((line) => `- ${line.replace(/\s*\n\s*/g, ' ')}`).join('\n')
}
