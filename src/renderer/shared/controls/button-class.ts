import { cx } from '../cx'

export type ButtonVariant = keyof typeof VARIANTS
export type ButtonSize = keyof typeof SIZES

const SOLID = 'border usable:active:scale-98 unusable:border-border unusable:bg-subtle unusable:text-secondary'
const RED = 'border usable:active:scale-98 unusable:opacity-40'
const VARIANTS = {
  /** The one main action of a screen. */
  primary: cx(SOLID, 'border-transparent bg-dark text-on-dark usable:hover:bg-primary'),
  secondary: cx(SOLID, 'border-border bg-surface text-secondary usable:hover:bg-subtle usable:hover:text-primary'),
  /** Opens a delete confirmation. */
  delete: cx(RED, 'border-destructive bg-surface text-destructive usable:hover:tone-red'),
  /** Confirms the delete: the only filled red button. */
  'confirm-delete': cx(RED, 'border-transparent bg-destructive text-on-dark'),
  /** Borderless, for toolbars. */
  quiet:
    'border border-transparent text-secondary usable:hover:bg-hover usable:active:bg-selected usable:active:text-primary chosen:bg-selected chosen:text-primary unusable:opacity-50',
  link: 'text-accent underline underline-offset-2 usable:hover:text-primary unusable:text-secondary unusable:no-underline',
}

// A busy button without an icon takes the spinner's room from its padding, so that it keeps its width.
const SPINNER_GAP = 'aria-busy:not-has-[>svg]:gap-1'
const SIZES = {
  /** Full width, for a button alone on a card. */
  default: 'min-h-10 w-full px-4 py-1',
  form: cx('min-h-9 px-4 py-1 aria-busy:not-has-[>svg]:px-2', SPINNER_GAP),
  bar: cx('min-h-8 px-3 py-1 aria-busy:not-has-[>svg]:px-1', SPINNER_GAP),
  small: cx('min-h-7 px-2.5 py-0.5 aria-busy:not-has-[>svg]:px-0.5', SPINNER_GAP),
  icon: 'size-8',
  'icon-small': 'size-7',
  'icon-form': 'size-9',
}

/** A button's classes, for links and other elements that must look like one. */
export function buttonClass(variant: ButtonVariant = 'primary', size: ButtonSize = 'default'): string {
  const isTextLink = variant === 'link' && size === 'default'
  return cx(
    'inline-flex shrink-0 select-none items-center justify-center gap-2 rounded-control type-strong transition duration-80',
    'unusable:cursor-not-allowed aria-busy:cursor-not-allowed any-pointer-coarse:min-h-11 any-pointer-coarse:min-w-11 aria-busy:[&>svg]:hidden',
    VARIANTS[variant],
    isTextLink ? 'min-h-6' : SIZES[size],
  )
}
