import { Skeleton } from '../../../kit/controls/skeleton'
import { ChatCard } from './chat-card'

interface ChartLoadingProps {
  readonly label?: string
  readonly bodyLabel?: string
  /** Of the body, in px. */
  readonly height: number
}

/** Holds the place of a chart while its code loads. */
export function ChartLoading({ label = 'Loading chart', bodyLabel = 'Loading chart data', height }: ChartLoadingProps) {
  return (
    <ChatCard>
      <div className="grid gap-3 p-4">
        <Skeleton className="h-5 w-40 max-w-full" ariaLabel={label} />
        <div className="grid" style={{ height }}>
          <Skeleton ariaLabel={bodyLabel} />
        </div>
      </div>
    </ChatCard>
  )
}
