import { expect, test } from 'vitest'
import { withSharedDefinitions } from './shared-definitions'

test('each piece gets the definitions that it uses', () => {
  const note = '[^1]: In the hall.\n    By night.'
  expect(withSharedDefinitions(['Measured[^1], see [Page].', 'No notes', `${note}\n[page]: https://a.test`])).toEqual([
    `Measured[^1], see [Page].\n\n${note}\n\n[page]: https://a.test`,
    'No notes',
    `${note}\n[page]: https://a.test`,
  ])
})
