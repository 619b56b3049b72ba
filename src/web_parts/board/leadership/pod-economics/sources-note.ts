/*
 * Writes the note on the sources of the cockpit's figures, with a headline and a list of lines.
 * The line on the totals comes first and is left out when it can't be told, then a line if the P+L
 * total is missing, and last the one on blank cells.
 */
import { roundCents } from '../../../kit/rounding'
import type { PodEconomicsView } from '../../cockpits/pod-economics/pod-economics-view'
import { formatMetricValue } from '../../contract/figure-format'
import { formatUsd } from '../view/figure-texts'
import { BLANK_CELL, POD_ECONOMICS_SHEET_COPY } from './pod-economics-sheet-copy'

type SheetTotals = PodEconomicsView['sheetTotals']

/** Where the cockpit's figures come from, and whether the sheet agrees with itself. */
export function podEconomicsSourcesNote(totals: SheetTotals): {
  readonly headline: string
  readonly lines: readonly string[]
} {
  return {
    headline: 'Revenue is from the Pod Economics tab, confirm with the sheet’s owner.',
    lines: [
      ...totalsLine(totals),
      ...(totals.plAugust === null ? [POD_ECONOMICS_SHEET_COPY.plTotal] : []),
      `Blank sheet cells show as ${BLANK_CELL}. A real zero shows as $0 or 0.`,
    ],
  }
}

/** Nothing while one of the two totals isn't known. */
function totalsLine({ podEconomics, clientReport, plAugust }: SheetTotals): readonly string[] {
  if (podEconomics === null || clientReport === null) return []
  // A missing P+L total doesn't stop the comparison. The other two are then compared alone, and
  // the line leaves the P+L out.
  const totals = [podEconomics, clientReport, ...(plAugust === null ? [] : [plAugust])]
  // The set holds one entry only if all the totals are equal once they are rounded, so binary
  // digits left by sums don't count as a disagreement.
  if (new Set(totals.map(roundCents)).size === 1) {
    return [`The sheet’s Pod Economics and Client Report totals agree: ${formatUsd(podEconomics)} / mo.`]
  }
  // A difference of cents has to be seen.
  const write = new Set(totals.map(formatUsd)).size === 1 ? withCents : formatUsd
  const pl = plAugust === null ? '' : `, P+L August ${write(plAugust)}`
  const tabs = `Pod Economics ${write(podEconomics)} / mo, Client Report ${write(clientReport)} / mo`
  return [`The sheet disagrees with itself: ${tabs}${pl}.`]
}

const withCents = (amount: number) => formatMetricValue(amount, 'currency', 'USD', 2)
