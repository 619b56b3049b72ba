/** A call that comes back within this time is the same call after a dropped connection. */
const SAME_CALL_GRACE_MS = 300_000

type StoppedCall = { readonly ids: Set<string>; readonly link: string | null; closedAt: number | null }

/** Remembers the calls that the person stopped or dismissed, so that a reopened window isn't taken for a new call. */
export function createStoppedCalls(now: () => number) {
  let calls: StoppedCall[] = []

  /** Whether the call is known, by its window or its link. A known call counts as open again. */
  function noticed(id: string, link: string | null): boolean {
    calls = calls.filter(({ closedAt }) => closedAt === null || now() - closedAt <= SAME_CALL_GRACE_MS)
    const known = calls.find((call) => call.ids.has(id) || (link !== null && call.link === link))
    if (!known) return false
    known.ids.add(id)
    known.closedAt = null
    return true
  }

  return {
    noticed,
    add(id: string, link: string | null) {
      if (!noticed(id, link)) calls.push({ ids: new Set([id]), link, closedAt: null })
    },
    closed(id: string) {
      for (const call of calls) if (call.ids.has(id)) call.closedAt = now()
    },
    clear() {
      calls = []
    },
  }
}
