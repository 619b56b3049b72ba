import { RetryButton } from './retry-button'

/** Replaces content that failed to load: the message and a retry button. */
export function FailedState({ children, onRetry, busy }: { children: string; onRetry: () => void; busy?: boolean }) {
  return (
    <div className="grid justify-items-center gap-3 px-6 py-12 text-center">
      <p role="alert" className="max-w-96 text-secondary">
        {children}
      </p>
      <RetryButton busy={busy} onClick={onRetry} />
    </div>
  )
}
