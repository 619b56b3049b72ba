import type { Method } from './route'

/** Makes the matching requests fail or slow down. Without `path` and `method` it matches all. */
export type Fault = FaultEffect & {
  /** A prefix of the request's path. */
  readonly path?: string
  readonly method?: Method
  /** The answer, or its lack, comes this much later. */
  readonly afterMs?: number
  /** How many requests it affects. Without it, all until the faults are cleared. */
  readonly times?: number
}

export type FaultEffect =
  | { readonly kind: 'slow'; readonly ms: number }
  | { readonly kind: 'refuse'; readonly status: number; readonly code: string; readonly retryAfterSeconds?: number }
  /** The connection is closed before the request is carried out. */
  | { readonly kind: 'drop' }
  /** The request is carried out, and the connection is closed instead of answering. */
  | { readonly kind: 'lose' }
  /** Only the first half of the request's body arrives, and the connection is closed. */
  | { readonly kind: 'half' }
  /** Answers like an older server that lacks the route. */
  | { readonly kind: 'missing' }
  /** A captive portal's page answers in the platform's place. */
  | { readonly kind: 'nonsense' }

export type Faults = ReturnType<typeof createFaults>

export function createFaults() {
  let faults: (Fault & { remaining: number })[] = []
  return {
    /** Of several that match a request, the one added last wins. */
    add(fault: Fault) {
      faults.unshift({ ...fault, remaining: fault.times ?? Number.POSITIVE_INFINITY })
    },
    clear() {
      faults = []
    },
    /** The fault that applies to a request, which uses up one of its times. */
    take(method: string | undefined, path: string): (FaultEffect & Pick<Fault, 'afterMs'>) | undefined {
      const match = faults.find(
        (fault) => fault.remaining > 0 && path.startsWith(fault.path ?? '') && (fault.method ?? method) === method,
      )
      if (match) match.remaining -= 1
      return match
    },
  }
}
