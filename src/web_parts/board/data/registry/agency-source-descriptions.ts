/*
 * Builds the prose that tells board-writing agents what each agency sheet source reads, which
 * params it takes and which tables and columns it answers with. Each constant is put together
 * once, when the module loads, by joining its sentences with single spaces, so it reaches the
 * registry as one paragraph. Only strings are made here: nothing compares them with the readers or
 * the param schemas. A table, column or param that is renamed elsewhere therefore has to be
 * renamed in this text by hand, or agents will go on asking for the old name.
 */
import { MAX_DATASET_CELL_CHARS } from '../datasets/dataset-limits'

/** What agents that write boards read about an agency's sheets. */

const lines = (...sentences: readonly string[]) => sentences.join(' ')

/**
 * Quoted names are literal values that an agent copies into a card, so their spelling and case
 * matter as much as in code. For a KPI tile, a "rows" filter with "column" set to "figure" and
 * "in" set to ["Total MRR"] leaves one row, and "column" set to "value" then picks its number.
 * Keep the sentence about points in step with the payload: if the same margin came as 0.368
 * instead of 36.8, agents would describe it wrongly by a factor of 100. Missing hours are
 * described as n/a so that they are not taken for zero hours.
 */
export const MODEL_DESCRIPTION = lines(
  "An agency's leadership model: retainer accounts, MRR, gross and operating margin, the revenue needed for the target margin, people's load, and FTE demand against supply.",
  "It is worked out from one Google Sheet that follows the leadership board's column contract, with the tabs Clients, Roster, Production, Costs, Builds, Assumptions and Leadership. Use it for that sheet only.",
  '"month" is "YYYY-MM" and defaults to the latest month on the Clients tab. "table" is one of these.',
  '"headline": the columns "figure" and "value", one row per headline figure. A KPI tile selects its row with a "rows" filter whose "column" is "figure" and whose "in" list holds the figure\'s name, such as "Total MRR", and sets "column" to "value". Percentages are in points: 36.8 means 36.8%.',
  '"clients": one row per client with service mix, retainer, people, included and actual hours, and overage billing.',
  '"team_roster": accounts today and planned, capacity and revenue managed per person. Never a salary.',
  '"cost_margin_lines": the columns "line", "line_type", "amount_per_month" and "order".',
  '"assumptions": the columns "group", "assumption", "value" and "source" ("Sheet" or "Model default").',
  '"leadership_time": percent on delivery and on running the business.',
  '"role_demand_supply": "demand_fte", "supply_fte" and "gap_fte" per role.',
  'Every table of one sheet and month comes from one read of the sheet, and says when it was read.',
  'Hours worked come from Harvest for that month; the sheet\'s optional "Harvest mapping" tab matches Harvest clients and people to the sheet. When Harvest is not connected or cannot be read, figures about hours show as n/a and the tables say why.',
  'Harvest hours whose client or person is not on the sheet are listed, and shown in the headline rows "Harvest - hours with no matching client" and "Harvest - hours with no matching person".',
)

/**
 * The text covers two ways to draw one page. The sentences before "zelnor_spreadsheet_id" describe
 * the leadership sheet, and those from there on describe the board drawn from the budget sheet
 * alone. "month" is explained in both halves because its default differs: the latest month on the
 * Clients tab in the first, the newest month not after today in the second. In the second, a board
 * opened in May 2026 shows 2026-05, although the tab runs to March 2027. The excluded people and
 * the basis note belong to the second half only, so a sentence moved between the halves changes
 * its meaning.
 */
export const BOARD_DESCRIPTION = lines(
  "An agency's whole leadership board page for one month: headline tiles, client list, team roster with salaries, cost and margin waterfall, where revenue needs to be, production hours, builds, role demand against supply, fixed costs, and the leadership time split. Each figure has its change against the month before.",
  'It comes from the same sheet as "agency.leadership_model". Use it for that sheet only. "month" defaults to the latest month on the Clients tab.',
  'The payload is the page itself, "data.board", not a table: only the leadership board block draws it, never a table, figure or chart.',
  'Changes are blank when the sheet has no rows for the month before. Hours come from Harvest for both months; without Harvest, figures about hours show as n/a and the board says why.',
  '"zelnor_spreadsheet_id" is the id of the agency\'s Zelnor Budget sheet, the one that "agency.zelnor_budget" reads. When it is set, the whole board is drawn from that sheet alone, and "spreadsheet_id" is not needed and never read.',
  "On such a board the clients are the Revenue tab's accounts, with business unit, service line, status, the month's revenue and the pricing columns. The months are the Revenue tab's, January 2026 to March 2027; \"month\" picks one and defaults to the newest not after today.",
  'The team roster is the sheet\'s Resource Mapping: the people the board does not leave out, with role, monthly cost and Capacity per FTE. Leadership and admin is Grow Data plus Build Data "Administrative & Operations Allocation". The costs are Monthly Summary\'s "Total COGS" and "Total Operating Expense". Builds come from Build Data, the account capacities and pricing floors from Grow Contribution Margin.',
  "The Grow and Build contribution margins are shown against the 20% target, with the commissions: actual, or on forecast months projected at the board's commissions percent.",
  'What the budget sheet does not have shows n/a: who works on each client, production hours, role demand, the overage and offshore rates, build design and developer costs. The owner may type the rates and build costs on the board.',
  "Harvest clients are matched to the Revenue accounts and Harvest people to the roster. A left-out person's hours are counted on one line with no name.",
  "Every change made on such a board is kept on the board under the budget sheet's id, and never written to the sheet.",
  '"zelnor_excluded_people" lists the people the board leaves out of the roster, as their names appear on the Resource Mapping tab. Without it no pay is shown for anyone. Never fill it in yourself: ask who the board must leave out.',
  '"zelnor_basis_note" is the sentence shown under the margins. Both need "zelnor_spreadsheet_id".',
)

/**
 * The tables cover different spans, so a change of year touches several sentences. "monthly" has
 * the 12 months of 2026, while "commissions" has 15: 12 actual and 3 forecast. In "commissions",
 * null and n/a differ: the row for 2026-05 has a null forecast because that month belongs to the
 * actual column, whereas n/a means that the month's sum could not be worked out. Clients are
 * merged by name, so two rows of one name with monthly retainers of 1,000 and 2,000 become one row
 * with 3,000. Cost columns are filled for the summary month alone, which the sheet chooses, not a
 * param.
 */
export const BUDGET_DESCRIPTION = lines(
  "The totals of an agency's budget sheet laid out as the Zelnor Budget: revenue by business unit (Grow, Build, Corporate) for each month of 2026, and, for the one month that the sheet's summary shows, direct personnel, other direct costs, contribution, administrative and operating contribution. Use it for that sheet only.",
  'Only the tabs "Consensed Monthly Summary" and "Revenue" are read, and never the Revenue tab\'s notes column. There is no month param: the sheet picks the month itself, in cell B2 of its summary tab.',
  '"monthly": twelve rows, "month" "2026-01" to "2026-12", with the columns "grow_revenue", "build_revenue", "corporate_revenue", "combined_revenue", "grow_direct_personnel", "build_direct_personnel", "grow_other_direct_costs", "build_other_direct_costs", "grow_contribution", "build_contribution", "administrative", "operating_contribution" and "source".',
  "The summary month's Grow, Build and Combined revenue come from the summary tab; every other month's, and Corporate's always, are added up from the Revenue tab. Costs, contribution and administrative are known for the summary month only, and n/a for the rest.",
  '"month_summary": the summary month\'s nine lines, with the columns "line", "grow", "build", "combined" and "order". Percentages are in points.',
  '"clients": one row per active-retainer client, rows with the same client name added together, one stable id per name: "client_id", "client", "group" ("Legacy / Other" for the Legacy and Other service lines), "service_line", "business_unit", "included_hours", "retainer_this_month" and "retainer_total".',
  '"commissions": fifteen rows, "month" "2026-01" to "2027-03", with the columns "commissions_actual" (January to December 2026; null for 2027), "commissions_forecast" (January to March 2027; null for 2026) and "kind" ("actual" or "forecast"). Each month\'s Revenue-tab rows of type Commission are added up over every status and business unit; n/a when one of those cells is not a number, or the tab has no column for the month.',
  'These are commissions earned. "Commissions Paid" is the separate source "agency.zelnor_budget_line".',
  'Every table comes from one read of the sheet per draw, and says when it was read.',
)

/**
 * A gap is the margin minus 20, in points: a margin of -4.8 gives -24.8, and one of 23 gives 3.
 * That is why a blank cell must be n/a and not 0, since a 0 would show as a gap of -20 that nobody
 * measured. The length of the basis note is taken from the shared dataset cell limit, because the
 * note travels as a cell on each of the twelve rows; the sentence follows when that limit changes.
 * The target of 20 is plain text here, so a new target has to be written in by hand.
 */
export const MARGIN_DESCRIPTION = lines(
  'The contribution margin of the Grow and Build business units for each month of 2026, from the tabs "Grow Contribution Margin" and "Build Contribution Margin" of the agency\'s budget sheet. Use it for that sheet only.',
  'Of each tab only three things are read: the label column; the row of month headings (the closest row labelled "Month" above the margin row; without one, of the rows above it with a blank label the closest that names months); and the margin row, found by its label ("Contribution Margin %", or the tab\'s own "Grow Contribution Margin" or "Build Contribution Margin"). No other labelled row and no other tab is read.',
  'A "Contribution Margin" row written in dollars is refused, never shown as a margin.',
  'One table of twelve rows, "month" "2026-01" to "2026-12", with the columns "grow_contribution_margin_pct", "build_contribution_margin_pct", "target_pct", "grow_gap_pts", "build_gap_pts" and "basis_note".',
  'Margins are in points (-4.8 means -4.8%), and n/a when the cell is blank or not a number, never 0. The target is fixed at 20 (20%); each gap is the margin minus 20, in points, and n/a when the margin is.',
  `"basis_note" (up to ${MAX_DATASET_CELL_CHARS} characters, carried on every row) is the note shown under the margin tiles: the sentence the leadership asked for, changed when the business records its answer. Unset, the table says that no basis note is set.`,
  'It is contribution margin, not operating margin. It is read fresh on every draw, and says when it was read.',
)

/**
 * The order told here carries the rule: names are read first, then the people to leave out are
 * settled, and only then is pay read for the others. A missing list, an empty list and a name that
 * matches no person all end the same way, with no pay for anyone. Matching is by whole words, so
 * "ann" on the list matches "Ann" but not "Joanna", and a short entry can leave out several
 * people. Cards over one sheet must be changed together, since differing lists make all of them
 * refuse. Salaries of 5,000, blank and 7,000 total 12,000, with one counted as blank.
 */
export const ROSTER_DESCRIPTION = lines(
  'The team roster with monthly pay from the "Resource Mapping" tab of the agency\'s budget sheet, leaving out the people the board names. Use it for that sheet only.',
  'The names are read first, and decide which rows are people and which of them the board leaves out. Rows whose name holds the word total, subtotal or sum are never people.',
  "A left-out person's role, cost type and business unit only tell whether each name on the list is a person. Their allocations and dates are read only for the leadership board's FTE total, never shown and never next to their name.",
  'Pay is read only for people who are not left out: by cost type or allocation when the tab has a Cost Type column, else by role or business unit.',
  'A left-out person\'s pay is never read. The columns "Annual Base or Monthly Contractor Cost" and "Payroll Burden %" are never read for anyone. Any other row, such as a section heading, is never shown, counted or read. A tab with none of the pay columns shows no pay at all.',
  '"excluded_people" lists the people this board leaves out, as their names appear on the tab; a new board starts with none. A name matches whole words anywhere in the person\'s name, ignoring case and accents. Without the list, or with an empty one, no pay is shown for anyone, and also when a name matches no one or only section headings.',
  'All the roster cards of one sheet on one board must carry the same list, or every one of them refuses. Never fill the list in yourself: ask who the board must leave out.',
  '"roster": the people not left out, in sheet order: "person_id", "person", "role", "salary_month" ("Loaded Monthly Cost" when the tab has it, labelled "Monthly cost (loaded)", else a monthly salary column; n/a when the cell is blank or a dash, never 0), "business_unit" (the tab\'s Business Unit, else "Grow", "Build" or "Grow 60% / Build 40%" from the allocations), "salary_status" ("listed", "blank", "unreadable" or "not shown"), "capacity_per_fte", "grow_allocation" (percent), "start_date" and "end_date" ("YYYY-MM-DD", blank when open-ended) and "dates_status" ("Couldn’t be read" when a date could not be read, else blank).',
  '"roster_excluded": the people left out: "person" and "excluded" ("yes"), with no pay column at all.',
  '"roster_totals": two lines with the columns "line", "amount", "people", "blank", "month" and "order": "Team and contractors only" (monthly pay added up over the listed people, blank and unreadable salaries left out, with the people and blank counts; n/a when no pay is shown or no salary was counted) and "Leadership and admin" (the budget summary\'s Administrative total for its month, never worked out from the roster).',
  'Every table says when it was read.',
)

/**
 * One source serves two lines that differ in span, unit and tabs searched: fifteen months of
 * dollars for "commissions_paid", twelve months of counts for "active_build_projects". The order
 * in which the tabs are named is the order of the search. If "Commissions Paid" stood on both
 * "Monthly Summary" and "Expenses", the first would be used and the second ignored, and the "tab"
 * column would tell which one it was. The label has to match as a whole, so a longer label that
 * begins with the same words is passed over. The sentence on commissions earned keeps agents from
 * mixing up paid and earned figures.
 */
export const LINE_DESCRIPTION = lines(
  "One line of the agency's budget sheet, month by month, found by its whole label. Use it for that sheet only.",
  '"commissions_paid": the row labelled exactly "Commissions Paid" (not a longer label such as "Commissions Paid Out Pending"), looked for on the tab "Monthly Summary", then "Expenses" (whose line labels sit in column B, under "Line Item"). Fifteen months, "2026-01" to "2027-03"; the value is in whole dollars.',
  '"active_build_projects": the row labelled exactly "Active Build Projects", looked for on "Build Contribution Margin", then "Monthly Summary", then "Expenses". Twelve months, "2026-01" to "2026-12" (the 2027 columns are left out); the value is a whole count of builds in progress.',
  'The first listed tab that has the row wins; "Consensed Monthly Summary" is a different tab. Of those tabs only the label column, the row of month headings above the line (the closest row labelled "Month" or "Line Item"; without one, on a tab whose labels are in column A, of the rows above it with a blank label the closest that names months) and the line\'s own row are read: never any other labelled row, never a whole tab, never any other tab.',
  'One table, one row per month, with the columns "month", "value" (n/a when the cell is blank or not a number, never 0) and "tab" (the tab it came from).',
  'These are the sheet\'s own figures at 100%; any scale or what-if that a board applies is the board\'s own. Commissions earned are the table "commissions" of "agency.zelnor_budget".',
  'It is read fresh on every draw, and says when it was read.',
)
