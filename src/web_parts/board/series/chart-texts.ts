/** Separates the lines of a hover readout. */
export const CHART_READOUT_SEPARATOR = '\n'
/** Stands in a readout where a measure has no value. */
export const MEASURE_GAP = '—'
/** The same, for screen readers. */
export const MEASURE_GAP_SPOKEN = 'no value'
/** Names the line that sums the stores, and the one that sums only those it can. */
export const SHOPIFY_ORDERS_STORE_TOTAL_LABEL = 'Total'
export const SHOPIFY_ORDERS_STORE_PARTIAL_TOTAL_LABEL = 'Total (partial)'
