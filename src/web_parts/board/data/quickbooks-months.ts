/** Whether a chart of this report shows one figure per month. Cards and tables read the books for any dates. */
export function quickbooksReportAsksForMonths(report: unknown, bindKind: string): boolean {
  return report === 'profit_and_loss' && bindKind !== 'metric' && bindKind !== 'table'
}
