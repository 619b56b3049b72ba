/** How long a sign-out waits. It fits into the time that a quit has. */
export const ALL_SENT_LIMIT_MS = 8_000

export type WorkUnderWay = ReturnType<typeof createWorkUnderWay>

/** Counts the changes that are on their way to the platform, for all services. A quit and a sign-out wait for them. */
export function createWorkUnderWay() {
  const underWay = new Set<Promise<unknown>>()
  return {
    track<Result>(work: Promise<Result>): Promise<Result> {
      const end = () => void underWay.delete(ended)
      const ended: Promise<unknown> = work.then(end, end)
      underWay.add(ended)
      return work
    },
    /** Also waits for what begins meanwhile. */
    async settled(): Promise<true> {
      while (underWay.size > 0) await Promise.all(underWay)
      return true
    },
  }
}
