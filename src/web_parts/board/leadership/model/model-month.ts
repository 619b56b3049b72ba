import type { AgencyModelInput } from './agency-input'
import type { AgencyModel } from './agency-model'

/** A month as the board is drawn from it: the overrides are in its input already. */
export type ModelMonth = {
  /** "2026-03". */
  readonly month: string
  readonly input: AgencyModelInput
  readonly result: AgencyModel
  /** Assumptions that the sheet doesn't hold, and that have their built-in values. */
  readonly defaulted: readonly string[]
}
