/*
 * Holds the run schedules of the company's agents, one set per workspace, built on first use from
 * the seeds below. The manager and the agents are matched to the seeds by name. What is built is
 * kept, so every later call for that workspace returns the same records.
 */
import type { Workspace } from '../../company/create-company'
import { stableId } from '../../company/stable-id'
import { defineStore, type PlatformState } from '../../state'
import type { Cadence } from './next-run'

export type AgentSchedule = {
  readonly id: string
  readonly agentId: string
  readonly agentName: string
  readonly description: string
  readonly timezone: string
  readonly hour: number
  readonly isManager: boolean
  /**
   * This and `isActive` are the two fields that may change after seeding; the rest are readonly.
   */
  cadence: Cadence
  isActive: boolean
}

/**
 * The keys must equal the agents' names exactly, for they are the only tie between a seed and its
 * agent.
 */
const SEEDS: Readonly<
  Record<string, Pick<AgentSchedule, 'description' | 'timezone' | 'hour' | 'cadence' | 'isActive'>>
> = {
  Vemra: {
    description: 'Looks through every space for late tasks and tells their owners in the morning.',
    ...{ timezone: 'Europe/Copenhagen', hour: 8, cadence: 'daily', isActive: true },
  },
  Minutes: {
    description: 'Writes up the calls of the last hour and files them with their clients.',
    ...{ timezone: 'Europe/Copenhagen', hour: 9, cadence: 'hourly', isActive: true },
  },
  Survey: {
    description: 'Compares the new site measurements from the Tokyo office with the models.',
    ...{ timezone: 'Asia/Tokyo', hour: 9, cadence: 'weekly', isActive: true },
  },
  Tender: {
    description: 'Reads the calls for tender that were published overnight.',
    ...{ timezone: 'America/New_York', hour: 6, cadence: 'daily', isActive: false },
  },
  'Follow-up': {
    description: 'Asks quiet clients how their rooms sound by now.',
    ...{ timezone: 'Asia/Kolkata', hour: 10, cadence: 'monthly', isActive: true },
  },
}

const scheduleStore = defineStore(() => new Map<string, readonly AgentSchedule[]>())

/** When the agents of a workspace run. Routes change these records in place. */
export function agentSchedules(state: PlatformState, { id }: Workspace): readonly AgentSchedule[] {
  const { manager, agents } = state.company
  const schedules =
    scheduleStore(state).get(id) ??
    [manager, ...agents].flatMap((agent): AgentSchedule[] => {
      // An agent without a seed yields an empty array and so has no schedule at all.
      const seed = SEEDS[agent.name]
      const own = { agentId: agent.id, agentName: agent.name, isManager: agent === manager }
      // The spread makes a copy for each workspace, so switching a schedule off in one leaves the
      // seed and the other workspaces alone. The workspace id is part of the schedule's id for the
      // same reason: the same agent has a schedule in each.
      return seed ? [{ ...seed, ...own, id: stableId('schedule', `${id}/${agent.name}`) }] : []
    })
  // Without this, each call would build new records and changes made in place would be lost.
  scheduleStore(state).set(id, schedules)
  return schedules
}
