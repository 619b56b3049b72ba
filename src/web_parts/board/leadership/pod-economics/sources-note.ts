import { roundCents } from '../../../kit/rounding'
import type { PodEconomicsView } from '../../cockpits/pod-economics/pod-economics-view'
import { formatUsd } from '../view/figure-texts'
import { BLANK_CELL, POD_ECONOMICS_SHEET_COPY } from './pod-economics-sheet-copy'

/** Where the cockpit's figures come from, and whether the sheet agrees with itself. */
export function podEconomicsSourcesNote({ podEconomics, clientReport, plAugust }: PodEconomicsView['sheetTotals']): {
  readonly headline: string
  readonly lines: readonly string[]
} {
  const isSame = (total: number | null) => total === null || roundCents(total) === roundCents(podEconomics)
  const agrees = isSame(clientReport) && isSame(plAugust)
  const pl = plAugust === null ? '' : `, P+L August ${formatUsd(plAugust)}`
  const tabs = `Pod Economics ${formatUsd(podEconomics)} / mo, Client Report ${formatUsd(clientReport)} / mo`
  return {
    headline: 'Revenue is from the Pod Economics tab, confirm with the sheet’s owner.',
    lines: [
      agrees
        ? `The sheet’s Pod Economics and Client Report totals agree: ${formatUsd(podEconomics)} / mo.`
        : `The sheet disagrees with itself: ${tabs}${pl}.`,
      ...(plAugust === null ? [POD_ECONOMICS_SHEET_COPY.plTotal] : []),
      `Blank sheet cells show as ${BLANK_CELL}. A real zero shows as $0 or 0.`,
    ],
  }
}
