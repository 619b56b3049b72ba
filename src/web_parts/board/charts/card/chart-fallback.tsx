import type { ReactNode } from 'react'
import { ChartCaption } from './card-notes'

interface ChartFallbackProps {
  /** Why there is no chart. */
  readonly note: string
  /** What stands in for it. */
  readonly children: ReactNode
}

export function ChartFallback({ note, children }: ChartFallbackProps) {
  return (
    <div className="flex h-full min-w-0 flex-col">
      <div className="grid min-w-0 grow grid-cols-[minmax(0,1fr)]">{children}</div>
      <ChartCaption>{note}</ChartCaption>
    </div>
  )
}
