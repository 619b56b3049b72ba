/*
 * Runs the conversation and attachment calls against prepared answers instead of a server.
 * `tasksAnswering` takes the answers in the order in which the calls ask for them, and its `sent`
 * shows which requests went out, so an empty `sent` proves that a value was turned down before any
 * request. Most conversation tests go through `conversationOf`, which gives the comments and lets
 * a test replace the other three answers.
 */
import { assert, expect, test } from 'vitest'
import { COMMENT_PICTURE_MAX_BYTES } from '../../../bridge/tasks/task-conversation'
import { accepted, refused, tasksAnswering } from '../tasks-answering'
import { ACTIVITY_LIMIT } from './conversation-replies'

/**
 * A 404 without a code is how a route that the server doesn't offer answers.
 */
const OFF = refused(404, null)
const comment = (id: string, more = {}) => ({ id, body: id, createdAt: '2026-03-07T10:00:00.000Z', ...more })

/** The answers to the reads of the comments, the activity, the reactions and the pin. */
async function conversationOf(comments: object[], activity = OFF, reactions = OFF, pin = OFF) {
  const answer = await tasksAnswering(accepted({ comments }), activity, reactions, pin).tasks.conversation('t')
  // The assert also narrows the type, so that `conversation` can be read below.
  assert(answer.status === 'ok')
  return answer.conversation
}

test('puts replies under the top of their chain, and leaves orphans and loops on top', async () => {
  const { comments } = await conversationOf([
    comment('top', { externalSource: 'mail', externalId: '7' }),
    comment('reply', { replyToCommentId: 'top' }),
    comment('deeper', { replyToCommentId: 'reply' }),
    comment('imported', { externalSource: 'mail', replyToExternalId: '7' }),
    comment('other tool', { externalSource: 'chat', replyToExternalId: '7' }),
    comment('orphan', { replyToCommentId: 'gone' }),
    comment('a', { replyToCommentId: 'b' }),
    comment('b', { replyToCommentId: 'a' }),
  ])
  // 'imported' finds 'top' by source and external id, while 'other tool' has the same id 7 under
  // another source and stays on top. 'orphan' names a comment that isn't there, and a and b name
  // each other.
  expect(comments.map(({ threadId }) => threadId)).toEqual([null, 'top', 'top', 'top', null, null, null, null])
})

test.each([0, 1])('keeps the newest events, oldest first, with %i over the limit', async (over) => {
  // The index is the age in milliseconds, so event '0' is the newest and comes first, as the
  // server would send it.
  const events = Array.from({ length: ACTIVITY_LIMIT + over }, (_, age) => ({
    id: String(age),
    field: 'title',
    createdAt: new Date(1e12 - age).toISOString(),
  }))
  const { activity, activityCut } = await conversationOf([], accepted({ events }))
  // With one over the limit of 200, event '200' is cut: the list runs from '199' to '0' and
  // activityCut is true. With none over, the ends are the same and it is false.
  expect([activity?.[0]?.id, activity?.at(-1)?.id, activityCut]).toEqual([String(ACTIVITY_LIMIT - 1), '0', over > 0])
})

test('shows a custom field’s value by its names, and drops only an event or a comment that can’t be read', async () => {
  const event = (id: string, to: unknown) => ({ id, to, field: 'customField', createdAt: '2026-03-07T10:00:00.000Z' })
  const values = [
    ['Paid', 'Social'],
    [],
    { amount: 1200, currency: 'EUR' },
    { url: 'https://example.com', label: 'Plan' },
  ]
  // `{ secret: true }` has no label, name, amount or url, so no form fits and this event has to be
  // missing from the result.
  const events = [...values.map((to, index) => event(String(index), to)), event('unreadable', { secret: true })]
  const { activity, comments } = await conversationOf([comment('kept'), { id: 7 }], accepted({ events }))
  expect(activity?.map(({ to }) => to)).toEqual(['Paid, Social', null, 1200, 'Plan'])
  expect(comments).toHaveLength(1)
})

test('tells a part that failed from one that is not offered', async () => {
  expect(await conversationOf([])).toMatchObject({ activity: null, reactions: 'off', pinnedId: 'off' })
  // Here the 404 has a code, so the route exists and the reactions count as failed, null instead
  // of 'off'. The activity is null in both cases.
  const failed = await conversationOf([], refused(500, null), refused(404, 'issue_not_found'), { kind: 'unreachable' })
  expect(failed).toMatchObject({ activity: null, reactions: null, pinnedId: null })
})

// The first four rows share the status 404, so the code alone must tell them apart.
test.each([
  [404, 'comment_not_found', 'comment-gone'],
  [404, 'issue_not_found', 'not-found'],
  [404, 'not_found', 'not-taken'],
  [404, null, 'not-available'],
  [403, 'not_allowed', 'refused'],
])('a write refused with %i %s is %s', async (httpStatus, code, status) => {
  expect(await tasksAnswering(refused(httpStatus, code)).tasks.deleteComment('t', 'c')).toEqual({ status })
})

test('sends no picture that is too large or of another type', async () => {
  const { tasks, sent } = tasksAnswering(OFF)
  // One byte over the limit. The bytes are all zero and no picture either, so 'too-large' also
  // shows that the size is checked first.
  const large = new Uint8Array(COMMENT_PICTURE_MAX_BYTES + 1)
  expect(await tasks.addCommentPicture('t', { bytes: large })).toEqual({ status: 'too-large' })
  // The bytes are those of a GIF although the type says PNG: the content has to decide.
  const gif = { bytes: new TextEncoder().encode('GIF89a'), type: 'image/png' }
  expect(await tasks.addCommentPicture('t', gif)).toEqual({ status: 'not-a-picture' })
  expect(sent).toEqual([])
})

test('attaches and opens only web addresses', async () => {
  const { tasks, sent } = tasksAnswering(accepted({ downloadUrl: 'file:///etc/passwd' }))
  for (const url of ['http://example.com', 'mailto:a@example.com', 'HTTPS://example.com', 'https://']) {
    expect(await tasks.attachLink('t', url)).toEqual({ status: 'invalid-link' })
  }
  expect(sent).toEqual([])
  // This request does go out, and its answer holds a file address, which must end as 'gone' and
  // not be opened.
  expect(await tasks.openAttachment('t', 'a')).toEqual({ status: 'gone' })
})
