import { expect, test } from 'vitest'
import { createKeptCards, questionKey } from './create-kept-cards'

test('after many threads, only what was typed is left of an old one, and all of one that is still open', () => {
  const { of: keptForCards } = createKeptCards((threadId) => threadId === 'open')
  const show = (threadId: string) =>
    keptForCards(threadId)
      .set('proposal', { holdsInput: () => false, holdsText: () => false })
      .set('answer', { holdsInput: () => threadId === 'typed', holdsText: () => false })
  for (const threadId of ['typed', 'open', 'read']) show(threadId)
  for (let at = 0; at < 100; at += 1) show(`later ${at}`)

  expect([...keptForCards('typed').keys()]).toEqual(['answer'])
  expect([...keptForCards('open').keys()]).toEqual(['proposal', 'answer'])
  expect([...keptForCards('read').keys()]).toEqual([])
})

test('what is typed into a question counts as unsaved until that question is answered', () => {
  const { of, answered, holdsText } = createKeptCards(() => true)
  of('t').set(questionKey('a', 'text'), { holdsInput: () => true, holdsText: () => true })
  answered('t', 'b')
  expect(holdsText()).toBe(true)
  answered('t', 'a')
  expect(holdsText()).toBe(false)
})
