import { connectorSource, type SourceEntries, type SourceEntry, workspaceSource } from './source-entry'

const sheetParam = (param: string) => ({ param, kind: 'connector_account', connectorType: 'google_sheets' }) as const

function sheetSource(...params: readonly string[]): SourceEntry {
  return connectorSource('google_sheets', {
    workspaceBoundParams: params.map(sheetParam),
    payloadIgnoresBlockShape: true,
  })
}

/** An agency's leadership figures, read from its Google Sheets, and the boards that are one whole page. */
export const AGENCY_SOURCES: SourceEntries = {
  'agency.leadership_model': sheetSource('spreadsheet_id'),
  'agency.leadership_board': sheetSource('spreadsheet_id', 'zelnor_spreadsheet_id'),
  'agency.zelnor_budget': sheetSource('spreadsheet_id'),
  'agency.zelnor_budget_margin': sheetSource('spreadsheet_id'),
  'agency.zelnor_budget_roster': sheetSource('spreadsheet_id'),
  'agency.zelnor_budget_line': sheetSource('spreadsheet_id'),
  'zarn.talvrenn_creative_board': workspaceSource({ payloadIgnoresBlockShape: true }),
  'zarn.pod_economics_cockpit': workspaceSource({ payloadIgnoresBlockShape: true }),
}
