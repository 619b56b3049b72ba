import { expect, test } from 'vitest'
import { createDrafts } from './create-drafts'
import { fakeKeptTexts } from './fake-kept-texts'
import { fakeQuit } from './fake-quit'
import { logger } from './logger'

/** Each call starts the app anew, on the same file. No timer runs out. */
function computer() {
  const unsent = { ...fakeKeptTexts(), startTimer: () => () => {} }
  return (person: string) => {
    const quit = fakeQuit()
    const drafts = createDrafts({ unsent, ...quit.hooks, log: logger.create('drafts') })
    drafts.setActive(true, 'lost', person)
    return { ...drafts, quit: quit.shutDown }
  }
}

test('half-written texts outlive a quit, for the person who wrote them', async () => {
  const start = computer()
  const first = start('maren')
  first.hold('studio', 'Aiko, could you')
  first.hold('tender', 'Lot 2')
  expect(await first.held('studio')).toBe('Aiko, could you')
  await first.quit()

  const next = start('maren')
  expect([await next.held('studio'), await next.held('tender')]).toEqual(['Aiko, could you', 'Lot 2'])
  next.setActive(false)
  next.setActive(true, 'lost', 'aiko')
  expect(await next.held('studio')).toBe('')
})

test('a text that was emptied isn’t back after a crash, also if the file hadn’t been read yet', async () => {
  const start = computer()
  const first = start('maren')
  first.hold('studio', 'Sent')
  first.hold('tender', 'Sent, too')
  await first.quit()

  const second = start('maren')
  second.hold('studio', '')
  await second.held('tender')
  second.hold('tender', '')
  const third = start('maren')
  expect([await third.held('studio'), await third.held('tender')]).toEqual(['', ''])
})
