import { cx } from '../../shared/cx'
import { inboxPendingLabel, inboxPillText } from './count-text'

type Props = { readonly count: number | null; readonly placement?: 'inline' | 'corner' }

/** How much waits. It is hidden from screen readers: give its control the name from `inboxEntryName`. */
export function InboxPill({ count, placement = 'inline' }: Props) {
  const text = inboxPillText(count)
  if (count === null || text === null) return null
  return (
    <span
      aria-hidden
      // Generated content, so that the count is no part of the label that voice control goes by.
      data-count={text}
      data-tip={inboxPendingLabel(count, text)}
      className={cx(
        'inline-grid h-4 min-w-4 place-items-center rounded-full bg-dark px-1 font-semibold text-[0.625rem] text-on-dark tabular-nums leading-none after:content-[attr(data-count)]',
        placement === 'corner' && 'absolute -top-2 left-3.5',
      )}
    />
  )
}
