// The small pieces that the panel's sections are laid out with.
import type { ComponentProps, ReactNode } from 'react'
import { heldBack } from '../../shared/controls/held-back'
import { cx } from '../../shared/cx'
import { PANEL_COPY } from '../../shared/tasks/panel-copy'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { CutText } from '../pickers/picker-list'

/** Its padding hangs out to the left, so that the text lines up with plain text above and below. */
const VALUE_BOX = '-ml-2 min-h-8 rounded-control px-2 py-1.25 any-pointer-coarse:min-h-11'

/** An input that looks like text until it is pointed at or has the focus. */
export const QUIET_INPUT_CLASS = cx(
  VALUE_BOX,
  'min-w-0 outline-hidden transition-colors duration-80 placeholder:text-muted not-read-only:not-focus:hover:bg-hover focus:inset-ring-2 focus:inset-ring-primary aria-invalid:inset-ring-2 aria-invalid:inset-ring-destructive',
)

/** Why a control is off, or null. */
export const viewOnlyUnless = (canEdit: boolean) => (canEdit ? null : PANEL_COPY.viewOnly)

/** One field: its icon and name, then its value. */
export function Row({ icon, label, children }: { icon: TaskIconName; label: string; children?: ReactNode }) {
  return (
    <div className="flex items-start gap-4">
      <span className="flex min-h-8 w-32 shrink-0 items-center gap-2 text-secondary any-pointer-coarse:min-h-11">
        <TaskIcon name={icon} className="size-3.5 text-muted" />
        <CutText>{label}</CutText>
      </span>
      {/* It takes the focus from a control that is left by a key, or that goes away. */}
      <div
        data-row-value
        tabIndex={-1}
        className="flex min-h-8 min-w-0 grow flex-wrap items-center gap-x-1 outline-hidden"
      >
        {children}
      </div>
    </div>
  )
}

/** For a control of a `Row` that its own press removes. */
export function focusRow({ currentTarget }: { readonly currentTarget: Element }) {
  currentTarget.closest<HTMLElement>('[data-row-value]')?.focus({ preventScroll: true })
}

type ValueButtonProps = ComponentProps<'button'> & { readonly disabledReason?: string | null }

/** A value that opens its menu. Disabled, it keeps its colours: a viewer is there to read it. */
export function ValueButton({ disabledReason, className, ...button }: ValueButtonProps) {
  return (
    <button
      type="button"
      {...button}
      {...heldBack(disabledReason)}
      className={cx(
        VALUE_BOX,
        'relative inline-flex max-w-full items-center gap-2 -outline-offset-2 transition-colors duration-80 unusable:cursor-not-allowed usable:hover:bg-hover usable:hover:[--muted:var(--secondary)] chosen:bg-selected chosen:[--muted:var(--secondary)]',
        className,
      )}
    />
  )
}

export function EmptyValue({ children = PANEL_COPY.noDate }: { children?: string }) {
  return <span className="text-muted">{children}</span>
}

type SectionHeadProps = {
  readonly id?: string
  readonly icon: TaskIconName
  readonly title: string
  /** A count or a total. */
  readonly note?: string | null
  /** A button at the end. */
  readonly children?: ReactNode
}

export function SectionHead({ id, icon, title, note, children }: SectionHeadProps) {
  return (
    <div className="flex min-h-8 items-center justify-between gap-2">
      <h3 id={id} className="flex items-center gap-2 type-strong">
        <TaskIcon name={icon} className="size-3.5 text-muted" />
        {title} {note && <span className="text-muted tabular-nums type-caption">{note}</span>}
      </h3>
      {children}
    </div>
  )
}

export function FieldError({ children }: { children: string }) {
  return (
    <p role="alert" className="w-full py-1 text-destructive wrap-anywhere type-caption">
      {children}
    </p>
  )
}
