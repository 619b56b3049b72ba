/*
 * Turns the agency descriptions and param schemas into registry entries keyed by source id. The
 * sheet sources share one builder, which makes each a Google Sheets connector source with rows and
 * lists the params that hold a sheet id, as these must belong to the workspace. Two further
 * entries are workspace figures that need no connector. Everything is built when the module loads,
 * so the constants have to stand above the object that collects them.
 */
import { describeDatasetFigureForLlm } from '../datasets/describe-dataset'
import {
  agencyLeadershipBoardParamsSchema,
  leadershipModelParamsSchema,
  zelnorBudgetLineParamsSchema,
  zelnorBudgetMarginParamsSchema,
  zelnorBudgetParamsSchema,
  zelnorBudgetRosterParamsSchema,
} from './agency-params'
import {
  BOARD_DESCRIPTION,
  BUDGET_DESCRIPTION,
  LINE_DESCRIPTION,
  MARGIN_DESCRIPTION,
  MODEL_DESCRIPTION,
  ROSTER_DESCRIPTION,
} from './agency-source-descriptions'
import { connectorSource, type SourceEntries, type SourceEntry, workspaceSource } from './source-entry'

/** @public */
export const AGENCY_LEADERSHIP_BOARD_SOURCE_ID = 'agency.leadership_board'
const AGENCY_ZELNOR_BUDGET_MARGIN_SOURCE_ID = 'agency.zelnor_budget_margin'
const AGENCY_ZELNOR_BUDGET_ROSTER_SOURCE_ID = 'agency.zelnor_budget_roster'

const SHEET_RULES =
  '"spreadsheet_id" is the id from the sheet\'s address: find it with the tool "drive_find_file", or ask for a link to the sheet. Never guess it. The data is for leadership only: owners and admins see it.'

/**
 * Without "as const" the kind would widen to a plain string and no longer fit WorkspaceBoundParam.
 */
const sheetParam = (param: string) => ({ param, kind: 'connector_account', connectorType: 'google_sheets' }) as const

/**
 * Description and schema are compulsory here, though SourceEntry leaves both optional.
 * "spreadsheet_id" is bound for each source built here; further arguments add to it, so one extra
 * name gives two bound params.
 */
function sheetSource(
  { description, paramsSchema }: Required<Pick<SourceEntry, 'description' | 'paramsSchema'>>,
  ...moreSheetParams: readonly string[]
): SourceEntry {
  return connectorSource('google_sheets', 'rows', {
    description,
    paramsSchema,
    workspaceBoundParams: ['spreadsheet_id', ...moreSheetParams].map(sheetParam),
    payloadIgnoresBlockShape: true,
  })
}

/**
 * For sources that answer with tables: what is read, then the sheet rules, then how a figure is
 * drawn from the table.
 */
const tableDescription = (text: string) => [text, SHEET_RULES, describeDatasetFigureForLlm('the table')].join(' ')

const AGENCY_LEADERSHIP_MODEL_SOURCE = sheetSource({
  description: tableDescription(MODEL_DESCRIPTION),
  paramsSchema: leadershipModelParamsSchema,
})

/**
 * Leaves out the guidance on figures, because this payload is a whole page. The second sheet id is
 * passed on so that it is bound to the workspace like the first.
 */
const AGENCY_LEADERSHIP_BOARD_SOURCE = sheetSource(
  { description: [BOARD_DESCRIPTION, SHEET_RULES].join(' '), paramsSchema: agencyLeadershipBoardParamsSchema },
  'zelnor_spreadsheet_id',
)

const AGENCY_ZELNOR_BUDGET_SOURCE = sheetSource({
  description: tableDescription(BUDGET_DESCRIPTION),
  paramsSchema: zelnorBudgetParamsSchema,
})

const AGENCY_ZELNOR_BUDGET_MARGIN_SOURCE = sheetSource({
  description: tableDescription(MARGIN_DESCRIPTION),
  paramsSchema: zelnorBudgetMarginParamsSchema,
})

const AGENCY_ZELNOR_BUDGET_ROSTER_SOURCE = sheetSource({
  description: tableDescription(ROSTER_DESCRIPTION),
  paramsSchema: zelnorBudgetRosterParamsSchema,
})

const AGENCY_ZELNOR_BUDGET_LINE_SOURCE = sheetSource({
  description: tableDescription(LINE_DESCRIPTION),
  paramsSchema: zelnorBudgetLineParamsSchema,
})

/** An agency's leadership figures, read from its Google Sheets, and the boards that are one whole page. */
export const AGENCY_SOURCES: SourceEntries = {
  'agency.leadership_model': AGENCY_LEADERSHIP_MODEL_SOURCE,
  [AGENCY_LEADERSHIP_BOARD_SOURCE_ID]: AGENCY_LEADERSHIP_BOARD_SOURCE,
  'agency.zelnor_budget': AGENCY_ZELNOR_BUDGET_SOURCE,
  [AGENCY_ZELNOR_BUDGET_MARGIN_SOURCE_ID]: AGENCY_ZELNOR_BUDGET_MARGIN_SOURCE,
  [AGENCY_ZELNOR_BUDGET_ROSTER_SOURCE_ID]: AGENCY_ZELNOR_BUDGET_ROSTER_SOURCE,
  'agency.zelnor_budget_line': AGENCY_ZELNOR_BUDGET_LINE_SOURCE,
  'zarn.talvrenn_creative_board': workspaceSource('figure', { payloadIgnoresBlockShape: true }),
  'zarn.pod_economics_cockpit': workspaceSource('figure', { payloadIgnoresBlockShape: true }),
}
