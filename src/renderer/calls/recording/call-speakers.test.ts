/*
 * Checks how names from participants and transcript merge into one list, and how that list is cut
 * to the available tiles.
 */
import { expect, test } from 'vitest'
import { callSpeakers, speakerTiles } from './call-speakers'

test('a speaker who also took part is one person, in the place of the participant', () => {
  const row = { index: 0, startMs: 0, timestampLabel: null, text: '' }
  const rows = [' lucía  ferrer', null, 'Ann', '  '].map((speaker) => ({ ...row, speaker }))
  expect(callSpeakers(['Mara', 'Lucía Ferrer', ''], rows)).toEqual(['Mara', 'Lucía Ferrer', 'Ann'])
})

test('whoever speaks has a tile, however many are in the call', () => {
  const people = ['A', 'B', 'C', 'D', 'E', 'F', 'G', 'H']
  // Eight people exceed six tiles, so five are named: H, at index 7, takes the fifth place from E.
  const { tiles, others } = speakerTiles(people, 'h')
  expect(tiles.map(({ name, isLit }) => (isLit ? `${name}!` : name))).toEqual(['A', 'B', 'C', 'D', 'H!'])
  expect(others).toEqual(['E', 'F', 'G'])
  expect(speakerTiles(people.slice(0, 6), null).others).toEqual([])
})
