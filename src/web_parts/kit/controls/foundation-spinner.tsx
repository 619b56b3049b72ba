/*
 * Translates this kit's size and tone names into the props of the shared `Spinner`. The "working"
 * variant returns early, so `size` and `tone` have no effect on it.
 */
import { cx } from '../../../renderer/shared/cx'
import { Spinner } from '../../../renderer/shared/states/spinner'

/**
 * The names are shifted by one: `sm`, the default, gives the shared `medium`, not its `small`.
 */
const SIZES = { xs: 'small', sm: 'medium', md: 'large' } as const
const TONES = { primary: 'text-primary', secondary: 'text-secondary', muted: 'text-muted', warning: 'text-warning' }

interface FoundationSpinnerProps {
  readonly size?: keyof typeof SIZES
  readonly tone?: keyof typeof TONES
  /** "working" has one size and tone. */
  readonly variant?: 'ring' | 'working'
  /** Announces it as a status. */
  readonly label?: string
  readonly className?: string
}

export function FoundationSpinner({
  size = 'sm',
  tone = 'primary',
  variant,
  label,
  className,
}: FoundationSpinnerProps) {
  if (variant === 'working') return <Spinner size="working" label={label} className={cx('text-accent', className)} />
  return <Spinner size={SIZES[size]} label={label} className={cx(TONES[tone], className)} />
}
