/*
 * Builds the agency model's input for a month out of one fixed set of clients, people and
 * assumptions. Apart from the month itself, only the retainers vary: they are scaled by the
 * month's place in `SHEET_MONTHS`. The result goes through `agencyModelInputSchema`, so it has the
 * shape and the defaults of any other parsed input. The carried month leads the list of months but
 * has no step of growth of its own.
 */
import { monthsFromTo } from '../../contract/board-months'
import { type AgencyModelInput, agencyModelInputSchema } from '../model/agency-input'

/** A small agency, for the gallery and for tests. Its fees grow a little every month. */

const SHEET_MONTHS = monthsFromTo('2025-01', '2026-03')
/** On the board already, but not on the sheet. */
export const CARRIED_MONTH = '2026-04'
/** Newest first. */
export const SAMPLE_MONTHS: readonly string[] = [...SHEET_MONTHS, CARRIED_MONTH].toReversed()

/**
 * `fee`, `hours` and `lead` are renamed below, while the other fields are spread as they are and
 * must keep the schema's names. Against 40 included hours, the three clients lie above (92),
 * exactly on (40) and below (31).
 */
const CLIENTS = [
  { clientId: 'harbour', name: 'Harbour Hall', mix: 'both', complexity: 3, fee: 9800, hours: 92, lead: 'Noor Haddad' },
  { clientId: 'alameda', name: 'Alameda School', mix: 'cro', complexity: 2, fee: 5400, hours: 40, lead: 'Noor Haddad' },
  { clientId: 'kiyose', name: 'Kiyose Library', mix: 'retention', complexity: 1, fee: 3600, hours: 31, lead: null },
]

export function sampleAgencyMonth(month: string): AgencyModelInput {
  // One percent for each step from the first sheet month: at index 2 the factor is 1.02, and a fee
  // of 9800 becomes 9996. A month that isn't in the list gives -1, which is raised to 0, so it
  // gets the unscaled fees.
  const growth = 1 + Math.max(0, SHEET_MONTHS.indexOf(month)) / 100
  // Throws when the sample no longer fits the schema. Fields left out here get their defaults,
  // such as `null` for `coStrategist` and 'USD' for the currency.
  return agencyModelInputSchema.parse({
    month,
    clients: CLIENTS.map(({ fee, hours, lead, ...client }) => ({
      ...client,
      retainerPerMonth: Math.round(fee * growth),
      accountManager: lead,
      croStrategist: client.mix === 'retention' ? null : 'Idris Cole',
      retentionStrategist: client.mix === 'cro' ? null : 'Aiko Mori',
      includedHours: 40,
      actualHours: hours,
      services: 'Email, SMS',
    })),
    roster: [
      { person: 'Noor Haddad', role: 'account_manager', accountsPlanned: 4, salaryPerMonth: 5200 },
      { person: 'Idris Cole', role: 'cro_strategist', accountsPlanned: 2, salaryPerMonth: 4700 },
      { person: 'Aiko Mori', role: 'retention_strategist', accountsPlanned: 3, salaryPerMonth: 4100 },
    ],
    production: [
      { panel: 'cro_ux', person: 'Tomasz Wilk', demandHours: 120, capacityHours: 100, inHouseHoursUsed: 96 },
      { panel: 'retention', person: 'Lucia Romero', demandHours: 60, capacityHours: 80, inHouseHoursUsed: 55 },
    ],
    leadership: [
      {
        person: 'Maren Lindqvist',
        role: 'Managing partner',
        pctOnDelivery: 30,
        pctOnRunningBusiness: 70,
        hourlyRate: 110,
      },
    ],
    assumptions: {
      ...{ overageRatePerHour: 90, offshoreRatePerHour: 35, buildsPerMonth: 2, avgBuildPrice: 4000 },
      ...{ designHoursPerBuild: 10, designRatePerHour: 60, costPerOffshoreDev: 700, devsPerBuild: 1 },
      ...{ projectedDesignHoursFactor: 0.8, goalBuilds: 4, goalDesignHours: 8, goalDevCostFactor: 0.9 },
      ...{ accountsPerAccountManager: 6, accountsPerCroStrategist: 5, accountsPerRetentionStrategist: 6 },
      ...{ targetOperatingMarginPct: 20, fixedDemandBuildAm: 0.5, fixedDemandBuildPm: 0.5 },
      ...{ otherFixedCogs: 600, fixedOpex: 2400, defaultAccountManagerCapacity: 6, defaultStrategistCapacity: 5 },
      defaultIncludedHours: 30,
      accountManagerCapacity: { 1: 8, 2: 6, 3: 4 },
      strategistCapacity: { 1: 7, 2: 5, 3: 3 },
    },
  })
}
