/** Trouble for the requests whose path begins with `path`, or for all. */
export type Fault = Trouble & {
  readonly path?: string
  /** How many requests it meets. Without it, all until the faults are cleared. */
  readonly times?: number
}

type Trouble =
  | { readonly kind: 'slow'; readonly ms: number }
  | { readonly kind: 'refuse'; readonly status: number; readonly code: string; readonly retryAfterSeconds?: number }
  /** The line goes dead: no answer at all. */
  | { readonly kind: 'drop' }
  /** The sign-in page of a Wi-Fi network, where the platform's answer should be. */
  | { readonly kind: 'nonsense' }

export type Faults = ReturnType<typeof createFaults>

export function createFaults() {
  let faults: (Fault & { left: number })[] = []
  return {
    /** Of several that fit a request, the one added last holds. */
    add(fault: Fault) {
      faults.unshift({ ...fault, left: fault.times ?? Number.POSITIVE_INFINITY })
    },
    clear() {
      faults = []
    },
    /** The trouble that a request runs into, which counts as one of its times. */
    meet(path: string): Trouble | undefined {
      const met = faults.find((fault) => fault.left > 0 && path.startsWith(fault.path ?? ''))
      if (met) met.left -= 1
      return met
    },
  }
}
