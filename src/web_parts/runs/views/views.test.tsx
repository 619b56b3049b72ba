import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import type { AgentRun } from '../agent-run'
import { sampleSteps, toolSteps } from '../sample-steps'
import { COPY, runErrorSentence } from './run-copy'
import { RunProgress } from './run-progress'

const TOOLS = ['a', 'b', 'c', 'd', 'e', 'f'].flatMap((noun) => toolSteps(`read_${noun}`))
const rows = () => screen.getAllByRole('listitem').map(({ textContent }) => textContent)

test('a running list shows its latest rows and counts the rest, and a finished one shows all', () => {
  const { rerender } = render(<RunProgress status="running" events={sampleSteps(...TOOLS)} />)
  expect(rows()).toEqual(['Reading c', 'Reading d', 'Reading e', 'Reading f'])
  expect(screen.getByRole('listitem', { busy: true }).textContent).toBe('Reading f')
  screen.getByText('5 steps done')
  rerender(<RunProgress status="succeeded" events={sampleSteps(...TOOLS)} totalSteps={4} />)
  expect([rows().length, screen.queryByText(/done/)]).toEqual([6, null])
  screen.getByRole('progressbar', { value: { now: 4, max: 4 } })
})

test('only steps that finish after the first render are announced', () => {
  const events = sampleSteps(...TOOLS.slice(0, 4), 'error')
  const { rerender } = render(<RunProgress status="running" events={events.slice(0, 2)} />)
  const announced = (count: number) => {
    rerender(<RunProgress status="running" events={events.slice(0, count)} />)
    return screen.getByRole('status').textContent
  }
  expect([announced(3), announced(5)]).toEqual(['', 'Reading b completed, Something went wrong failed'])
})

test.each<Partial<AgentRun>>([
  { errorCategory: 'our_side' },
  { errorCategory: 'model_gateway' },
  { errorCategory: 'connector_source' },
  { errorCategory: 'connector_source', connector: { displayName: 'Mail', reason: 'scope' } },
  { finalMessage: 'I gave up.' },
])('a failure of %j says that nothing was staged only when that is so', (failure) => {
  const says = (actionsStaged: number) =>
    runErrorSentence({ id: 'r', source: 'manual', status: 'failed', actionsStaged, ...failure })
  expect([0, 2].map((count) => says(count).includes(COPY.noChangesStaged))).toEqual([true, false])
})
