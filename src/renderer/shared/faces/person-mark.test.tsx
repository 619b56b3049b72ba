/*
 * Covers what avatars do when something is missing: a photo that fails to load, guests who are
 * only counted, and call participants whose pictures can't be assigned with certainty.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { callFacesByName } from './call-faces'
import { GuestInitials } from './guest-stacks'
import { PersonMark } from './person-mark'

test('a broken photo falls back to the initials, and a new one is tried again', () => {
  const { container, rerender } = render(<PersonMark name="Ann Lee" picture="data:old" size={24} />)
  const photo = () => container.querySelector('img')
  // The test DOM loads no images, so the failure is fired by hand. A second picture must then be
  // tried, because the failure belongs to the first one only.
  fireEvent.error(photo() ?? container)
  expect(screen.getByText('AL')).toBeDefined()
  rerender(<PersonMark name="Ann Lee" picture="data:new" size={24} />)
  expect(photo()?.src).toBe('data:new')
})

test('a stack counts hidden guests, including those that are not listed', () => {
  const { container, rerender } = render(<GuestInitials guests={[{ name: 'Ann Lee' }, {}]} total={5} />)
  // Two marks are shown, so the badge says 5 - 2 = 3. Only one guest has a name, so the sentence
  // says 5 - 1 = 4.
  expect(container.textContent).toBe('AL+3With Ann Lee and 4 more')
  rerender(<GuestInitials guests={[]} total={5} />)
  expect(container.textContent).toBe('')
})

test.each([
  {
    name: 'one picture each',
    pictures: ['a', null, 'c'],
    faces: [
      ['Ann', 'a'],
      ['Mara', 'c'],
    ],
  },
  { name: 'lists that do not match', pictures: ['a'], faces: [] },
  { name: 'no pictures', pictures: undefined, faces: [] },
])('faces of a call: $name', ({ pictures, faces }) => {
  // Jean's null gives no entry and doesn't shift Mara's picture. With lists of different lengths
  // no position can be relied on, so nobody gets one.
  expect([...callFacesByName(['Ann', 'Jean', 'Mara'], pictures)]).toEqual(faces)
})

test('two participants of one name have no face', () => {
  expect([...callFacesByName(['Ann', 'Jean', 'Ann'], ['a', 'b', 'c'])]).toEqual([['Jean', 'b']])
})
