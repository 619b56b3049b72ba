/*
 * Drives the whole panel through its roles and names, with a fake bridge in place of the real one.
 * A test types or clicks, answers a request by its name, and then checks the screen, the requests
 * or the calls of `onChange`. The title and the estimate go out through `onChange`, while custom
 * fields, time, subtasks, links and followers go over the bridge. The host is a mock, so a changed
 * title comes back only when a test passes a new task to `show`.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskDetail } from '../../../bridge/tasks/task-detail'
import type { PanelField } from '../../../bridge/tasks/task-fields'
import { DONE, HALL, taskFixture } from '../common/task-fixtures'
import { SayFailureContext } from '../common/use-say-if-gone'
import { descriptionLine } from './description/task-description'
import { TaskPanel } from './task-panel'
import { useTaskDetail } from './use-task-detail'

/**
 * The letter is both id and title, so typing "1" into A's title gives "a1", and requests about B
 * begin with "b".
 */
const [A, B] = [taskFixture('a'), taskFixture('b')]
/**
 * The limit of 5 is small on purpose: "A-123" just fits and "A-1234" is one too long. The null
 * value shows as an empty box.
 */
const DRAWING: PanelField = { id: 'f', name: 'Drawing', type: 'text', maxLength: 5, value: null }
/**
 * 60,000 ms is one minute, so the form for this entry starts with "1m".
 */
const ENTRY = { id: 'e', durationMs: 60_000, startedAt: null, description: null, userName: null, synced: false }
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const
const REFUSED = { status: 'refused' } as const

/**
 * `getByRole` throws unless exactly one element matches, so a bare `button(...)` line in a test is
 * an assertion of its own.
 */
const button = (name: string | RegExp) => screen.getByRole('button', { name })
/**
 * The type argument is there for `value`. The title's box is really a textarea, which has that
 * too.
 */
const box = (name: string) => screen.getByRole<HTMLInputElement>('textbox', { name })

/**
 * Plays the host: it holds `useTaskDetail` for the task it shows, as the panel's props ask.
 * `today` is fixed, so no result depends on the clock. The panel has no key here, so a switch from
 * A to B updates the same instance.
 */
function Panel({ task, onChange = () => {} }: { task: Task; onChange?: () => void }) {
  const ignore = () => {}
  return (
    <TaskPanel
      {...{
        titleId: 'title',
        userId: 'me',
        onUndone: ignore,
        task,
        parents: [],
        list: HALL,
        placed: null,
        people: [],
        today: '2026-03-07',
        failure: null,
      }}
      {...{ onChange, onRetry: ignore, onDismiss: ignore, onDelete: ignore, onClose: ignore, onCopyLink: ignore }}
      {...{ onOpenOnWeb: ignore, onOpenPlace: ignore, onOpenTask: ignore, onMove: ignore }}
      detail={useTaskDetail(task.id)}
    />
  )
}

/**
 * `parts` is spread last and replaces whole members: passing `fields` drops the Drawing field, it
 * doesn't add to it.
 */
function detailOf(task: Task, parts: Partial<TaskDetail> = {}) {
  const empty = { description: '', list: HALL, pictures: [], subtasks: {}, subtasksComplete: true, unread: [] }
  return {
    status: 'ok',
    detail: { ...empty, task, fields: [DRAWING], time: { entries: [], totalMs: 0 }, ...parts },
  } as const
}

/**
 * Opens A, answers its first read and unfolds "More fields", since the estimate and the custom
 * fields stand behind that button. `show` renders the same tree again, either with a newer state
 * of A or with another task.
 */
async function openPanel(parts: Partial<TaskDetail> = {}) {
  const bridge = fakeBridge()
  const onChange = vi.fn()
  const say = vi.fn()
  // Catches in `say` the failures that are reported outside the panel. `rerender` keeps the
  // wrapper, so this still works after a switch of task.
  const wrapper = ({ children }: { children: ReactNode }) => (
    <SayFailureContext value={say}>{children}</SayFailureContext>
  )
  const { rerender } = render(<Panel task={A} onChange={onChange} />, { wrapper })
  await bridge.answer('tasks.detail', detailOf(A, parts))
  await userEvent.click(button('More fields'))
  return { bridge, onChange, say, show: (task: Task) => rerender(<Panel task={task} onChange={onChange} />) }
}

test("the title follows a colleague's rename until the person types, and only typing is saved", async () => {
  const { onChange, show } = await openPanel()
  // The focus alone must not count as typing, or the Tab below would save the old title over the
  // rename.
  await userEvent.click(box('Task name'))
  show({ ...A, title: 'Renamed' })
  await userEvent.tab()
  // Two spaces at the end tidy away to the stored title, so Enter has nothing to save. The next
  // line types a real change, which Escape drops.
  await userEvent.type(box('Task name'), '  {Enter}')
  await userEvent.type(box('Task name'), ' no{Escape}')
  expect(box('Task name').value).toBe('Renamed')
  expect(onChange).not.toHaveBeenCalled()

  // The box holds "Renamed  again" with two spaces, and the saved title has one.
  await userEvent.type(box('Task name'), '  again{Enter}')
  expect(onChange.mock.calls).toEqual([[{ title: 'Renamed again' }]])
})

test('a typed title is saved once, by Enter, which keeps the focus near, or when its box goes', async () => {
  const { onChange, show } = await openPanel()
  await userEvent.type(box('Task name'), '1{Enter}')
  // The parent is the `div` with `tabIndex={-1}` around the title. The focus goes there instead of
  // to the top of the document.
  expect(document.activeElement).toBe(box('Task name').parentElement)
  // The mock never passes "a1" back, so the box stands at "a" again and this gives "a2", not
  // "a12".
  await userEvent.type(box('Task name'), '2')
  // No Enter and no blur came before this, so the text has to be saved as A's box goes.
  show(B)
  expect(onChange.mock.calls).toEqual([[{ title: 'a1' }], [{ title: 'a2' }]])
})

test('a title is saved when the window loses the focus, goes on as it was typed, and is not saved again', async () => {
  const { onChange, show } = await openPanel()
  // The box now holds "a  and ", which is saved as "a and". The raw text has to stay, because the
  // person may go on typing after the last space.
  await userEvent.type(box('Task name'), '  and ')
  fireEvent.blur(box('Task name')) // It is still the active element.
  show({ ...A, title: 'a and' })
  expect(box('Task name').matches('[data-saved]')).toBe(true) // It doesn't hold back an update at night.
  show(A) // The save failed.
  // The "b" lands behind the space that was typed before the blur. Had the box been reset to the
  // tidy text, the title would be "a andb".
  await userEvent.keyboard('b')
  fireEvent.blur(box('Task name'))
  show({ ...A, title: 'a and b' })
  show({ ...A, title: 'Renamed' }) // By a colleague, whose name is typed on.
  expect(box('Task name').value).toBe('Renamed')
  // Both texts are already dealt with, so leaving the box must not send a third save over the
  // colleague's name.
  await userEvent.tab()
  expect(onChange.mock.calls).toEqual([[{ title: 'a and' }], [{ title: 'a and b' }]])
})

test('a field that did not get through can be sent again, and is named in a note once its task is left', async () => {
  const { bridge, say, show } = await openPanel()
  await userEvent.type(box('Drawing'), 'A-1{Enter}')
  await bridge.answer('tasks.update', UNAVAILABLE)
  await userEvent.click(button('Try again'))
  // While the task is open the failure stands beside its field, so nothing is said outside the
  // panel yet.
  expect([box('Drawing').value, say.mock.calls]).toEqual(['A-1', []])

  // The second sending is still under way when A is left. Its refusal no longer has a box to stand
  // beside and goes to `say` with the field's name.
  show(B)
  await bridge.answer('tasks.update', { status: 'field-refused', message: 'Not that one.' })
  expect(say.mock.calls).toEqual([['“Drawing”: Not that one.']])
})

test('time that was added without a confirmation shows before it can be added again', async () => {
  const { bridge } = await openPanel()
  await userEvent.click(button('Track time'))
  await userEvent.keyboard('1m{Enter}')
  await bridge.answer('tasks.addTime', UNAVAILABLE)
  // The unclear answer leads to a new read. It holds an entry of 60,000 ms, the "1m" that was
  // typed, so the person sees that it was added after all.
  await bridge.answer('tasks.detail', detailOf(A, { time: { entries: [ENTRY], totalMs: 60_000 } }))
  button('Edit entry')
})

test('a subtask, and a time entry that was removed, count as done if the task shows that, although no answer came', async () => {
  // Subtasks are keyed by the id of their parent, here "a".
  const subtasks = { a: [taskFixture('s')] }
  const { bridge } = await openPanel({ subtasks, time: { entries: [ENTRY], totalMs: 60_000 } })
  const lost = { ...UNAVAILABLE, mayBeDone: true } as const
  await userEvent.click(button('Remove entry'))
  await bridge.answer('tasks.removeTime', lost)
  // The read no longer has the entry, which settles that the removal went through although its
  // answer was lost.
  await bridge.answer('tasks.detail', detailOf(A, { subtasks }))
  screen.getByText('No time tracked yet.')

  await userEvent.click(button('Add subtask'))
  await userEvent.keyboard('Measure{Enter}')
  await bridge.answer('tasks.addSubtask', lost)
  const added = { ...taskFixture('new'), title: 'Measure' }
  // The new subtask has an id that the panel has never seen, so it can be known only by its title.
  // The box is then emptied as after a normal success.
  await bridge.answer('tasks.detail', detailOf(A, { subtasks: { a: [...subtasks.a, added] } }))
  expect([box('Subtask name').value, screen.queryByRole('alert')]).toEqual(['', null])
})

test('a late field save goes to its own task only', async () => {
  const { bridge, show } = await openPanel()
  await userEvent.type(box('Drawing'), 'A-1{Enter}')
  // A's save has no answer yet. It arrives below, after B's detail, and must not put "A-1" into
  // B's field of the same id.
  show(B)
  await bridge.answer('tasks.detail', detailOf(B))
  await bridge.answer('tasks.update', { status: 'ok', task: A, changeId: 'c' })
  // The fold starts over with another task, so it has to be opened again before the field can be
  // found.
  await userEvent.click(button('More fields'))
  expect(box('Drawing').value).toBe('')
})

test('a read from before a save does not take it back', async () => {
  const { bridge } = await openPanel()
  await userEvent.click(button('Subtask'))
  // The second Enter comes before the first answer, and must not add the subtask twice.
  await userEvent.keyboard('Hang it{Enter}{Enter}')
  await bridge.answer('tasks.addSubtask', { status: 'ok', task: B })
  expect(bridge.requests('tasks.addSubtask')).toHaveLength(1)

  await userEvent.type(box('Drawing'), 'A-1{Enter}')
  await bridge.answer('tasks.update', { status: 'ok', task: A, changeId: 'c' })
  // This detail still has null for Drawing, as a read begun before the save would. The saved "A-1"
  // has to outlive it.
  await bridge.answer('tasks.detail', detailOf(A))
  expect(box('Drawing').value).toBe('A-1')
})

test('a text that is too long stays for mending, and a refused one falls back with its message', async () => {
  const { bridge } = await openPanel()
  // Six characters against a limit of 5: the text is kept so that one Backspace can mend it, and
  // only then is it sent.
  await userEvent.type(box('Drawing'), 'A-1234{Enter}')
  expect(screen.getByRole('alert').textContent).toBe('Must be at most 5 characters.')
  await userEvent.keyboard('{Backspace}{Enter}')
  expect(box('Drawing').value).toBe('A-123')

  await bridge.answer('tasks.update', { status: 'field-refused', message: 'Not that one.' })
  // A refusal by the other side puts back the stored value, which is null and shows as an empty
  // box.
  expect([box('Drawing').value, screen.getByRole('alert').textContent]).toEqual(['', 'Not that one.'])
})

function openFeeWithComma() {
  // Numbers written out for the locale read "1,5" in this test, so the decimal sign is a comma
  // whatever the machine is set to.
  const locale = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue('1,5')
  // The spy sits on the prototype shared by all numbers, so it is taken off even when the test
  // fails.
  onTestFinished(() => locale.mockRestore())
  return openPanel({ fields: [{ id: 'f', name: 'Fee', type: 'money', currency: 'EUR', value: null }] })
}

test('an amount with a comma goes on as it was typed after a look at another window', async () => {
  await openFeeWithComma()
  await userEvent.type(box('Fee'), '12,0')
  // At this moment "12,0" is worth 12. If the box were rewritten from that number, the "5" would
  // make another amount than 12,05.
  fireEvent.blur(box('Fee')) // It is still the active element.
  await userEvent.keyboard('5{Enter}')
  expect(box('Fee').value).toBe('12,05')
})

test('a text that may be two amounts stays, and doesn’t take back the focus', async () => {
  const { bridge } = await openFeeWithComma()
  // "1,250" may mean 1250 or one and a quarter, so nothing is sent and the message offers both
  // spellings. The "7" after Tab must not end up in the box, which shows that the focus has moved
  // on.
  await userEvent.type(box('Fee'), '1,250{Tab}7')
  expect([box('Fee').value, screen.getByRole('alert').textContent]).toEqual(['1,250', 'Write 1250 or 1,2500.'])
  expect(bridge.requests('tasks.update')).toEqual([])
})

test('a long text that was refused can be copied', async () => {
  const user = userEvent.setup() // With a clipboard.
  const { bridge } = await openPanel({
    fields: [{ id: 'f', name: 'Findings', type: 'long_text', maxLength: 100, value: null }],
  })
  // In a long text Enter makes a new line and doesn't save, so the Tab below is what sends it. The
  // line break must survive the copying.
  await user.type(box('Findings'), 'Row 12{Enter}sounds dull.')
  await user.tab()
  await bridge.answer('tasks.update', { status: 'field-refused', message: 'Not that one.' })
  await user.click(button('Copy my text'))
  expect(await navigator.clipboard.readText()).toBe('Row 12\nsounds dull.')
})

test('a text that failed is no longer offered once a later one was saved', async () => {
  const { bridge } = await openPanel()
  await userEvent.type(box('Drawing'), 'A-1{Enter}')
  await userEvent.clear(box('Drawing'))
  await userEvent.type(box('Drawing'), 'A-2{Enter}')
  // Two saves were made, so two answers follow. The first fails and brings up "Try again", and the
  // success of "A-2" has to remove that offer, or a click could put "A-1" back.
  await bridge.answer('tasks.update', { status: 'unavailable', retryAfterMs: null })
  button('Try again')
  await bridge.answer('tasks.update', { status: 'ok', task: A, changeId: 'c' })
  expect([box('Drawing').value, screen.queryByRole('alert')]).toEqual(['A-2', null])
})

test('quick picks of labels are saved in turn, each onto what a colleague has chosen since', async () => {
  const options = ['Stage', 'Stalls', 'Balcony'].map((label) => ({ value: label, label, tone: null }))
  const areas = (...value: string[]) => ({
    fields: [{ id: 'f', name: 'Areas', type: 'labels', options, value }] as const,
  })
  const { bridge } = await openPanel(areas())
  await userEvent.click(button('Areas: None'))
  // Picks Stage, moves down and picks Stalls, before any save is answered.
  await userEvent.keyboard('{Enter}{ArrowDown}{Enter}')
  await bridge.answer('tasks.detail', detailOf(A, areas('Balcony', 'Deleted')))
  // Only the first pick has gone out. It is added to the colleague's Balcony, in the order of the
  // options, and "Deleted" is left out because no option has that value. Stalls follows once this
  // is answered.
  expect(bridge.requests('tasks.update')).toEqual([['a', { fields: { f: ['Stage', 'Balcony'] } }, '']])
  await bridge.answer('tasks.update', { status: 'ok', task: A, changeId: 'c' })
  await bridge.answer('tasks.detail', detailOf(A, areas('Stage', 'Balcony')))
  await bridge.answer('tasks.update', { status: 'ok', task: A, changeId: 'c' })
  button('Areas: Stage, Stalls, Balcony')
})

test('an http address shows as text, and a changed link keeps its label', async () => {
  const value = { url: 'http://old.example', label: 'Model' }
  const parts = { fields: [{ id: 'f', name: 'Link', type: 'url', linear: false, value }] } as const
  const { bridge } = await openPanel(parts)
  expect(screen.queryByRole('link')).toBeNull()
  await userEvent.click(button('Change Link'))
  await userEvent.clear(box('Link'))
  // "PRJ-7" is not an address, so it brings an alert. The list of requests at the end shows that
  // it was never sent.
  await userEvent.keyboard('PRJ-7{Enter}')
  screen.getByRole('alert')
  await userEvent.clear(box('Link'))
  await userEvent.keyboard('https://new.example{Enter}')
  screen.getByRole('link', { name: 'Model' })
  await bridge.answer('tasks.detail', detailOf(A, parts))
  expect(bridge.requests('tasks.update')).toEqual([
    ['a', { fields: { f: { url: 'https://new.example', label: 'Model' } } }, ''],
  ])
})

test('a ticked subtask shows at once, and falls back when that is refused', async () => {
  const { bridge } = await openPanel({ subtasks: { a: [B] } })
  await userEvent.click(screen.getByRole('checkbox', { name: 'Mark b done' }))
  // No answer has come yet: the tick is shown ahead of it, and the refusal below has to undo it.
  screen.getByRole('checkbox', { name: 'Reopen b', checked: true })
  expect(bridge.requests('tasks.update')).toEqual([['b', { status: DONE.key }, '']])
  await bridge.answer('tasks.update', REFUSED)
  screen.getByRole('checkbox', { name: 'Mark b done', checked: false })
  screen.getByRole('alert')
})

test('an estimate that cannot be read whole is refused, and Escape saves nothing', async () => {
  const { onChange } = await openPanel()
  await userEvent.click(button('Estimate: —'))
  // End and Enter choose the last item, which opens a box to type in. "1d 4h" is refused whole,
  // not read as 4 hours.
  await userEvent.keyboard('{End}{Enter}1d 4h{Enter}')
  expect(screen.getByRole('alert').textContent).toBe('Try 12h, 1h 30m or 90')
  await userEvent.keyboard('{Escape}')
  expect(document.activeElement).toBe(button('Estimate: —'))

  await userEvent.keyboard('{Enter}{End}{Enter}90{Enter}')
  // A bare 90 counts as minutes: 90 × 60,000 = 5,400,000 ms. It is the only call, so neither the
  // refused text nor Escape saved anything.
  expect(onChange.mock.calls).toEqual([[{ estimateMs: 5_400_000 }]])
})

test('a refused time entry keeps its form, and one that is already gone leaves without a word', async () => {
  const { bridge } = await openPanel({ time: { entries: [ENTRY], totalMs: 60_000 } })
  await userEvent.click(button('Edit entry'))
  // Typed behind the "1m" that the form starts with.
  await userEvent.keyboard(' 30s{Enter}')
  await bridge.answer('tasks.editTime', REFUSED)
  expect(box('Time spent').value).toBe('1m 30s')

  await userEvent.keyboard('{Escape}')
  await userEvent.click(button('Remove entry'))
  // The entry is gone, which is what was wanted, so this counts as a success. Its own button went
  // with it, and the focus moves to "Track time".
  await bridge.answer('tasks.removeTime', { status: 'entry-gone' })
  screen.getByText('No time tracked yet.')
  expect(screen.queryByRole('alert')).toBeNull()
  expect(document.activeElement).toBe(button('Track time'))
})

// Marks, link targets and list numbers fall away and the text is joined into one line. Without
// text, a picture gives "Image" and a bare rule gives "Description".
test.each([
  ['## Plan\n- **Cover** the [front](https://a.example)\n1. `Measure`', 'Plan Cover the front Measure'],
  ['![curve](a.png)', 'Image'],
  ['***', 'Description'],
])('the description %j is summed up as "%s"', (markdown, line) => {
  expect(descriptionLine(markdown)).toBe(line)
})

test('the refusal of one change stays beside the success of the next, until a new change is made', async () => {
  const { bridge } = await openPanel({})
  const link = (id: string) => ({ id, kind: 'related', other: { id, key: id, title: id } }) as const
  await bridge.answer('tasks.links', { status: 'ok', data: ['x', 'y', 'z'].map(link) })
  const remove = (id: string) => userEvent.click(button(`Remove the link to ${id}`))
  await remove('x')
  await remove('y')
  // The first answer refuses x and the second confirms y. The success must not wipe the message
  // about x, which goes only when z is removed.
  await bridge.answer('tasks.removeLink', { status: 'not-linked', message: 'Not that one.' })
  await bridge.answer('tasks.removeLink', { status: 'ok' })
  screen.getByText('Not that one.')
  await remove('z')
  await bridge.answer('tasks.removeLink', { status: 'ok' })
  expect(screen.queryByText('Not that one.')).toBeNull()
})

test('a change without an answer is reported until a read shows it', async () => {
  const { bridge } = await openPanel()
  const followers = [{ userId: 'me', name: 'Ada' }]
  await bridge.answer('tasks.followers', { status: 'ok', data: followers })
  // Two rounds with the same lost answer. The first read still lists the follower, so the message
  // stays. The second is empty, which proves the change, so the message goes.
  for (const data of [followers, []]) {
    await userEvent.click(button('Unfollow'))
    await bridge.answer('tasks.unfollow', { ...UNAVAILABLE, mayBeDone: true })
    await bridge.answer('tasks.followers', { status: 'ok', data })
    expect(screen.queryByText(/No answer came/) !== null).toBe(data === followers)
  }
})
