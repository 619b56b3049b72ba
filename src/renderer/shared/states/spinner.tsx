import { cx } from '../cx'

const SIZES = { small: 'size-3 border-[1.5px]', medium: 'size-4 border-2', large: 'size-5 border-2' }

const WORKING = 'size-2.75 border-[1.5px] border-dashed motion-safe:animate-[spin_2.4s_linear_infinite]'

type SpinnerProps = {
  /** "working" is the small, slow ring of an agent at work. */
  size?: keyof typeof SIZES | 'working'
  label?: string
  className?: string
}

/** A spinner in the current text colour, for buttons and small areas. With a label it is announced. */
export function Spinner({ size = 'medium', label, className }: SpinnerProps) {
  const ring = (
    <span
      aria-hidden
      className={cx(
        'inline-block shrink-0 rounded-full',
        size === 'working' ? WORKING : cx('border-current/25 border-t-current motion-safe:animate-spin', SIZES[size]),
        className,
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
