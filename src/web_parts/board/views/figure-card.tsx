import type { ReactNode } from 'react'
import { CardTitle } from '../charts/card/card-title'
import { ChatCard } from '../charts/card/chat-card'
import { type Figure, NO_FIGURE } from '../contract/figure-format'
import { StatSubLabel, StatValue } from '../tables/stat-value'

type FigureCardProps = {
  readonly title: string
  readonly figure: Figure
  /** The line under the figure. */
  readonly subLabel?: string | null | undefined
  /** What else there is to say. */
  readonly children?: ReactNode
}

/** One figure of a source. */
export function FigureCard({ title, figure, subLabel, children }: FigureCardProps) {
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <StatValue figure={figure} />
        {subLabel && <StatSubLabel>{subLabel}</StatSubLabel>}
        {children}
      </div>
    </ChatCard>
  )
}

/** A figure of a count, or a dash. */
export function countFigure(value: number | null): Figure {
  return value === null ? NO_FIGURE : { value, format: 'number' }
}
