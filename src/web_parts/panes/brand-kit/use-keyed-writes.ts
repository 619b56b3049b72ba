import { useState } from 'react'
import { BRAND_KIT_PREFERENCE_ACTION_FAILED } from './brand-kit-copy'

type WriteState = { readonly busy: boolean; readonly errorMessage: string | null }

const IDLE: WriteState = { busy: false, errorMessage: null }

/** The writes of a list's rows: each row is busy, and fails, by itself. A write resolves to its failure, or null. */
export function useKeyedWrites() {
  const [states, setStates] = useState<ReadonlyMap<string, WriteState>>(new Map())

  async function run(key: string, write: () => Promise<string | null>) {
    setStates((all) => new Map(all).set(key, { busy: true, errorMessage: null }))
    const errorMessage = await write().catch(() => BRAND_KIT_PREFERENCE_ACTION_FAILED)
    setStates((all) => new Map(all).set(key, { busy: false, errorMessage }))
  }
  return { run, stateOf: (key: string) => states.get(key) ?? IDLE }
}
