/*
 * Pins how raw names become labels, and that a text which is a label already stays as it is.
 * "constructor" guards the curated lookup, where a plain object would find an inherited function.
 */
import { expect, test } from 'vitest'
import { fieldLabel, keyLabel } from './field-label'

test.each([
  ['hostName', 'Hostname'],
  ['keyEvents:purchase', 'Key events (purchase)'],
  ['sessionSourcePlatform', 'Session source platform'],
  ['gross_revenue_usd', 'Gross revenue USD'],
  ['conversion_value', 'Revenue'],
  ['e-mail', 'E-mail'],
  ['Net sales (EUR)', 'Net sales (EUR)'],
  ['constructor', 'Constructor'],
])('labels the field %s as %s', (name, label) => {
  expect(fieldLabel(name)).toBe(label)
})

test("keeps a person's own capitals", () => {
  expect(keyLabel('Q1_Sales', 'person')).toBe('Q1 Sales')
  expect(keyLabel('q1_sales', 'person')).toBe('Q1 sales')
})
