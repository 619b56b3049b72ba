/*
 * Checks how the saved messages of a thread become question and answer rows. Small builders make
 * messages by role, and rowsOf gives each an id and a time from its position before the schema and
 * toAskRows see it. An expected 'm5' or 't0' therefore names the message that the value came from.
 */
import { expect, test } from 'vitest'
import { type ReadCard, savedMessage, toAskRows } from './to-ask-rows'

const MINUTES = '0f0d1c9e-1111-4111-8111-000000000001'
const SURVEY = '0f0d1c9e-1111-4111-8111-000000000002'
const STEPS = { nextStepSuggestions: { items: [{ label: 'More?', prompt: 'More?' }] } }

const user = (content: string | null, more = {}) => ({ role: 'user', content, ...more })
const agent = (content: string, metadata = {}) => ({ role: 'agent', content, metadata })
const calls = (id: string, metadata = {}) => ({ role: 'agent', toolCalls: [{ id, name: `use_${id}` }], metadata })
const result = (toolCallId: string, content: string) => ({ role: 'tool', toolCallId, content })

function rowsOf(messages: readonly object[], readCard?: ReadCard) {
  const saved = messages.map((message, at) => savedMessage.parse({ id: `m${at}`, createdAt: `t${at}`, ...message }))
  return toAskRows(saved, readCard)
}

test('gathers tool calls, their first results and the text into one answer', () => {
  // Line breaks alone count as no text, so this message stays open for what follows instead of
  // becoming an answer of its own.
  const lineBreaks = { ...calls('a'), content: '\n\n' }
  // The row takes its id from the text at index 5 and its time from index 0. Of the two results
  // for 'a' the first counts, hence 1, and 'b' has none, so it is still running and gets no card.
  const messages = [lineBreaks, result('a', '[1]'), result('a', '[]'), { role: 'system' }, calls('b'), agent('Done')]
  expect(
    rowsOf(messages, ({ id }, content) =>
      content ? { type: 'link', label: id, href: null, description: null } : null,
    ),
  ).toEqual([
    {
      kind: 'answer',
      id: 'm5',
      createdAt: 't0',
      markdown: 'Done',
      nextSteps: [],
      tools: [
        { name: 'use_a', outcome: { kind: 'count', count: 1 }, card: expect.objectContaining({ label: 'a' }) },
        { name: 'use_b', outcome: { kind: 'running' } },
      ],
    },
  ])
})

test('an answer without text ends at another agent, at a question and at the end', () => {
  // The last agentId isn't a GUID: the schema turns it into undefined rather than refusing the
  // message.
  const messages = [
    calls('a', { agentId: MINUTES }),
    calls('b', { agentId: MINUTES }),
    calls('c', { agentId: SURVEY }),
    user('And?'),
    calls('d', { agentId: 'not an id' }),
  ]
  expect(rowsOf(messages)).toMatchObject([
    { id: 'm0', markdown: '', agentId: MINUTES, tools: [{ name: 'use_a' }, { name: 'use_b' }] },
    { id: 'm2', agentId: SURVEY },
    { kind: 'question' },
    expect.not.objectContaining({ agentId: expect.anything() }),
  ])
})

test('keeps a question’s files, author and failed turn, and passes over empty messages', () => {
  const attachments = [{ id: 'f', mimeType: 'image/png', sizeBytes: 3 }]
  const asked = user(null, { attachments, createdByUserId: MINUTES, metadata: { turnFailed: true } })
  // The question has no text either, but its attachment keeps it. The schema fills in null for the
  // missing fileName.
  expect(rowsOf([user(''), agent(''), asked])).toEqual([
    {
      kind: 'question',
      id: 'm2',
      createdAt: 't2',
      text: '',
      unanswered: true,
      attachments: [{ ...attachments[0], fileName: null }],
      authorUserId: MINUTES,
    },
  ])
})

// Next steps stay only on the newest row that is a question or has text. Tools alone make a row
// with empty markdown, so 'First' remains the newest there.
test.each([
  { after: 'nothing', later: [], steps: ['More?'] },
  { after: 'tools alone', later: [calls('a')], steps: ['More?'] },
  { after: 'a question', later: [user('Why?')], steps: [] },
  { after: 'another answer', later: [agent('Also')], steps: [] },
])('next steps of an answer followed by $after: $steps', ({ later, steps }) => {
  expect(rowsOf([agent('First', STEPS), ...later])[0]).toMatchObject({ nextSteps: steps })
})
