import { RetryButton } from '../controls/retry-button'

/** Shown beside cached content when refreshing it failed. */
export function RefreshFailedNote({ text, busy, onRetry }: { text: string; busy?: boolean; onRetry: () => void }) {
  return (
    <div role="status" className="flex flex-wrap items-center gap-x-3 gap-y-1 text-secondary">
      {text}
      <RetryButton size="small" busy={busy} onClick={onRetry} />
    </div>
  )
}
