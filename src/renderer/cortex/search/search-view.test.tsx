/*
 * Tests the search by name against the sample tree, then the answer box: loading, retrying and
 * giving way to a note.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { CORTEX_COPY } from '../cortex-copy'
import type { WebSearchAnswerProps } from '../cortex-web-parts'
import { SAMPLE_TREE } from '../tree/sample-tree'
import { searchCortex } from './search-cortex'
import { CortexSearchAnswerBox } from './search-view'

const Answer = ({ query, onNeedsNewer }: WebSearchAnswerProps) => (
  <button type="button" onClick={onNeedsNewer}>
    {query}
  </button>
)

test.each([
  ['  ', []],
  [' PLA ', ['Company / Handbook / Plan', 'Company / Drive plan']],
  ['café', ['Company / Handbook / Café menu']],
  ['cafe\u0301', ['Company / Handbook / Café menu']],
  ['cafe', []],
])('"%s" finds %j', (query, found) => {
  // Plan also stands under Harbour Hall with the same key, so ' PLA ' finds only the first place
  // of it.
  expect(searchCortex(SAMPLE_TREE, query).documents.map(({ node, trail }) => `${trail} / ${node.name}`)).toEqual(found)
})

test('the totals count beyond the limits', () => {
  // Folders with an 'a' are Company, Handbook, Harbour Hall and Calls; documents are Plan, Café
  // menu, Drive plan, Agents and Stages. The limits cut the lists to 1 and 2, not the totals of 4
  // and 5.
  const { folders, documents, ...totals } = searchCortex(SAMPLE_TREE, 'a', { folders: 1, documents: 2 })
  expect([folders.length, documents.length, totals]).toEqual([1, 2, { folderTotal: 4, documentTotal: 5 }])
})

test('an answer part that fails to load is loaded again, and gives way to a note when the app is too old', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Only the first load fails; the second, after "Try again", gives Answer.
  const load = vi.fn(async () => Answer).mockRejectedValueOnce(new TypeError('offline'))
  render(<CortexSearchAnswerBox WebSearchAnswer={lazyComponent(load)} query="echo" onOpenDocument={() => {}} />)
  await userEvent.click(await screen.findByRole('button', { name: 'Try again' }))
  await userEvent.click(await screen.findByRole('button', { name: 'echo' }))
  expect(screen.getByRole('status').textContent).toBe(CORTEX_COPY.answerNeedsNewer)
})
