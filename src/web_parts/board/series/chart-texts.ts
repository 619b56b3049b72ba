/** Separates the lines of a hover readout. */
export const CHART_READOUT_SEPARATOR = '\n'
/** Stands in a readout where a measure has no value. */
export const MEASURE_GAP = '—'
/** The same, for screen readers. */
export const MEASURE_GAP_SPOKEN = 'no value'
