import { cx } from '../cx'

/** The outcome of something that was done in a panel or dialog. */
export type PanelMessage = { readonly text: string; readonly tone: keyof typeof TONE_CLASS }

const TONE_CLASS = { success: 'text-success', info: 'text-info', error: 'text-destructive' }

/**
 * Shows an outcome where it happened, and takes no room without one. The status line stays in place while it is empty:
 * screen readers only announce changes to a region that was already there.
 */
export function ReviewMessageLine({ message }: { readonly message: PanelMessage | null }) {
  const isError = message?.tone === 'error'
  return (
    <div className={message ? cx('wrap-anywhere', TONE_CLASS[message.tone]) : 'sr-only'}>
      {isError && <p role="alert">{message.text}</p>}
      <p role="status">{isError ? null : message?.text}</p>
    </div>
  )
}
