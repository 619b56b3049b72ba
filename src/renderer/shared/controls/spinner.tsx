import { cx } from '../cx'

const SIZES = { small: 'size-3 border-[1.5px]', medium: 'size-4 border-2', large: 'size-5 border-2' }

/** A spinner in the current text colour, for buttons and small areas. With a label it is announced. */
export function Spinner({ size = 'medium', label }: { size?: keyof typeof SIZES; label?: string }) {
  const ring = (
    <span
      aria-hidden
      className={cx(
        'inline-block shrink-0 rounded-full border-current/25 border-t-current motion-safe:animate-spin',
        SIZES[size],
      )}
    />
  )
  if (!label) return ring
  return (
    <span role="status" className="relative inline-flex">
      {ring}
      <span className="sr-only">{label}</span>
    </span>
  )
}
