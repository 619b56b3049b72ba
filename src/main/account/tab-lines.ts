import type { CreditLine } from '../../bridge/account/account-settings'
import type { UsageTab } from './account-replies'

/** The rows of a tab, then one line for those left out, then what belongs to nobody. */
export function tabLines({ rows, rest, unassigned }: UsageTab): readonly CreditLine[] {
  const lines: CreditLine[] = [...rows]
  if (rest) lines.push({ label: `${rest.count.toLocaleString('en-US')} more`, detail: null, credits: rest.credits })
  if (unassigned) lines.push({ ...unassigned, detail: null })
  return lines
}
