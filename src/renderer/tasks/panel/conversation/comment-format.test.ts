/*
 * Checks both directions of the comment format: stored text read into parts, and a draft with
 * picks written to stored text and back. Fixed cases cover the edges of each token, and a seeded
 * random test covers how tokens and stray brackets behave side by side.
 */
import { expect, test } from 'vitest'
import { FIRST_SEED } from '../../../../../tests/first-seed'
import { seededRandom } from '../../../../../tests/seeded-random'
import { commentBody, commentDraft, commentParts, type MentionPick, mentionQuery } from './comment-format'

/**
 * The two ids differ only in their last character. It is a letter, so upper-casing TASK really
 * changes the string and tests that the owner is compared without case.
 */
const TASK = '0f0d1c9e-1111-4111-8111-00000000000a'
const OTHER = '0f0d1c9e-1111-4111-8111-00000000000b'
const picture = (taskId: string) => `![image](/api/attachments/images/task/${taskId}/${OTHER}.png)`

test('reads mentions, pictures, links and bare addresses', () => {
  // The bare address first matches 21 characters, up to and including ").". Trimming the closing
  // punctuation leaves 19, and the rest returns as text.
  const body = `[@Blue Owl](mention:AB-1)${picture(TASK.toUpperCase())}[plan](https://a.example/p) (https://b.example/q).`
  expect(commentParts(body, TASK)).toEqual([
    { kind: 'mention', name: 'Blue Owl', userId: 'ab-1' },
    { kind: 'picture', alt: 'image', file: `${OTHER}.png` },
    { kind: 'link', text: 'plan', href: 'https://a.example/p' },
    { kind: 'text', text: ' (' },
    { kind: 'link', text: 'https://b.example/q', href: 'https://b.example/q' },
    { kind: 'text', text: ').' },
  ])
})

// A token that is turned down must not split its surroundings, so each case expects one text part
// holding the whole input.
test.each([
  '<img src=x onerror=alert(1)> **bold**',
  '[click](javascript:alert) [again](javascript:alert(1))',
  'http://a.example and https://user@a.example',
  '![tracker](https://a.example/pixel.png)',
  picture(OTHER),
])('%s stays text', (text) => {
  expect(commentParts(text, TASK)).toEqual([{ kind: 'text', text }])
})

// An empty query means a mention has just begun, while undefined means there is none. The last
// case is one character over the limit of 40.
test.each([
  ['@', ''],
  ['Hi @Blue Owl', 'Blue Owl'],
  ['owl@example', undefined],
  ['@Blue  Owl', undefined],
  ['@\nBlue', undefined],
  [`@${'x'.repeat(41)}`, undefined],
])('the mention being typed in %j is %j', (text, query) => {
  expect(mentionQuery(text, text.length)?.query).toBe(query)
})

test('writes only picks that stand and do not overlap, and never as a picture', () => {
  const pick = (name: string, start: number) => ({ userId: 'u', name, start })
  expect(commentBody('Wow!@Blue @Own', [pick('Owl', 10), pick('Blue', 4), pick('Bl', 4)])).toBe(
    'Wow! [@Blue](mention:u) @Own',
  )
})

test('a random draft comes back as it was, and its mentions are read', () => {
  // The exclamation mark comes with a space after it. A mention right behind a bare one would get
  // a space added, and the draft would not come back equal.
  const pieces = ['[', ']', '(', ')', '](', '@', '[@', ' ', '\n', '! ', 'é😀', 'https://a.example/', picture(TASK)]
  const names = ['Blue Owl', 'Lucía (site)', 'O’Hara', '林']
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 500; seed++) {
    const random = seededRandom(seed)
    const oneOf = (all: string[]) => all[Math.floor(random() * all.length)] ?? ''
    const picks: MentionPick[] = []
    let text = ''
    for (let step = 0; step < 20; step++) {
      const name = random() < 0.3 ? oneOf(names) : null
      // The offset is taken before the name is appended, so it points at the at sign. It counts
      // UTF-16 units, in which 😀 takes two.
      if (name) picks.push({ userId: `user-${step}`, name, start: text.length })
      text += name ? `@${name}` : oneOf(pieces)
    }
    const body = commentBody(text, picks)
    expect(commentDraft(body), `seed ${seed}`).toEqual({ text, picks })
    expect(
      commentParts(body, TASK).filter(({ kind }) => kind === 'mention'),
      `seed ${seed}`,
    ).toHaveLength(picks.length)
  }
})
