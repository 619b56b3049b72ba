/*
 * Each row folds the typed text with `searchKey`, while `matches` folds the name.
 */
import { expect, test } from 'vitest'
import { matches, searchKey } from './search-text'

// Thai vowel marks must survive the folding, so two names that differ only in one stay apart.
test.each([
  ['jose', 'José Muñoz', true],
  ['soren ostergard', 'Søren Østergård', true],
  ['ismet', 'İsmet Işık', true],
  ['isik', 'İsmet Işık', true],
  ['eliyev', 'Leyla Əliyeva', true],
  ['strauss', 'Anna Strauß', true],
  ["d'arcy", 'Claire D’Arcy', true],
  ['ธิดา', 'ธิดา แสงทอง', true],
  ['ธิดา', 'ธีดา แสงทอง', false],
  ['फरीदा', 'फ़रीदा', true],
  ['चांदनी', 'चाँदनी', true],
])('"%s" finds %s: %s', (typed, name, isFound) => {
  expect(matches(searchKey(typed), name)).toBe(isFound)
})
