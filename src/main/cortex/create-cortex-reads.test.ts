/*
 * Checks that a node of an unknown kind is dropped from the tree, at the top and among a folder's
 * children, while its readable siblings stay.
 */
import { expect, test } from 'vitest'
import { fakeLog } from '../../../tests/fake-system'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createCortexReads } from './create-cortex-reads'

test('a kind of node that this version doesn’t know costs itself alone', async () => {
  // Gives just the required fields. The schema's defaults fill in the rest, which is why Handbook
  // comes back with an empty list of children.
  const node = (name: string, more = {}) => ({ key: name, name, kind: 'folder', opens: 'container', ...more })
  const unknown = node('Whiteboard', { kind: 'whiteboard' })
  const nodes = [unknown, node('Company', { children: [unknown, node('Handbook')] })]
  const log = fakeLog()
  const requests = createCallsRequests({
    vemra: { send: async () => ({ kind: 'ok', status: 200, body: { nodes } }) },
    workspace: createWorkspaceChoice({ filePath: null, log }),
    log,
    subject: 'cortex',
  })
  requests.setActive(true)
  expect(await createCortexReads({ requests, vemraOrigin: null }).tree()).toMatchObject({
    tree: { nodes: [{ name: 'Company', children: [{ name: 'Handbook', children: [] }] }] },
  })
})
