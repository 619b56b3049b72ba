import { expect, test } from 'vitest'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { callOutcome } from './call-outcome'

const DONE = {
  recorderJoinFailure: null,
  recorderLive: null,
  sections: { decisions: 'succeeded', actionItems: 'succeeded' },
  decisionCount: 2,
  actionItemCount: 3,
} as CallListItem

const sections = (decisions: string, actionItems: string) =>
  ({ sections: { decisions, actionItems } }) as Pick<CallListItem, 'sections'>

test.each<{ name: string; call: Partial<CallListItem>; shown: unknown }>([
  { name: 'both found', call: {}, shown: [2, 3] },
  { name: 'none decided is still told', call: { decisionCount: 0 }, shown: [0, 3] },
  { name: 'nothing found', call: { decisionCount: 0, actionItemCount: 0 }, shown: 'Nothing to do' },
  { name: 'only one was tried', call: sections('succeeded', 'not_attempted'), shown: [2, null] },
  { name: 'none was tried', call: sections('not_attempted', 'not_attempted'), shown: 'No notes' },
  { name: 'a failure comes before a limit', call: sections('transcript_too_long', 'failed'), shown: 'Notes failed' },
  { name: 'never let in, whatever else', call: { recorderJoinFailure: 'new word' }, shown: 'Notetaker missed it' },
  { name: 'still writing, whatever else', call: { recorderLive: 'processing' }, shown: 'Writing notes…' },
  { name: 'a finished notetaker says nothing', call: { recorderLive: 'finished' }, shown: [2, 3] },
])('$name', ({ call, shown }) => {
  const outcome = callOutcome({ ...DONE, ...call })
  expect(outcome.kind === 'line' ? outcome.text : [outcome.decisions, outcome.todos]).toEqual(shown)
})
