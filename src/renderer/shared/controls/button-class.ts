import { cx } from '../cx'

export type ButtonVariant = keyof typeof VARIANTS
export type ButtonSize = keyof typeof SIZES

const SLAB = 'border usable:active:scale-98 unusable:border-border unusable:bg-subtle unusable:text-secondary'
const RED = 'border usable:active:scale-98 unusable:opacity-40'
const VARIANTS = {
  /** The one main action of a screen. */
  primary: cx(SLAB, 'border-transparent bg-dark text-on-dark usable:hover:bg-primary'),
  secondary: cx(SLAB, 'border-border bg-surface text-secondary usable:hover:bg-subtle usable:hover:text-primary'),
  /** Opens the question whether to delete. */
  delete: cx(RED, 'border-destructive bg-surface text-destructive usable:hover:tone-red'),
  /** Answers that question: the only filled red. */
  'confirm-delete': cx(RED, 'border-transparent bg-destructive text-on-dark'),
  /** No edge: a tool beside others. */
  quiet:
    'border border-transparent text-secondary usable:hover:bg-hover usable:active:bg-selected usable:active:text-primary chosen:bg-selected chosen:text-primary unusable:opacity-50',
  link: 'text-accent underline underline-offset-2 usable:hover:text-primary unusable:text-secondary unusable:no-underline',
}

// A busy button without a picture finds room for its ring in its sides, so that it keeps its width.
const RING_ROOM = 'aria-busy:not-has-[>svg]:gap-1'
const SIZES = {
  /** Alone on a card: as wide as the card. */
  default: 'min-h-10 w-full px-4 py-1',
  form: cx('min-h-9 px-4 py-1 aria-busy:not-has-[>svg]:px-2', RING_ROOM),
  bar: cx('min-h-8 px-3 py-1 aria-busy:not-has-[>svg]:px-1', RING_ROOM),
  small: cx('min-h-7 px-2.5 py-0.5 aria-busy:not-has-[>svg]:px-0.5', RING_ROOM),
  icon: 'size-8',
  'icon-small': 'size-7',
}

/** The look of a button, for links and others that must look like one. */
export function buttonClass(variant: ButtonVariant = 'primary', size: ButtonSize = 'default'): string {
  const isTextLink = variant === 'link' && size === 'default'
  return cx(
    'inline-flex shrink-0 select-none items-center justify-center gap-2 rounded-control type-strong transition duration-80',
    'unusable:cursor-not-allowed aria-busy:cursor-not-allowed any-pointer-coarse:min-h-11 any-pointer-coarse:min-w-11 aria-busy:[&>svg]:hidden',
    VARIANTS[variant],
    isTextLink ? 'min-h-6' : SIZES[size],
  )
}
