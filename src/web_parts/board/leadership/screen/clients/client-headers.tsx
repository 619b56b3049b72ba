/*
 * Holds the column names and the source tip that the client tables share, and draws a column's
 * name with the chip of its source beside it.
 */
import type { SourceKind } from '../cells/source-marks'
import { SourceChip } from '../cells/source-marks'

export const CLIENT_HEADERS = {
  client: 'Client',
  mix: 'Mix',
  complexity: 'Complexity',
  retainer: 'Retainer / mo',
  accountManager: 'Account manager',
  croStrategist: 'CRO strategist',
  retentionStrategist: 'Retention strategist',
  included: 'Included hrs',
  actual: 'Actual hrs',
  overage: 'Overage',
  remove: 'Remove',
}
export const ACTUAL_HOURS_SOURCE_TIP = 'A leader can type other hours, which then count in their place.'

type SourcedHeaderProps = { readonly text: string; readonly source: SourceKind; readonly why: string }

/** A column's name, with the source of its figures. */
export function SourcedHeader({ text, source, why }: SourcedHeaderProps) {
  // The chip shows just its icon, so the column's name is also passed to it as its label.
  return (
    <span className="inline-flex items-center justify-end gap-1.5">
      {text}
      <SourceChip source={source} why={why} iconOnly label={text} />
    </span>
  )
}
