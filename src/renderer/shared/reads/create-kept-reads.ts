/** What one answer means for the store: keep this value, forget the old one, or leave everything as it is. */
export type Verdict<Value> = { readonly keep: Value } | 'gone' | 'failed'
export type KeptReads<Value> = ReturnType<typeof createKeptReads<Value>>

const KEPT_READS_LIMIT = 50

/** The usual verdict: keep a ready state, ignore a failure, and forget the old value on anything else. */
export function readyVerdict<State extends { readonly status: string }>(state: State): Verdict<State> {
  if (state.status === 'ready') return { keep: state }
  return state.status === 'failed' ? 'failed' : 'gone'
}

/** A cache of recent answers for one workspace. One read is in flight per key, and the newest read wins. */
export function createKeptReads<Value>(limit = KEPT_READS_LIMIT) {
  const kept = new Map<string, { readonly workspace: string; readonly value: Value }>()
  const inFlight = new Map<string, Promise<unknown>>()
  const decidedBy = new Map<string, number>()
  let started = 0
  let startedBeforeChange = 0
  let current: string | null = null

  function settle(id: string, workspace: string, readNumber: number, verdict: Verdict<Value>) {
    const tooOld = readNumber <= startedBeforeChange || readNumber < (decidedBy.get(id) ?? 0)
    if (workspace !== current || verdict === 'failed' || tooOld) return
    decidedBy.set(id, readNumber)
    kept.delete(id)
    if (verdict === 'gone') return
    kept.set(id, { workspace, value: verdict.keep })
    const [oldest] = kept.keys()
    if (kept.size <= limit || oldest === undefined) return
    kept.delete(oldest)
    decidedBy.delete(oldest)
  }

  return {
    read: (workspace: string, key: unknown) => kept.get(JSON.stringify([workspace, key]))?.value,
    /** Resolves with the answer. The store keeps what `verdict` picks from it, which may be only a part. */
    ask<Answer = Value>(
      workspace: string,
      key: unknown,
      read: () => Promise<Answer>,
      verdict: (answer: Answer) => Verdict<Value>,
      { afresh = false } = {},
    ): Promise<Answer> {
      const id = JSON.stringify([workspace, key])
      const shared = inFlight.get(id)
      if (shared && !afresh) return shared as Promise<Answer> // One key always stands for the same read.
      const readNumber = ++started
      const reading = read()
        .then((answer) => {
          settle(id, workspace, readNumber, verdict(answer))
          return answer
        })
        .finally(() => inFlight.get(id) === reading && inFlight.delete(id))
      inFlight.set(id, reading)
      return reading
    },
    /** For what was deleted: no read that is under way brings it back. */
    forget: (workspace: string, key: unknown) => settle(JSON.stringify([workspace, key]), workspace, ++started, 'gone'),
    /** For what was changed here: no read that is under way brings the old value back. */
    keep: (workspace: string, key: unknown, value: Value) =>
      settle(JSON.stringify([workspace, key]), workspace, ++started, { keep: value }),
    /** Reads in flight during the change are discarded, even if the person changes back before they resolve. */
    keepOnly(workspace: string) {
      if (workspace === current) return
      current = workspace
      startedBeforeChange = started
      inFlight.clear()
      decidedBy.clear()
      for (const [id, entry] of kept) if (entry.workspace !== workspace) kept.delete(id)
    },
  }
}
