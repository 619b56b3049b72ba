import { useEffect, useEffectEvent, useRef } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { ChatCard } from '../../charts/card/chat-card'

type FailedPartProps = {
  readonly title: string
  /** Other data is a reason to try again. */
  readonly data: unknown
  readonly onRetry: () => void
}

/** Stands in for a card that crashed, or whose code couldn't be loaded. */
export function FailedPart({ title, data, onRetry }: FailedPartProps) {
  const failedWith = useRef(data)
  const retry = useEffectEvent(onRetry)
  useEffect(() => {
    if (data !== failedWith.current) retry()
  }, [data])
  return (
    <ChatCard tone="amber">
      <div className="grid justify-items-start gap-2 p-4">
        <p className="type-strong">{title}</p>
        <p className="text-secondary">This card couldn’t be shown.</p>
        <FoundationButton size="sm" onClick={onRetry}>
          Try again
        </FoundationButton>
      </div>
    </ChatCard>
  )
}
