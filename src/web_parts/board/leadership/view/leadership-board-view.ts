/*
 * Defines the whole board record as zod schemas, one for each section, and joins them in
 * leadershipBoardViewSchema. The types that the section builders return are inferred from these
 * schemas, so a field has to be added here before a builder's value for it can reach the board.
 * Parsing also fills things in: missing row keys and card ids are derived, and absent overrides
 * and removed rows become empty. parseLeadershipBoardView is the way in for a value of unknown
 * shape.
 */
import { z } from 'zod'
import { PRODUCTION_PANELS, ROSTER_ROLES, SERVICE_MIXES } from '../model/agency-input'
import { boardRemovedRowSchema } from '../overrides/leadership-override'
import { leadershipOverrideKey, rosterOverrideKey } from '../overrides/override-keys'
import { boardChangeSchema, boardFigureSchema, boardLineSchema } from './board-figures'
import { cockpitViewSchema } from './cockpit-view-schema'
import { boardZelnorBudgetSchema } from './zelnor-budget'

/**
 * One month of an agency, ready to draw: every figure has its text, its tone and its change. The server sends it, and the
 * board builds the same record while something is changed. What isn't listed here is dropped, without an error.
 */

export const KPI_KEYS = ['accounts', 'mrr', 'fte', 'gross_margin', 'operating_margin'] as const
/**
 * Derived from the list above, so that adding a key there makes the compiler ask for it in each
 * Record over KpiKey, such as KPI_CHIP.
 */
export type KpiKey = (typeof KPI_KEYS)[number]

export const WATERFALL_KEYS = [
  'retainer',
  'cro',
  'retention',
  'both',
  'overage',
  'builds',
  'revenue',
  'salaries',
  'build_variable',
  'offshore',
  'other_fixed_cogs',
  'gross_profit',
  'fixed_opex',
  'operating_profit',
] as const
/**
 * The same list feeds the enum of the waterfall rows, so a row with a key outside it fails the
 * parse.
 */
export type WaterfallKey = (typeof WATERFALL_KEYS)[number]

/** Months are "2026-03". */
const headerSchema = z.object({
  month: z.string(),
  previousMonth: z.string(),
  period: z.string(),
  compareLabel: z.string(),
  compareNoun: z.string(),
  hasPrevious: z.boolean(),
  /** Newest first. */
  months: z.array(z.string()).optional(),
  /** The month isn't on the sheet yet, and the rows of this one stand in for it. */
  carriedFrom: z.string().optional(),
  /** The oldest last. */
  carriedMonths: z.array(z.string()).optional(),
  sheetRead: z.object({ at: z.string(), kept: z.boolean() }).optional(),
})
/**
 * Only the fields marked optional may be missing. The previous month is named even when
 * hasPrevious is false, which lets a note say which month has no figures.
 */
export type LeadershipBoardHeader = z.infer<typeof headerSchema>

/**
 * The figure holds the value and its change, and changePrefix is an empty string where no word
 * goes before the change. It can't be left out.
 */
const kpiTileSchema = z.object({
  key: z.enum(KPI_KEYS),
  label: z.string(),
  figure: boardFigureSchema,
  changePrefix: z.string(),
  tipLines: z.array(z.string()),
  sourceTip: z.string(),
  /** Stands in for a missing change. */
  changeNote: z.string().optional(),
})
export type BoardKpiTile = z.infer<typeof kpiTileSchema>

const mixTileSchema = z.object({
  mix: z.enum(SERVICE_MIXES),
  label: z.string(),
  mrr: boardFigureSchema,
  accounts: z.string(),
  average: z.string(),
})

/**
 * Present on a client row only when the client has these details; clientRow leaves the whole group
 * out otherwise, so test for the group before reading a cell.
 */
const zelnorClientCellsSchema = z.object({
  revenueType: z.string(),
  businessUnit: z.string(),
  serviceLine: z.string(),
  status: z.string(),
  pricingFloor: boardFigureSchema,
  targetBaseMrr: boardFigureSchema,
  uxAddOn: boardFigureSchema,
  targetMrrUx: boardFigureSchema,
})
export type ZelnorClientCells = z.infer<typeof zelnorClientCellsSchema>

/**
 * The names arrive ready to show, with Unassigned or a dash already filled in. Only coStrategist
 * can be null, which means that there is none to draw.
 */
const clientRowSchema = z.object({
  clientId: z.string(),
  name: z.string(),
  mix: z.string(),
  complexity: z.string(),
  retainer: boardFigureSchema,
  accountManager: z.string(),
  croStrategist: z.string(),
  coStrategist: z.string().nullable(),
  retentionStrategist: z.string(),
  includedHours: boardFigureSchema,
  actualHours: boardFigureSchema,
  overage: boardFigureSchema,
  zelnor: zelnorClientCellsSchema.optional(),
})
export type BoardClientRow = z.infer<typeof clientRowSchema>

const clientsSchema = z.object({
  mixTiles: z.array(mixTileSchema),
  retainerSourceTip: z.string(),
  rows: z.array(clientRowSchema),
  footer: z.object({
    clients: boardFigureSchema,
    retainer: boardFigureSchema,
    annual: boardFigureSchema,
    includedHours: boardFigureSchema,
    actualHours: boardFigureSchema,
    overage: boardFigureSchema,
  }),
})
export type BoardClients = z.infer<typeof clientsSchema>

/**
 * The text and the bar are separate, and no range is checked for barPct here: it has to come from
 * the builder already fit to draw.
 */
const utilisationSchema = z.object({ text: z.string(), hot: z.boolean(), barPct: z.number() })
export type BoardUtilisation = z.infer<typeof utilisationSchema>

/**
 * The key may be missing on the way in and is then made from the row itself. A key that is there
 * is kept, so parsing a record a second time doesn't change it.
 */
const rosterRowSchema = z
  .object({
    key: z.string().optional(),
    person: z.string(),
    role: z.enum(ROSTER_ROLES).nullable(),
    roleLabel: z.string(),
    today: z.string(),
    planned: z.string(),
    plannedDelta: z.object({ text: z.string(), tone: boardChangeSchema.shape.tone }),
    capacity: z.string(),
    utilisationToday: utilisationSchema.nullable(),
    utilisationPlanned: utilisationSchema.nullable(),
    revenueManaged: boardFigureSchema,
    salary: boardFigureSchema,
    /** Such a row is never changed on the board. */
    listedTwice: z.literal(true).optional(),
  })
  .transform((row) => ({ ...row, key: row.key ?? rosterOverrideKey(row) }))
/**
 * Inferred from the result of the transform, so here the key is a plain string and not optional.
 * Code that builds such a row has to supply it.
 */
export type BoardRosterRow = z.infer<typeof rosterRowSchema>

const rosterSchema = z.object({
  capacityNote: z.string(),
  rows: z.array(rosterRowSchema),
  footer: z.object({
    people: z.string(),
    today: z.string(),
    planned: z.string(),
    revenueManaged: boardFigureSchema,
    salaries: boardFigureSchema,
  }),
})
export type BoardRoster = z.infer<typeof rosterSchema>

/**
 * Nullable and not optional: sourceIcon and change have to be given as null when there is none, or
 * the row fails. Revenue and cost are both required too, so a line with just one of them still
 * needs a figure for the other.
 */
const waterfallRowSchema = z.object({
  key: z.enum(WATERFALL_KEYS),
  label: z.string(),
  indent: z.boolean(),
  total: z.boolean(),
  sourceIcon: z.literal('quickbooks').nullable(),
  quantity: z.string(),
  revenue: boardFigureSchema,
  cost: boardFigureSchema,
  margin: z.string(),
  change: boardChangeSchema.nullable(),
})
export type BoardWaterfallRow = z.infer<typeof waterfallRowSchema>

const targetSchema = z.object({
  targetMargin: boardFigureSchema,
  today: boardFigureSchema,
  lines: z.array(boardLineSchema),
})
export type BoardTarget = z.infer<typeof targetSchema>

/**
 * The line keys are a closed list, while the key of the card around them is any string.
 */
const productionLineSchema = z.object({
  key: z.enum(['demand', 'capacity', 'used', 'offshore_hours', 'offshore_cost', 'overage_hours', 'overage_billing']),
  label: z.string(),
  figure: boardFigureSchema,
  unit: z.string(),
  /** Somebody types it. */
  input: z.boolean(),
})
export type BoardProductionLine = z.infer<typeof productionLineSchema>

/**
 * The id tells cards apart where their keys are the same, and the transform in productionSchema
 * fills it in when it is absent. A card without a bar says so with null.
 */
const productionCardSchema = z.object({
  key: z.string(),
  id: z.string().optional(),
  panel: z.enum(PRODUCTION_PANELS),
  title: z.string(),
  lines: z.array(productionLineSchema),
  bar: z.object({ inHousePct: z.number(), offshorePct: z.number(), label: z.string() }).nullable(),
})

/**
 * The transform runs on the whole array because an id needs the card's position. A second card
 * with the key design gets 1:design. Ids made this way follow the order, so moving a card that
 * came without one gives it another id.
 */
const productionSchema = z.object({
  panels: z
    .array(productionCardSchema)
    .transform((cards) => cards.map((card, index) => ({ ...card, id: card.id ?? productionCardId(card.key, index) }))),
  defaults: z.array(boardLineSchema),
  rates: z.array(boardLineSchema),
})
export type BoardProduction = z.infer<typeof productionSchema>
/**
 * Taken from the production type and not from the card schema, because only there has the id been
 * filled in and become a plain string.
 */
export type BoardProductionCard = BoardProduction['panels'][number]

/**
 * The stages hold finished texts with no numbers behind them, so nothing can be worked out from
 * them later on.
 */
const buildsSchema = z.object({
  inputs: z.array(boardLineSchema),
  stages: z.array(z.object({ stage: z.string(), builds: z.string(), revenue: z.string(), grossMargin: z.string() })),
})
export type BoardBuilds = z.infer<typeof buildsSchema>

const rolesSchema = z.object({
  compareLabel: z.string(),
  rows: z.array(
    z.object({
      role: z.enum(ROSTER_ROLES),
      label: z.string(),
      demand: boardFigureSchema,
      supply: z.string(),
      gap: boardFigureSchema,
    }),
  ),
  targets: z.array(boardLineSchema),
})
export type BoardRoles = z.infer<typeof rolesSchema>

/**
 * Works like the roster row: a given key is kept, and a missing one is made by
 * leadershipOverrideKey. Changes are stored under row keys, so a row whose key differs from the
 * stored one would lose its marks.
 */
const leadershipRowSchema = z
  .object({
    key: z.string().optional(),
    person: z.string(),
    role: z.string(),
    pctOnDelivery: boardFigureSchema,
    pctOnRunningBusiness: z.string(),
    hourlyRate: z.string(),
  })
  .transform((row) => ({ ...row, key: row.key ?? leadershipOverrideKey(row) }))
export type BoardLeadershipRow = z.infer<typeof leadershipRowSchema>

const costsSchema = z.object({
  fixed: z.array(boardLineSchema),
  compareLabel: z.string(),
  leadership: z.array(leadershipRowSchema),
})
export type BoardCosts = z.infer<typeof costsSchema>

/**
 * Knows two states only. Overrides can also be orphaned, but boardCellMarks drops those first; one
 * let through would fail here and take the whole board with it.
 */
const cellMarkSchema = z.object({
  state: z.enum(['applied', 'stale']),
  by: z.string().nullable(),
  at: z.string(),
  version: z.number(),
  /** The key of the row that the change was made on. */
  movedFrom: z.string().optional(),
  text: z.string(),
  sourceText: z.string(),
  previousText: z.string(),
})
export type BoardCellMark = z.infer<typeof cellMarkSchema>

/**
 * The keys are open strings, so a key that isn't known here passes through instead of being
 * dropped. A null says that the figure was looked at and isn't known.
 */
const figuresByKey = z.record(z.string(), z.number().nullable())

/** What other months are compared with. */
export const headlineFiguresSchema = z.object({
  kpis: figuresByKey,
  waterfall: figuresByKey,
  cockpit: figuresByKey.optional(),
})
export type BoardHeadlineFigures = z.infer<typeof headlineFiguresSchema>

const unmatchedHours = z.array(z.object({ name: z.string(), text: z.string() }))

/**
 * The status decides which fields exist: not_read brings a reason and no hours, read brings the
 * totals and the lists of unmatched names. Check it before reading the rest.
 */
export const harvestHoursSchema = z.discriminatedUnion('status', [
  z.object({ status: z.literal('not_read'), reason: z.string() }),
  z.object({
    status: z.literal('read'),
    month: z.string(),
    entryCount: z.number(),
    totalText: z.string(),
    unmatchedClients: unmatchedHours,
    unmatchedPeople: unmatchedHours,
    unmatchedClientHoursText: z.string(),
    leftOutHoursText: z.string().optional(),
  }),
])
export type BoardHarvestHours = z.infer<typeof harvestHoursSchema>

/**
 * Flags such as salariesHidden are either true or absent; a false would fail the parse. The
 * sections from header to notices are required, while overrides and removed have defaults, so a
 * record without them still parses and readers needn't test for undefined.
 */
export const leadershipBoardViewSchema = z.object({
  header: headerSchema,
  kpis: z.array(kpiTileSchema),
  clients: clientsSchema,
  roster: rosterSchema,
  waterfall: z.array(waterfallRowSchema),
  target: targetSchema,
  production: productionSchema,
  builds: buildsSchema,
  roles: rolesSchema,
  costs: costsSchema,
  notices: z.array(z.string()),
  /** By cell (`overrideCellId`). */
  overrides: z.record(z.string(), cellMarkSchema).default({}),
  removed: z.array(boardRemovedRowSchema).default([]),
  headline: headlineFiguresSchema.optional(),
  harvest: harvestHoursSchema.optional(),
  salariesHidden: z.literal(true).optional(),
  cockpit: z.literal(true).optional(),
  cockpitView: cockpitViewSchema.optional(),
  zelnorBudget: boardZelnorBudgetSchema.optional(),
})
/**
 * The shape after parsing, with defaults and derived keys in place. A board built in code has to
 * give them itself, unless it is parsed as well.
 */
export type LeadershipBoardView = z.infer<typeof leadershipBoardViewSchema>

/** Two cards can have one key. */
export function productionCardId(key: string, index: number): string {
  // The position goes first and makes the id unique within one list: two cards with the key design
  // at 0 and 2 become 0:design and 2:design.
  return `${index}:${key}`
}

/** `null` when the value is no board. */
export function parseLeadershipBoardView(value: unknown): LeadershipBoardView | null {
  // safeParse reports a failure without throwing and then has no data, which becomes null. It is
  // all or nothing: one wrong field in any section refuses the whole board. On success the caller
  // should go on with the returned record, since the value passed in has none of the filled-in
  // keys.
  return leadershipBoardViewSchema.safeParse(value).data ?? null
}
