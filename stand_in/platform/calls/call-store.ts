import type { Person } from '../company/people'
import type { Caller } from '../route'
import { defineStore } from '../state'
import { callDefaults, createCallHistory, type RecordedCall } from './create-call-history'
import { callAt } from './notetaker-visit'

const CALLS_PER_YEAR = 365

export const callStore = defineStore(({ company, now, startedAt, options }) => {
  const copies = Math.ceil((options.calls ?? CALLS_PER_YEAR) / CALLS_PER_YEAR)
  const { recorded, planned } = createCallHistory(company, startedAt, copies)
  let calls: readonly RecordedCall[] = recorded
  /** A planned meeting's call is in no list, but its page opens. */
  const booked = planned.map(
    (meeting): RecordedCall => ({
      ...callDefaults(meeting.id, meeting.team),
      ...meeting,
      source: 'meet',
      durationMs: 0,
      notes: 'not_attempted',
      live: null,
    }),
  )
  const all = () => calls.map((call) => callAt(call, now()))
  function find(id: string | undefined) {
    const call = calls.find((candidate) => candidate.id === id)
    return call && callAt(call, now())
  }
  return {
    planned,
    all,
    find,
    /** The workspace's calls that the person may see. */
    visibleTo: ({ person, workspace }: Caller) =>
      all().filter(
        (call) => (call.workspaceId ?? company.workspaces.tidewell.id) === workspace.id && maySee(call, person),
      ),
    /** The call that a request's path names, if the person may see it. */
    named({ params, person }: Caller & { readonly params: Readonly<Record<string, string>> }) {
      const call = find(params.id) ?? booked.find(({ id }) => id === params.id)
      return call && maySee(call, person) ? call : undefined
    },
    changeEach(next: (call: RecordedCall) => RecordedCall) {
      calls = calls.map(next)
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

/** The person took part in the call, or was given it by name. */
export function isMine({ team, sharedWith }: RecordedCall, person: Person): boolean {
  return team.includes(person) || sharedWith.includes(person.id)
}

function maySee(call: RecordedCall, person: Person): boolean {
  return call.sharedWithTeam || isMine(call, person)
}
