import { defineStore } from '../state'
import { createCallHistory, type RecordedCall } from './create-call-history'
import { callAt } from './notetaker-visit'

const CALLS_PER_YEAR = 365

export const callStore = defineStore(({ company, now, startedAt, options }) => {
  const copies = Math.ceil((options.calls ?? CALLS_PER_YEAR) / CALLS_PER_YEAR)
  const { recorded, planned } = createCallHistory(company, startedAt, copies)
  let calls: readonly RecordedCall[] = recorded
  return {
    planned,
    all: () => calls.map((call) => callAt(call, now())),
    find(id: string | undefined) {
      const call = calls.find((candidate) => candidate.id === id)
      return call && callAt(call, now())
    },
    add(call: RecordedCall) {
      calls = [call, ...calls]
    },
    change(id: string, next: Partial<RecordedCall>) {
      calls = calls.map((call) => (call.id === id ? { ...call, ...next } : call))
    },
    remove(id: string) {
      calls = calls.filter((call) => call.id !== id)
    },
  }
})
