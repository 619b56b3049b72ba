/*
 * Times the building of a whole leadership board from generated months, without a browser. monthOf
 * makes the input for the current and the previous month, and buildingMs times only the building
 * from them. The larger case has ten times the clients and the people of the smaller one, so the
 * load on each person is the same in both: 6.25 clients for each role they fill.
 */
import { agencyModelInputSchema } from '../../../src/web_parts/board/leadership/model/agency-input'
import { buildLeadershipBoardFromSource } from '../../../src/web_parts/board/leadership/payload/build-board-from-source'
import { type Figure, median, timeOf } from '../figure'

const ROUNDS = 40
const MIXES = ['cro', 'retention', 'both']
const ROLES = ['account_manager', 'cro_strategist', 'retention_strategist']

/** The whole board is worked out again on every step of a slider. Ten times the rows may take 15 times as long. */
export async function measure(): Promise<Figure[]> {
  await buildingMs(500, 80) // Compiles the code, which would count for the first case alone.
  const value = await buildingMs(500, 80)
  const baseline = { name: 'with 50 clients and 8 people', value: await buildingMs(50, 8) }
  return [{ name: 'A step of the target margin, with 500 clients and 80 people', unit: 'ms', value, baseline }]
}

async function buildingMs(clients: number, people: number): Promise<number> {
  // The months are generated and parsed once, outside the timed rounds.
  const [current, previous] = [monthOf('2026-03', clients, people), monthOf('2026-02', clients, people)]
  const build = () => buildLeadershipBoardFromSource({ current, previous, notices: [] }, { cockpit: true })
  const times: number[] = []
  for (let round = 0; round < ROUNDS; round++) times.push(await timeOf(build))
  return median(times)
}

function monthOf(month: string, clients: number, people: number) {
  // Numbers beyond the roster wrap around, so every name given to a client is also on the roster.
  // With 80 people, client 79 has Person 79 as account manager and Person 0 as CRO strategist.
  const personOf = (index: number) => `Person ${index % people}`
  // The input goes through the schema first, so the builder receives it in its parsed form. Client
  // 7, for example, has the mix "retention", complexity 2, a retainer of 4007 and 37 actual hours.
  const input = agencyModelInputSchema.parse({
    month,
    clients: Array.from({ length: clients }, (_, index) => ({
      ...{ clientId: `client-${index}`, name: `Client ${index}`, mix: MIXES[index % 3], complexity: (index % 3) + 1 },
      ...{ retainerPerMonth: 4000 + index, includedHours: 40, actualHours: 30 + (index % 20), services: 'Email, Ads' },
      ...{
        accountManager: personOf(index),
        croStrategist: personOf(index + 1),
        retentionStrategist: personOf(index + 2),
      },
    })),
    roster: Array.from({ length: people }, (_, index) => ({
      ...{
        person: personOf(index),
        role: ROLES[index % 3],
        accountsPlanned: 5,
        salaryPerMonth: 4000,
        actualHours: 150,
      },
    })),
    production: [],
    leadership: [],
    assumptions: { overageRatePerHour: 90, targetOperatingMarginPct: 20, otherFixedCogs: 900, fixedOpex: 8000 },
  })
  const change = { version: 1, updatedBy: null, updatedByName: null, updatedAt: '2026-03-04T10:00:00Z' }
  // The override aims at the target margin in the assumptions above: 25 in place of 20, which is
  // also the value it was made against.
  const target = { entity: 'assumption', key: 'targetOperatingMarginPct', field: 'value' } as const
  return { month, input, overrides: [{ ...target, ...change, value: 25, madeAgainst: 20, previousValue: 20 }] }
}
