import type { CallListAnswer, CallListQuery } from '../../../bridge/calls/call-list'
import { readScopeKey } from '../workspace/use-inbox-scope'
import { workspaceToRead } from '../workspace/use-workspaces'

type EarlyCalls = { readonly scope: string; readonly answer: Promise<CallListAnswer> }

/** Whoever comes to the calls later than this gets the calls of that moment, and no calls outlast a sign-out. */
const USABLE_MS = 10_000

let early: EarlyCalls | null = null

/** Asks for the calls that a signed-in window shows first, while the code that shows them loads. */
export async function readCallsEarly() {
  const [auth, workspaces] = await Promise.all([vemra.auth.getState(), vemra.workspace.getState()])
  const workspace = workspaceToRead(workspaces)
  if (auth.status !== 'signed-in' || workspace === null) return
  const answer = vemra.calls.list({ tab: 'my' })
  early = { scope: readScopeKey(auth.user.id, workspace), answer }
  setTimeout(() => {
    early = null
  }, USABLE_MS)
  await answer
}

/** The library's read. Its first one takes the early answer, if that is for the same person, workspace and calls. */
export function listCalls(scope: string | null, query: CallListQuery): Promise<CallListAnswer> {
  const waiting = early
  early = null
  const { tab, ...filters } = query
  const isFirst = tab === 'my' && Object.values(filters).every((value) => value === null)
  return isFirst && waiting?.scope === scope ? waiting.answer : vemra.calls.list(query)
}
