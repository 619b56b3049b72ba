// What the sections that read their own data are made of: attachments, lists, links, followers, repeat and history.
import type { MouseEvent, ReactNode } from 'react'
import { Button, type ButtonProps } from '../../shared/controls/button'
import { heldBack } from '../../shared/controls/held-back'
import { cx } from '../../shared/cx'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { SectionHead } from './panel-parts'

export const CHIP_ROW_CLASS = 'flex flex-wrap items-center gap-1.5'

type PanelSectionProps = { id: string; icon: TaskIconName; heading: string; children: ReactNode }

/** `id` is that of its heading. */
export function PanelSection({ id, icon, heading, children }: PanelSectionProps) {
  return (
    <section aria-labelledby={id} tabIndex={-1} className="grid grid-cols-1 gap-1 outline-hidden">
      <SectionHead id={id} icon={icon} title={heading} />
      {children}
    </section>
  )
}

/** For a control that its own press removes: the focus stays in the section. */
export function focusSection({ currentTarget }: { readonly currentTarget: Element }) {
  currentTarget.closest('section')?.focus({ preventScroll: true })
}

export function StatusLine({ isError = false, children }: { isError?: boolean; children: string }) {
  return (
    <p role="status" className={cx('py-1 wrap-anywhere', isError ? 'text-destructive' : 'text-muted')}>
      {children}
    </p>
  )
}

type ReadFailedProps = { copy: { readonly loadFailed: string; readonly retry: string }; onRetry: () => void }

export function ReadFailed({ copy, onRetry }: ReadFailedProps) {
  return (
    <div className="flex items-center justify-between gap-3">
      <p className="text-secondary">{copy.loadFailed}</p>
      <Button variant="secondary" size="small" onClick={() => onRetry()}>
        {copy.retry}
      </Button>
    </div>
  )
}

export function Chip({ tip, children }: { tip?: string; children: ReactNode }) {
  return (
    <span
      data-tip={tip}
      className="inline-flex min-h-7 max-w-full items-center gap-1.5 rounded-control border border-border px-2 type-caption"
    >
      {children}
    </span>
  )
}

type ChipRemoveProps = {
  readonly label: string
  /** The tooltip, if it isn't the label. */
  readonly tip?: string | null
  readonly disabledReason: string | null
  readonly onRemove: () => void
}

/** The cross at the end of a chip. */
export function ChipRemove({ label, tip, disabledReason, onRemove }: ChipRemoveProps) {
  function remove(event: MouseEvent) {
    focusSection(event)
    onRemove()
  }
  return (
    <button
      type="button"
      aria-label={label}
      data-tip={tip ?? label}
      onClick={remove}
      {...heldBack(disabledReason)}
      className="touch-target -mr-1.75 -ml-0.5 grid size-6 shrink-0 place-items-center rounded-tick text-muted unusable:cursor-not-allowed unusable:opacity-50 usable:hover:bg-hover usable:hover:text-primary"
    >
      <TaskIcon name="close" className="size-3" />
    </button>
  )
}

/** A quiet button that stands in a row of chips. */
export function ChipButton({ icon, children, ...button }: ButtonProps & { icon: TaskIconName }) {
  return (
    <Button variant="quiet" size="small" {...button}>
      <TaskIcon name={icon} className="size-3.5" />
      {children}
    </Button>
  )
}

type RadioPillsProps<Value extends string> = {
  readonly label: string
  readonly values: readonly Value[]
  readonly labels: Readonly<Record<Value, string>>
  readonly chosen: Value
  readonly onChoose: (value: Value) => void
}

/** One choice among a few, in a picker card. Each is a Tab stop of its own. */
export function RadioPills<Value extends string>({ label, values, labels, chosen, onChoose }: RadioPillsProps<Value>) {
  return (
    <div role="radiogroup" aria-label={label} className="flex gap-1">
      {values.map((value) => (
        <Button
          key={value}
          role="radio"
          variant="quiet"
          size="small"
          aria-checked={value === chosen}
          onClick={() => onChoose(value)}
        >
          {labels[value]}
        </Button>
      ))}
    </div>
  )
}
