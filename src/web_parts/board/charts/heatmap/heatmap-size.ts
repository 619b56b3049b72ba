/** In px. Fingers need taller cells. */
export const HEATMAP_CELL_HEIGHT = 24
export const HEATMAP_CELL_HEIGHT_COARSE = 44
export const HEATMAP_CELL_GAP = 2
export const HEATMAP_AXIS_HEIGHT = 18

/**
 * The last row brings a gap too: 3 rows of 24 give 3 * 26 + 18 = 96.
 */
export function heatmapChartHeight(rowCount: number, cellHeight: number): number {
  return rowCount * (cellHeight + HEATMAP_CELL_GAP) + HEATMAP_AXIS_HEIGHT
}
