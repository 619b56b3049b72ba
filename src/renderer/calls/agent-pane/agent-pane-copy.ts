/**
 * Holds the fixed texts of the pane beside a call.
 */
export const AGENT_PANE_COPY = {
  regionLabel: 'Notes on this call',
  tablistLabel: 'Notes',
  summaryTab: 'Summary',
  summaryLabel: 'Summary',
  summaryEmpty: 'There was nothing to sum up.',
  askTab: 'Ask about this call',
}
