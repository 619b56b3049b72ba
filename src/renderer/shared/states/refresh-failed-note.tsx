import { RetryButton } from '../controls/retry-button'

/** Shown beside cached content when refreshing it failed. */
export function RefreshFailedNote({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <div role="status" className="flex flex-wrap items-center gap-x-3 gap-y-1 text-secondary">
      {text}
      <RetryButton size="small" onClick={onRetry} />
    </div>
  )
}
