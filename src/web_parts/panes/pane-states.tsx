/*
 * Draws what a pane shows instead of its content, while it loads and after a load that failed. The
 * wording and the retry come from the caller.
 */
import { passFocusOn } from '../../renderer/shared/focus/pass-focus-on'
import { FoundationButton } from '../kit/controls/foundation-button'

export function PaneLoading({ testId, children }: { readonly testId: string; readonly children: string }) {
  // A screen reader announces a status when it is idle.
  return (
    <p role="status" data-testid={testId} className="py-6 text-muted">
      {children}
    </p>
  )
}

type FailedProps = {
  readonly title: string
  readonly body: string
  readonly retryLabel: string
  readonly onRetry: () => void
}

export function PaneFailed({ title, body, retryLabel, onRetry }: FailedProps) {
  // An alert is announced at once, since the person has to act.
  return (
    <div ref={passFocusOn} role="alert" className="grid justify-items-center gap-1 px-6 py-12 text-center">
      <h2 className="type-heading">{title}</h2>
      <p className="text-muted">{body}</p>
      <FoundationButton size="lg" className="mt-4 h-11" onClick={onRetry}>
        {retryLabel}
      </FoundationButton>
    </div>
  )
}
