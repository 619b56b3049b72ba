/*
 * Holds the presentation table to the icon folder on disk and pins how keys resolve to names and
 * icons.
 */
import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { CONNECTOR_PRESENTATION, connectorDisplayName, connectorIconPath } from './presentation'

// The relative path needs the project root as working directory. Sorting keeps duplicates, so an
// icon used by two connectors fails too.
test('every icon of the folder belongs to one connector', () => {
  const files = readdirSync('src/renderer/public/connector-icons').map((file) => `./connector-icons/${file}`)
  const paths = Object.values(CONNECTOR_PRESENTATION).map(({ iconPath }) => iconPath)
  expect(paths.toSorted()).toEqual(files.toSorted())
})

test.each([
  ['ga4', 'Google Analytics', './connector-icons/google_analytics.svg'],
  ['shopify_analytics', 'Shopify', './connector-icons/shopify.svg'],
  ['sms', 'SMS', null],
  ['constructor', 'constructor', null],
  ['crm_of_tomorrow', 'crm_of_tomorrow', null],
])('%s is called "%s"', (key, name, path) => {
  // `constructor` shows that properties inherited from `Object.prototype` don't count as entries.
  expect(connectorDisplayName(key)).toBe(name)
  expect(connectorIconPath(key)).toBe(path)
})
