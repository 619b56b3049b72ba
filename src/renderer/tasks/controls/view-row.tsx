/*
 * Lays out the settings of a view's panel as rows and offers a segmented choice to put in them.
 * ViewSegment pairs values with their labels to make the options and passes its other props on
 * unchanged.
 */
import type { ReactNode } from 'react'
import { SegmentedRadio } from '../../shared/controls/segmented-radio'

/** A setting in a view's panel: its label in a column of fixed width, and its control. */
export function ViewRow({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="flex items-center gap-2">
      <span className="w-18 shrink-0 text-secondary">{label}</span>
      <div className="flex min-w-0 grow items-center gap-2">{children}</div>
    </div>
  )
}

type ViewSegmentProps<Value extends string> = {
  readonly label: string
  readonly labels: Readonly<Record<Value, string>>
  /**
   * The options appear in this order, and a value left out isn't offered.
   */
  readonly values: readonly Value[]
  readonly value: Value
  readonly onChange: (value: Value) => void
  readonly disabledReason?: string | null
}

export function ViewSegment<Value extends string>({ labels, values, ...radio }: ViewSegmentProps<Value>) {
  return <SegmentedRadio {...radio} options={values.map((value) => ({ value, label: labels[value] }))} fill />
}
