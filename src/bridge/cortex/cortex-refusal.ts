import type { Refusal } from '../service-answer'

/** Why a write of the knowledge base wasn't made. */
export type CortexRefusal =
  | Refusal
  /** The platform doesn't know the route. */
  | { readonly status: 'needs-newer' }
  /** `message` is the platform's own sentence, where it gave one. */
  | { readonly status: 'refused'; readonly message: string | null }
