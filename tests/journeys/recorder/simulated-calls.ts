import type { SetUp } from '../launch-with-platform'

/** An app with the simulated recorder, whose first call begins at once. `switches` go without `VEMRA_SIMULATE_`. */
export function simulatedCalls(switches: Readonly<Record<string, string>> = {}): SetUp {
  const all = { RECORDER: '1', UPLOADS_FROM_VEMRA: '1', CALL_AFTER_SECONDS: '0.1', ...switches }
  return { app: { env: Object.fromEntries(Object.entries(all).map(([name, on]) => [`VEMRA_SIMULATE_${name}`, on])) } }
}

export const NO_CALL = { CALL_AFTER_SECONDS: '3600' }
