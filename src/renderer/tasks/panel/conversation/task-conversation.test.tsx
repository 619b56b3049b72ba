import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import type { TaskActivityEvent, TaskComment, TaskConversationData } from '../../../../bridge/tasks/task-conversation'
import { KeptPagesProvider } from '../../../shared/reads/kept-pages'
import { HALL, taskFixture } from '../../common/task-fixtures'
import { SayFailureContext } from '../../common/use-say-if-gone'
import { activitySentence } from './conversation-text'
import { streamItems } from './stream-items'
import { TaskConversation } from './task-conversation'
import { rosterOf } from './use-roster'

/**
 * The id is in capitals while authors and mentions below use 'owl', so the tests also prove that
 * ids match whatever their case.
 */
const OWL = { id: 'OWL', name: 'Blue Owl' }
/**
 * Takes one digit, 0 to 9. All times then have the same length and sort correctly as text, which
 * `mergeStream` relies on.
 */
const at = (minute: number) => `2026-03-07T10:0${minute}:00.000Z`
/**
 * The id doubles as the body, so `comment('Done', 2)` is a comment that says Done.
 */
const comment = (id: string, minute: number, more: Partial<TaskComment> = {}): TaskComment => ({
  ...{ id, body: id, at: at(minute), author: { kind: 'person', id: 'owl' }, imported: false, threadId: null },
  ...more,
})
const event = (id: string, minute: number, more: Partial<TaskActivityEvent> = {}): TaskActivityEvent => ({
  ...{ id, at: at(minute), field: 'title', to: null, valueRedacted: false, fieldLabel: null },
  ...{ actor: { kind: 'automation', name: null }, ...more },
})
/**
 * Empty but loaded: null for `activity` or `reactions` would mean a failed read and add a note to
 * the stream.
 */
const DATA: TaskConversationData = {
  comments: [comment('first', 1)],
  activity: [],
  activityCut: false,
  reactions: {},
  pinnedId: null,
}
const READ = { status: 'ok', conversation: DATA } as const

/**
 * Looked up at each call, since reopening a panel replaces the element.
 */
const box = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Comment' })
const button = (name: string | RegExp) => screen.getByRole('button', { name })

const reply = () => screen.findByRole<HTMLTextAreaElement>('textbox', { name: 'Reply' })
/**
 * The first menu in the document belongs to the top comment, also when replies are open. The
 * fallback only satisfies the types, as `findAllByRole` rejects when it finds nothing.
 */
async function startReply() {
  await userEvent.click((await screen.findAllByRole('button', { name: 'More actions' }))[0] ?? document.body)
  await userEvent.click(screen.getByRole('menuitem', { name: 'Reply' }))
}

/**
 * A null task closes the panel but leaves the provider mounted, so whatever outlives the panel can
 * be checked. The key makes another task a fresh mount.
 */
const panelOf = (taskId: string | null, userId = 'me') => (
  <KeptPagesProvider userId={userId}>
    {taskId && (
      <TaskConversation key={taskId} userId={userId} task={taskFixture(taskId)} list={HALL} members={[OWL]} isShown />
    )}
  </KeptPagesProvider>
)

async function open(data: Partial<TaskConversationData> = {}, canEdit = true, sayFailure = vi.fn()) {
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  render(
    <KeptPagesProvider userId="me">
      <SayFailureContext value={sayFailure}>
        <TaskConversation userId="me" task={taskFixture('t', { canEdit })} list={HALL} members={[OWL]} isShown />
      </SayFailureContext>
    </KeptPagesProvider>,
  )
  // The read has to be pending before it can be answered.
  await vi.waitUntil(() => bridge.requests('tasks.conversation').length)
  await bridge.answer('tasks.conversation', { status: 'ok', conversation: { ...DATA, ...data } })
  return bridge
}

test('a picked mention follows the typing, and a comment that was not sent is back beside what was typed since', async () => {
  const bridge = await open()
  await userEvent.type(box(), '@bl{Enter}')
  expect([box().value, screen.queryByRole('listbox')]).toEqual(['@Blue Owl ', null])
  // Typing 'Hi ' in front moves the picked mention from 0 to 3, and the request below shows that
  // its user id moved along. Control+Enter sends and empties the box, so 'More' is typed while the
  // send is pending.
  await userEvent.keyboard('{Home}Hi {Control>}{Enter}{/Control}More')
  expect(bridge.requests('tasks.addComment')).toEqual([['t', 'Hi [@Blue Owl](mention:owl)', null, '']])

  // This answer leaves open whether the comment arrived, so the conversation is read again. That
  // read lacks the comment, which therefore returns as a paragraph under 'More'.
  await bridge.answer('tasks.addComment', { status: 'unavailable', retryAfterMs: null })
  await bridge.answer('tasks.conversation', READ)
  expect(box().value).toBe('More\n\nHi @Blue Owl')
  screen.getByRole('alert')
  await userEvent.click(button('Send'))
  await bridge.answer('tasks.addComment', { status: 'ok', comment: comment('sent', 2) })
  expect([box().value, screen.queryByRole('alert')]).toEqual(['', null])
})

test('a comment that a quit left half written is back with its mention', async () => {
  const bridge = await open()
  // A held draft comes in the stored form. The box shows the bare name, and sending it unchanged
  // proves that the user id was kept.
  await bridge.answer('drafts.held', 'Hi [@Blue Owl](mention:owl)')
  expect(box().value).toBe('Hi @Blue Owl')
  await userEvent.click(button('Send'))
  expect(bridge.requests('tasks.addComment')).toEqual([['t', 'Hi [@Blue Owl](mention:owl)', null, '']])
})

test('a space after a whole name ends the mention, so that Enter begins a new line', async () => {
  await open()
  await userEvent.type(box(), '@blue owl {Enter}')
  await userEvent.type(box(), '@blue {Enter}')
  expect(box().value).toBe('@blue owl \n@Blue Owl ')
})

test('a comment that arrived although its answer was lost counts as sent', async () => {
  const bridge = await open()
  await userEvent.type(box(), 'Done{Control>}{Enter}{/Control}')
  await bridge.answer('tasks.addComment', { status: 'unavailable', retryAfterMs: null })
  // The new read has a comment by 'me' with the same body, and that settles the lost answer:
  // nothing is put back and no alert is shown.
  const comments = [...DATA.comments, comment('Done', 2, { author: { kind: 'person', id: 'me' } })]
  await bridge.answer('tasks.conversation', { status: 'ok', conversation: { ...DATA, comments } })
  expect([box().value, screen.queryByRole('alert')]).toEqual(['', null])
})

test('a comment that is refused after the panel was closed is said in the note', async () => {
  const sayFailure = vi.fn()
  const bridge = await open({}, true, sayFailure)
  await userEvent.type(box(), 'Done{Control>}{Enter}{/Control}')
  // Unmounts the provider as well, so no box is left to take the text back and the failure has to
  // go through `sayFailure`.
  cleanup()
  await bridge.answer('tasks.addComment', { status: 'refused' })
  expect(sayFailure).toHaveBeenCalledOnce()
})

test.each([
  ['before', [null, 'other']],
  ['after', [null, 't']],
])('a comment that fails %s its task is opened again is back in that box, once', async (_, meanwhile) => {
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  const { rerender } = render(panelOf('t'))
  await vi.waitUntil(() => bridge.requests('tasks.conversation').length)
  await userEvent.type(box(), '@bl{Enter}done{Control>}{Enter}{/Control}')
  // In the first case another task is open when the refusal comes, and its box must stay empty. In
  // the second the same task is open again and gets the text at once.
  for (const taskId of meanwhile) rerender(panelOf(taskId))
  await bridge.answer('tasks.addComment', { status: 'refused' })
  expect(box().value).toBe(meanwhile.includes('t') ? '@Blue Owl done' : '')

  // Opens the task in the first case and changes nothing in the second. From here both must hold
  // the text once, with its mention intact.
  rerender(panelOf('t'))
  await userEvent.click(button('Send'))
  await bridge.answer('tasks.addComment', { status: 'ok', comment: comment('sent', 2) })
  expect(bridge.requests('tasks.addComment').at(-1)).toEqual(['t', '[@Blue Owl](mention:owl) done', null, ''])
  expect(box().value).toBe('')
})

test.each([
  ['person', 'you', 'first'],
  ['workspace', 'me', 'second'],
])('a comment that failed is not shown to another %s', async (_, userId, workspaceId) => {
  const chosen = (id: string) => ({ status: 'ready', chosen: { id, name: id }, options: [] }) as const
  const bridge = fakeBridge({ workspace: { getState: async () => chosen('first') } })
  const { rerender } = render(panelOf('t'))
  await vi.waitUntil(() => bridge.requests('tasks.conversation').length)
  await userEvent.type(box(), 'Done{Control>}{Enter}{/Control}')
  // The panel closes while the send is pending, then either the person or the workspace changes;
  // each row keeps the other the same. The refusal arrives only after that, so the text must not
  // follow into the new panel.
  rerender(panelOf(null))
  rerender(panelOf(null, userId))
  await bridge.emit('workspace.onStateChanged', chosen(workspaceId))
  await bridge.answer('tasks.addComment', { status: 'refused' })
  rerender(panelOf('t', userId))
  expect(box().value).toBe('')
})

test('a half-written reply outlives its folded thread and its closed panel, until it is given up', async () => {
  const conversation = { ...DATA, comments: [comment('first', 1), comment('answer', 2, { threadId: 'first' })] }
  // Reads answer themselves here, because the panel is opened twice and their timing doesn't
  // matter.
  const bridge = fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) },
    tasks: { conversation: async () => ({ status: 'ok', conversation }) },
  })
  const { rerender } = render(panelOf('t'))
  await startReply()
  await userEvent.type(await reply(), 'Half a')
  // Only a thread with replies has this switch, which is why the data includes 'answer'. Folding
  // unmounts the box, and ' word' is later added to the text that was kept.
  await userEvent.click(button(/collapse/))
  await startReply()
  await userEvent.type(await reply(), ' word')
  rerender(panelOf(null))
  rerender(panelOf('t'))
  await screen.findByDisplayValue('Half a word')

  await userEvent.type(await reply(), '{Escape}')
  await startReply()
  expect([(await reply()).value, bridge.requests('tasks.addComment')]).toEqual(['', []])
  expect(bridge.requests('drafts.hold').at(-1)).toEqual(['first', '']) // Or it would be back after a quit.
})

test('the next reply can be written during a send, and giving it up doesn’t give up the one that failed', async () => {
  const bridge = await open()
  await startReply()
  // The first reply is still pending when 'Tomorrow' is typed, so the thread has two texts at
  // once: one being sent and one being written.
  await userEvent.type(await reply(), 'I’ll ask{Control>}{Enter}{/Control}Tomorrow')
  expect((await reply()).value).toBe('Tomorrow')
  // Escape gives up 'Tomorrow' alone. The refusal comes afterwards and must still bring the first
  // reply back.
  await userEvent.keyboard('{Escape}')
  await bridge.answer('tasks.addComment', { status: 'refused' })
  await startReply()
  expect((await reply()).value).toBe('I’ll ask')
})

test('a reply that fails comes back beside the one that is being typed, not into it', async () => {
  const bridge = await open()
  await startReply()
  await userEvent.type(await reply(), 'I’ll ask{Control>}{Enter}{/Control}Tomorrow')
  await bridge.answer('tasks.addComment', { status: 'refused' })
  // Typing goes on after the failed reply was added below. The words must join 'Tomorrow', so the
  // caret may not jump to the end of the longer text.
  await userEvent.keyboard(' at ten')
  expect((await reply()).value).toBe('Tomorrow at ten\n\nI’ll ask')
})

test('pasted pictures hold the send back until both have answered, and replace only what was selected before', async () => {
  const bridge = await open()
  const files = ['a', 'b'].map((name) => new File([name], name, { type: 'image/png' }))
  await userEvent.type(box(), 'See PLAN')
  // Selects 'PLAN', the text that the pictures are to replace.
  box().setSelectionRange(4, 8)
  fireEvent.paste(box(), { clipboardData: { files, getData: () => '' } })
  await vi.waitUntil(() => bridge.requests('tasks.addCommentPicture').length === 2)
  // Answers the second upload first. Its picture takes the place of 'PLAN', and the click on Send
  // does nothing while the other upload is pending.
  await bridge.answer('tasks.addCommentPicture', { status: 'ok', src: '/b' }, 1)
  await userEvent.click(button('Send'))
  expect(bridge.requests('tasks.addComment')).toEqual([])
  // Now everything is selected, which is no longer 'PLAN'. The late picture therefore goes in at
  // the end of the selection and removes nothing.
  box().select()
  await bridge.answer('tasks.addCommentPicture', { status: 'ok', src: '/a' })
  expect(box().value).toBe('See ![image](/b)![image](/a)')
})

test('quick reactions are sent one after another, and a refused one goes with its message', async () => {
  const bridge = await open()
  // Three clicks mean on, off and on. Only the first is sent at once, yet the button already shows
  // the final state with a count of 1.
  await userEvent.tripleClick(button('React with thumbs up'))
  const sent = () => bridge.requests('tasks.react').map((args) => args[3])
  expect(sent()).toEqual([true])
  button('thumbs up, 1 reaction, including yours')
  // Each answer releases the next request in the order of the clicks. When the third is refused,
  // the reaction falls back to off, the last state that was accepted.
  await bridge.answer('tasks.react', { status: 'ok' })
  await bridge.answer('tasks.react', { status: 'ok' })
  expect(sent()).toEqual([true, false, true])
  await bridge.answer('tasks.react', { status: 'refused' })
  expect(screen.queryByRole('button', { pressed: true })).toBeNull()
  screen.getByRole('alert')
})

// Authors may edit and delete their own comment without edit rights on the task, unless it was
// imported. An agent's comment can be deleted by an editor but not pinned.
test.each([
  ['a viewer, on their own comment', false, { author: { kind: 'person', id: 'ME' } }, ['Edit', 'Delete']],
  ['a viewer, on another', false, {}, []],
  ['an editor, on an imported one', true, { author: { kind: 'person', id: 'me' }, imported: true }, ['Pin', 'Reply']],
  ['an editor, on an agent’s', true, { author: { kind: 'agent', id: 'a' } }, ['Reply', 'Delete']],
] as const)('the usable actions of %s', async (_, canEdit, more, usable) => {
  await open({ comments: [comment('first', 1, more)] }, canEdit)
  await userEvent.click(button('More actions'))
  // Actions that can't be used stay in the menu as disabled items. The row that expects none
  // depends on this, since `getAllByRole` throws when it finds no item at all.
  const items = screen.getAllByRole('menuitem').filter((item) => item.getAttribute('aria-disabled') !== 'true')
  expect(items.map(({ textContent }) => textContent)).toEqual(usable)
})

test('the pinned comment leaves the stream, and events between comments make runs', () => {
  const comments = [comment('a', 1), comment('pinned', 3), comment('b', 5), comment('reply', 6, { threadId: 'a' })]
  const data = { ...DATA, comments, pinnedId: 'pinned', activity: [event('x', 1), event('y', 4), event('z', 7)] }
  const order = (sort: 'newest' | 'oldest') =>
    streamItems(data, sort).items.map((item) => (item.kind === 'run' ? item.events.map(({ id }) => id) : item.id))
  // 'a' and 'x' share minute 1, where the comment goes first. The pinned comment at minute 3 no
  // longer separates 'x' from 'y', so they form one run, and the reply at minute 6 doesn't appear
  // among the items.
  expect(order('oldest')).toEqual(['a', ['x', 'y'], 'b', ['z']])
  // Exactly the reverse, inside the runs too.
  expect(order('newest')).toEqual([['z'], 'b', ['y', 'x'], 'a'])
})

// 'left' is not in the roster and so reads as a former member. A redacted value stays out of the
// sentence even though the event carries 4800, and a null value reads as cleared.
test.each([
  [{ field: 'status', to: 'in_review' }, 'set status to in review'],
  [{ field: 'assigneeUserId', to: 'owl' }, 'assigned this to Blue Owl'],
  [{ field: 'assigneeUserId', to: 'left' }, 'assigned this to a former team member'],
  [{ field: 'customField', to: 4800, fieldLabel: 'Budget', valueRedacted: true }, 'updated Budget'],
  [{ field: 'dueDate', to: null }, 'cleared the due date'],
])('the event %j reads %j', (more, sentence) => {
  expect(activitySentence(event('e', 1, more), rosterOf([OWL], []), HALL.statuses)).toBe(sentence)
})
