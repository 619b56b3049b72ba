import {
  type AgencyModelInput,
  agencyModelInputSchema,
} from '../../../src/web_parts/board/leadership/model/agency-input'
import type { PlatformState } from '../state'
import { agencyMonths } from './agency-months'

// Placeholder
export function agencyMonthInput(state: PlatformState): AgencyModelInput {
  const { accounts, teammates } = agencyMonths(state)
  return agencyModelInputSchema.parse({
    month: new Date(state.now()).toISOString().slice(0, 7),
    clients: accounts.map(({ client, feeCents }, i) => ({
      clientId: client.id,
      name: client.name,
      mix: 'cro',
      retainerPerMonth: feeCents / 100,
      croStrategist: 'Priya Raman',
      actualHours: 100 + i * 10,
      includedHours: 100,
      verdict2027: i === 2 ? 'Reprice' : null,
    })),
    roster: teammates.map(({ person }) => ({
      person: person.name,
      role: 'cro_strategist',
      roleText: person.job,
      actualHours: 150,
      salaryPerMonth: 3800,
    })),
    production: [],
    leadership: [],
    assumptions: { overageRatePerHour: 20 },
  })
}
