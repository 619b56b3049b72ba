import type { KeptRecord } from '../../bridge/tasks/kept-brief'
import { startTimer } from '../../bridge/time/start-timer'
import type { UnsentDeps } from './create-unsent-texts'

/** For tests: the file of kept texts, which outlives the services that are given it. */
export function fakeKeptTexts(): UnsentDeps {
  const records = new Map<string, readonly [userId: string, KeptRecord]>()
  return {
    kept: {
      async keep({ userId, brief }) {
        const key = JSON.stringify([userId, brief.kind, brief.placeId])
        if (brief.text) records.set(key, [userId, brief])
        else records.delete(key)
      },
      unsent: async (userId, kind) =>
        [...records.values()].flatMap(([owner, record]) => (owner === userId && record.kind === kind ? [record] : [])),
      onDisk: async () => true,
    },
    startTimer,
    now: Date.now,
  }
}
