import type { ReactNode } from 'react'
import { CardColumn } from './card-column'
import { ChartCaption } from './card-notes'

interface ChartFallbackProps {
  /** Why there is no chart. */
  readonly note: string
  /** What stands in for it. */
  readonly children: ReactNode
}

export function ChartFallback({ note, children }: ChartFallbackProps) {
  return <CardColumn below={<ChartCaption>{note}</ChartCaption>}>{children}</CardColumn>
}
