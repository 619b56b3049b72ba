/** Charts of the books draw the profit and loss alone. */
export const PROFIT_AND_LOSS_FEED_PRECONDITIONS = [
  { source: 'quickbooks.report', param: 'report', requiredValue: 'profit_and_loss' },
] as const

/**
 * What a component that draws no data can do.
 *
 * @public
 */
export const NO_DATA = { viewKind: null, series: 'none' } as const
