import type { Company } from '../company/create-company'
import { createCallHistory, type RecordedCall } from './create-call-history'
import { asItStands } from './notetaker-visit'

export type CallStore = ReturnType<typeof createCallStore>

/** The calls of one start: what people change in them holds until the platform stops. */
export function createCallStore(company: Company, now: () => number, copies: number) {
  const { recorded, planned } = createCallHistory(company, now(), copies)
  let calls: readonly RecordedCall[] = recorded
  return {
    planned,
    all: () => calls.map((call) => asItStands(call, now())),
    find(id: string | undefined) {
      const call = calls.find((candidate) => candidate.id === id)
      return call && asItStands(call, now())
    },
    change(id: string, next: Partial<RecordedCall>) {
      calls = calls.map((call) => (call.id === id ? { ...call, ...next } : call))
    },
    remove(id: string) {
      calls = calls.filter((call) => call.id !== id)
    },
  }
}
