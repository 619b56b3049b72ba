/*
 * Defines the store of rules and runs, filled from the seeds.
 */
import { defineStore } from '../../state'
import type { Automations } from './automation-model'
import { seedAutomations } from './automation-seeds'

export const automationStore = defineStore((state): Automations => seedAutomations(state))
