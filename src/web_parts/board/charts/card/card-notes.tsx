import type { ReactNode } from 'react'
import { CardTitle } from './card-title'
import { ChatCard } from './chat-card'

/** One muted line under a chart. */
export function ChartCaption({ children }: { readonly children: ReactNode }) {
  return <p className="mt-2 text-muted type-caption">{children}</p>
}

/** What a view has to say about the weeks that it draws. */
export function WeekNotes({ notes }: { readonly notes: readonly string[] }) {
  return notes.map((note) => <ChartCaption key={note}>{note}</ChartCaption>)
}

interface TitledNoteCardProps {
  readonly title: string
  /** Stand under the text, each once. */
  readonly notes?: readonly string[]
  readonly children: ReactNode
}

export function TitledNoteCard({ title, notes = [], children }: TitledNoteCardProps) {
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <p className="text-muted">{children}</p>
        {[...new Set(notes)].map((note) => (
          <ChartCaption key={note}>{note}</ChartCaption>
        ))}
      </div>
    </ChatCard>
  )
}

interface ChartNoteProps extends Pick<TitledNoteCardProps, 'title' | 'notes'> {
  readonly message: string
}

/** Stands in for a chart that can't be drawn. */
export function ChartNote({ message, ...props }: ChartNoteProps) {
  return <TitledNoteCard {...props}>{message}</TitledNoteCard>
}

/** Stands in for a card that this board can't show. */
export function A2uiPrintUnsupported({ title }: { readonly title: string }) {
  return (
    <TitledNoteCard title={title}>
      This card isn’t available here. Open the dashboard on the web to use it.
    </TitledNoteCard>
  )
}
