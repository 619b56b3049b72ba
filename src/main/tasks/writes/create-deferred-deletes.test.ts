import { expect, test } from 'vitest'
import { createDeferredDeletes } from './create-deferred-deletes'

test('a quit sends the deletes of whoever is signed in, and none of the person before', async () => {
  const sent: unknown[] = []
  const hooks: (() => unknown)[] = []
  const { deferDelete, forget } = createDeferredDeletes({
    deleteTask: async (...task) => sent.push(task),
    onShutdown: (run) => void hooks.push(run),
    sleep: () => new Promise(() => {}),
  })
  deferDelete('theirs', 'w')
  forget()
  deferDelete('mine', 'w')
  for (const run of hooks) await run()
  expect(sent).toEqual([['mine', 'w']])
})
