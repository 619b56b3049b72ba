/** The parts of the board: where each one stands, and its title. */
export const LEADERSHIP_BOARD_SECTIONS = {
  header: { region: 'header', heading: '' },
  kpis: { region: 'kpis', heading: 'Month at a glance' },
  clients: { region: 'clients', heading: 'Clients' },
  harvest: { region: 'harvest', heading: 'Harvest hours' },
  roster: { region: 'roster', heading: 'Team roster' },
  waterfall: { region: 'waterfall', heading: 'From revenue to profit' },
  target: { region: 'target', heading: 'Revenue target' },
  production: { region: 'production', heading: 'Production hours' },
  builds: { region: 'builds', heading: 'Builds' },
  roles: { region: 'roles', heading: 'Role demand' },
  costs: { region: 'costs', heading: 'Fixed costs' },
} as const

/**
 * Wording for what the budget sheet adds to the panels. One entry can serve in two places: the
 * builds text is both the sub-heading above the table of months and that table's accessible label,
 * so an edit changes both. The margins text heads the budget lines under the revenue target.
 */
export const ZELNOR_BUDGET_COPY = {
  builds: 'Builds by month on the budget sheet',
  margins: 'Margins on the budget sheet',
  waterfall: 'Waterfall on the budget sheet',
  commissionsScale: 'Commissions scale',
  commissionsScaleLabel: 'Commissions scale in percent',
  commissionsScaleNote: 'The share of the forecast commissions that this board counts.',
  teamTotal: 'Whole team',
}
