import { cx } from '../cx'

/** A tab in the row over a space, folder or list. Its line covers the row's own. */
export function spaceTabClassName(selected: boolean): string {
  return cx(
    'relative flex min-h-10 shrink-0 items-center gap-1.5 whitespace-nowrap rounded-control px-2 -outline-offset-2 transition-colors duration-80 type-strong any-pointer-coarse:min-h-11',
    selected
      ? 'text-primary after:absolute after:inset-x-2 after:bottom-0 after:border-primary after:border-b-2'
      : 'text-secondary hover:text-primary',
  )
}
