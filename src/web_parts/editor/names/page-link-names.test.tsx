/*
 * Runs the names store and its feed against a fake bridge, to check that repeated wishes for a
 * page lead to one request, that keys are sorted and split by 200, and that an answer reaches the
 * store.
 */
import { render, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { webJson } from '../../../bridge/web-answer'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { PageLinkNamesFeed } from './page-link-names-feed'
import { createPageLinkNamesStore, pageLinkKey } from './page-link-names-store'

/**
 * The padding gives ids of equal length, so their order as text is their order as numbers.
 */
const page = (number: number) =>
  ({ kind: 'cortex', id: `00000000-0000-4000-8000-${String(number).padStart(12, '0')}` }) as const

test('reads each name once, in sorted batches of 200', async () => {
  let requests = 0
  const answer = webJson(200, { names: { [pageLinkKey(page(0))]: { state: 'deleted' } } })
  fakeBridge({
    tasks: {
      async briefMention() {
        requests += 1
        return answer
      },
    },
  })
  const names = createPageLinkNamesStore()
  render(
    <WorkspaceQueryProvider workspaceId="w">
      <PageLinkNamesFeed names={names} />
    </WorkspaceQueryProvider>,
  )
  // These 900 calls go through 450 pages twice, in falling order, so 450 keys remain and make
  // batches of 200, 200 and 50.
  for (let number = 899; number >= 0; number--) names.want(page(number % 450))
  await waitFor(() => expect(names.nameOf(pageLinkKey(page(0)))).toEqual({ state: 'deleted' }))
  // Page 7 is in a batch already, so this adds no key.
  names.want(page(7))

  const batches = names.batches().map((batch) => batch.split(','))
  expect(batches.map(({ length }) => length)).toEqual([200, 200, 50])
  expect(batches.flat()).toEqual(batches.flat().toSorted())
  expect(requests).toBe(3)
})
