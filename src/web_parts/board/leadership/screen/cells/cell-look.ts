import { cx } from '../../../../../renderer/shared/cx'

/** A value that can be changed. It reads as text until the pointer or the focus is there. */
const QUIET_CONTROL_CLASS =
  'min-h-7 min-w-0 rounded-control border border-transparent bg-transparent px-1.5 py-0.5 type-body text-primary outline-hidden transition-colors duration-80 group-hover/row:border-border hover:border-edge focus:border-primary focus:bg-surface focus:ring-1 focus:ring-primary aria-invalid:border-destructive aria-invalid:focus:ring-destructive any-pointer-coarse:min-h-11'

type ControlLook = { readonly changed: boolean; readonly numeric?: boolean; readonly fill?: boolean }

export function controlClass({ changed, numeric = false, fill = true }: ControlLook): string {
  return cx(
    QUIET_CONTROL_CLASS,
    changed && 'text-accent type-strong',
    numeric && 'text-right tabular-nums',
    fill && 'w-full flex-1',
  )
}

export type Option = { readonly value: string; readonly label: string }
