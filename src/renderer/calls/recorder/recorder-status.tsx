/*
 * Shows a short status line with a dot for recorder states that have an entry in a table, and
 * nothing for the others. A longer description, where there is one, is for screen readers.
 */
import { useId } from 'react'
import { cx } from '../../shared/cx'
import type { RecorderView } from '../../shared/reads/use-remote-state'

type StatusLineProps = { readonly ready: boolean; readonly text: string; readonly description?: string }

/**
 * Partial on purpose: a status without an entry gives undefined, which renders nothing. 'loading'
 * and 'off' therefore show neither a line here nor a notice.
 */
const STATUS_LINES: Partial<Record<RecorderView['status'], StatusLineProps>> = {
  idle: { ready: true, text: 'Ready to record' },
  starting: { ready: false, text: 'Getting ready to record…' },
  unsupported: {
    ready: false,
    text: "Recording isn't available on this computer",
    description: 'It works on Macs with Apple silicon and on Windows.',
  },
  'not-configured': { ready: false, text: "Call recording isn't available" },
}

/** A few words for the states that need no notice. */
export function RecorderStatus({ state }: { state: RecorderView }) {
  const line = STATUS_LINES[state.status]
  return line && <StatusLine {...line} />
}

function StatusLine({ ready, text, description }: StatusLineProps) {
  // The id ties the line to its hidden description. Without a description the attribute is left
  // out, so it doesn't point at nothing.
  const descriptionId = useId()
  return (
    <p
      aria-describedby={description && descriptionId}
      className="flex items-center gap-2 px-2 type-caption text-muted max-[56rem]:sr-only"
    >
      <span aria-hidden className={cx('size-1.5 shrink-0 rounded-full', ready ? 'bg-success' : 'bg-edge')} />
      {text}
      {description && (
        <span id={descriptionId} className="sr-only">
          {description}
        </span>
      )}
    </p>
  )
}
