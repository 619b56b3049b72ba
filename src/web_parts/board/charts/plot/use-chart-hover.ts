import { useCallback, useState } from 'react'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import type { ChartHover } from './chip-position'

/** What the chip of a chart says. It goes when the chart's readings change, or it would show an old figure. */
export function useChartHover(readings: readonly string[]) {
  const [hover, setHover] = useState<ChartHover | null>(null)
  const clearHover = useCallback(() => setHover(null), [])
  const drawn = readings.join(CHART_READOUT_SEPARATOR)
  const [lastDrawn, setLastDrawn] = useState(drawn)
  if (drawn !== lastDrawn) {
    setLastDrawn(drawn)
    setHover(null)
  }
  return { hover, setHover, clearHover }
}
