import { type AccessTokens, createAccessTokens } from './access-tokens'
import { type Company, createCompany } from './company/create-company'
import { createFaults, type Faults } from './faults'

/** What all domains share. Every start has its own, so nothing outlives its platform. */
export type PlatformState = {
  readonly company: Company
  readonly tokens: AccessTokens
  readonly faults: Faults
  readonly now: () => number
  /** Seed data counts its days from here, so it is the same whenever its store is first read. */
  readonly startedAt: number
  readonly backendUrl: string
  readonly apiUrl: string
  /** For what doesn't fit in memory. It is removed when the platform stops. */
  readonly folder: string
  /** The start options that were given, by the names that the domains declare. */
  readonly options: Readonly<Partial<Record<string, number>>>
  /** The stores built so far. Only `defineStore` touches this. */
  readonly stores: Map<unknown, unknown>
}

const BUILDING = Symbol('building')

export function createPlatformState(
  given: Pick<PlatformState, 'now' | 'backendUrl' | 'apiUrl' | 'folder' | 'options'>,
): PlatformState {
  const startedAt = given.now()
  return {
    ...given,
    startedAt,
    company: createCompany(startedAt),
    tokens: createAccessTokens(given),
    faults: createFaults(),
    stores: new Map(),
  }
}

/**
 * Returns the getter of a domain's store, which is built on first use and once per platform. Routes, commands, other
 * domains and tests all read it the same way: `callStore(state)`, `callStore(platform)`.
 */
export function defineStore<Store>(build: (state: PlatformState) => Store): (state: PlatformState) => Store {
  return (state) => {
    const { stores } = state
    if (stores.get(build) === BUILDING) throw new Error('Two stores read each other while they are being built')
    if (!stores.has(build)) {
      stores.set(build, BUILDING)
      try {
        stores.set(build, build(state))
      } catch (error) {
        stores.delete(build)
        throw error
      }
    }
    return stores.get(build) as Store // Only `build`'s own result is kept under this key.
  }
}
