import { RetryButton } from '../../../renderer/shared/controls/retry-button'
import { FoundationSpinner } from '../../kit/controls/foundation-spinner'

export function HistoryLoading({ label }: { label: string }) {
  return (
    <div className="flex justify-center py-12">
      <FoundationSpinner size="md" tone="muted" label={label} />
    </div>
  )
}

export function HistoryFailed({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <div className="grid justify-items-center gap-4 py-12">
      <p role="alert" className="text-secondary">
        {text}
      </p>
      <RetryButton onClick={() => onRetry()} />
    </div>
  )
}
