/*
 * Checks that a path becomes a web link only if it stays within the web app, with its old
 * workspace replaced, and that an outside address opens only over https and without credentials.
 */
import { expect, test } from 'vitest'
import { driveLink, webLinkOf } from './cortex-addresses'

const WEB = 'https://vemra.example.com'

test.each([
  ['/agents?workspace=old&tab=all', `${WEB}/agents?workspace=w1&tab=all`],
  ['//vemra.example.com/agents', null],
  ['/\\evil.example.com', null],
  ['/\t/evil.example.com', null],
  [`${WEB}/agents`, null],
])('the web path %s', (path, link) => {
  expect(webLinkOf(path, WEB, 'w1')).toBe(link)
})

test.each(['http://example.com', 'javascript:alert(1)', 'https://bank.example.com@evil.example.com', 'plan.pdf'])(
  '%s is not opened',
  (address) => expect(driveLink(address)).toBeNull(),
)
