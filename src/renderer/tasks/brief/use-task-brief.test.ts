/*
 * Checks that `canReadBrief` turns a bridge read that throws into `false`, so that its caller gets
 * an answer and no exception.
 */
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { canReadBrief } from './use-task-brief'

test('a brief whose read throws can’t be read', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  const canRead = canReadBrief({ kind: 'list', placeId: 'l1' })
  await bridge.fail('tasks.brief')
  expect(await canRead).toBe(false)
})
