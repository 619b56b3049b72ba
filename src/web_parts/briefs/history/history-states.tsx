/*
 * The waiting and the failed state that the history's views share, each with wording handed in by
 * the caller.
 */
import { FailedState } from '../../../renderer/shared/states/failed-state'
import { FoundationSpinner } from '../../kit/controls/foundation-spinner'

export function HistoryLoading({ label }: { label: string }) {
  return (
    <div className="flex justify-center py-12">
      <FoundationSpinner size="md" tone="muted" label={label} />
    </div>
  )
}

export function HistoryFailed({ text, onRetry }: { text: string; onRetry: () => void }) {
  // The wrapper drops whatever arguments the callback gets.
  return <FailedState onRetry={() => onRetry()}>{text}</FailedState>
}
