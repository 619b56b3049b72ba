/*
 * Puts a chart in a `ChatCard`, with its title above and its captions below.
 */
import type { ReactNode } from 'react'
import { ChartCaption } from './card-notes'
import { CardTitle } from './card-title'
import { ChatCard } from './chat-card'

interface ChartCardProps {
  readonly title: string
  /** The lines under the chart. Each stands once, and nothing stands for none. */
  readonly captions?: readonly (string | null)[]
  readonly children: ReactNode
}

/**
 * The `Set` drops repeats, which also keeps the caption keys unique: `['A', null, 'A']` draws one
 * line.
 */
export function ChartCard({ title, captions = [], children }: ChartCardProps) {
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        {children}
        {[...new Set(captions)].map((caption) => caption && <ChartCaption key={caption}>{caption}</ChartCaption>)}
      </div>
    </ChatCard>
  )
}
