/*
 * Gives the shapes of automation data: a rule can be edited in place, while a run is a record with
 * read-only fields. Both point at place objects rather than ids, so code compares places by
 * identity and makes ids when it answers.
 */
import type { List, Place, StoredTask } from '../task-model'

export type Rule = {
  readonly id: string
  place: Place
  name: string | null
  enabled: boolean
  /** As it was sent. */
  recipe: Readonly<Record<string, unknown>>
  updatedAt: number
}

export type Run = {
  readonly id: string
  readonly ruleId: string
  readonly outcome: 'Succeeded' | 'Skipped' | 'Failed'
  readonly error?: string
  readonly skipReason?: string
  readonly details?: {
    readonly trigger?: { readonly kind: string; readonly from?: string; readonly to?: string; readonly value?: string }
    readonly effects: readonly { readonly label: string; readonly to?: string }[]
  }
  readonly startedAt: number
  /** Where it ran. */
  readonly list: List
  readonly task: StoredTask | null
}

export type Automations = {
  readonly rules: Rule[]
  /** Newest first. */
  readonly runs: Run[]
}
