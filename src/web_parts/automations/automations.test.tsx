/*
 * Drives the automations page as a person would, through buttons, menus and text fields, on a fake
 * bridge that answers a request only when the test says so. That lets a test act between a request
 * and its answer, or answer out of order. The variable `rules` plays the list that the server
 * holds: a test changes it and then calls answerList to let the page see it. Most checks compare
 * the bodies of the writes or what is on screen.
 */
import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../tests/fake-bridge'
import { createLeaveGuard } from '../../renderer/shared/navigation/create-leave-guard'
import { LeaveGuardProvider } from '../../renderer/shared/navigation/leave-guard'
import { KeptPagesProvider } from '../../renderer/shared/reads/kept-pages'
import { useRules } from './page/use-rules'
import type { AutomationRule } from './recipe/recipe'
import { WebAutomations } from './web-automations'

/**
 * Takes one digit, which fills the first eight characters: id(7) starts with 77777777. A number
 * with two digits would make that part too long.
 */
const id = (digit: number) => `${String(digit).repeat(8)}-1111-4111-8111-111111111111`
const [SPACE, HALL, ROOMS] = [id(1), id(2), id(3)]
const RULE: AutomationRule = {
  ...{ id: id(7), name: 'Close up', enabled: true, listId: HALL, folderId: null, spaceId: SPACE, inherited: false },
  recipe: {
    trigger: { key: 'tag_added', params: { tags: ['Echo', 'Balcony'] } },
    conditions: [{ type: 'status', op: 'is_any_of', values: ['done'] }],
    actions: [{ key: 'update_priority', params: { priority: 'low' } }],
  },
  updatedAt: '2026-03-01T00:00:00Z',
}
const CONTEXT = {
  timezone: 'Europe/Oslo',
  destinations: [
    { kind: 'spaceId', id: SPACE, label: 'Projects', spaceId: SPACE },
    { kind: 'listId', id: HALL, label: 'Main hall', spaceId: SPACE, listId: HALL },
    { kind: 'listId', id: ROOMS, label: 'Rooms', spaceId: SPACE, listId: ROOMS },
  ],
  agents: [],
}
const statusOf = (key: string, label: string) =>
  ({ key, label, tone: 'blue', closed: false, done: false, color: null }) as const
/**
 * The two lists share no status. 'open' exists only in Rooms, so it is foreign to a rule in the
 * main hall, and the label of 'sent' differs from its key, so a test can tell which one is shown.
 */
const lists = [
  { id: HALL, name: 'Main hall', statuses: [statusOf('done', 'Done'), statusOf('sent', 'With the client')] },
  { id: ROOMS, name: 'Rooms', statuses: [statusOf('open', 'To do')] },
]
const folders = [{ id: id(4), name: '', row: false, lists }]
const LISTS = { status: 'ok', spaces: [{ id: SPACE, name: 'Projects', folders }] } as const

/**
 * Both are set anew before each test, so a test may replace `rules` freely.
 */
let bridge: FakeBridge
let rules: readonly AutomationRule[]
beforeEach(() => {
  bridge = fakeBridge()
  rules = [RULE]
})

const requests = () => bridge.requests('tasks.webRequest').map(([{ method, path, body }]) => ({ method, path, body }))
/**
 * Counts by method, so asking for a draft, a POST, is among the writes too.
 */
const writes = () => requests().filter(({ method }) => method !== 'GET')
const bodies = () => writes().map(({ body }) => JSON.parse(body ?? 'null'))

/** Answers the newest request to this address. */
async function answer(line: string, body: unknown, status = 200) {
  // Looks from the end, since the page asks for the same address repeatedly. A part of the line is
  // enough: 'PATCH' alone finds the newest PATCH.
  const at = requests().findLastIndex(({ method, path }) => `${method} ${path}`.includes(line))
  await bridge.answer('tasks.webRequest', { kind: 'answer', status, body: JSON.stringify(body) }, at)
}
/**
 * The question mark keeps this from matching the addresses for the context, the draft and the tags
 * field, which go on with a slash.
 */
const answerList = () => answer('GET /api/task-automations?', { automations: rules })
const press = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }))
/**
 * Looks only inside the picker's own dialog, as the page may have another button with the same
 * words.
 */
const choose = async (picker: string, option: RegExp) => {
  await press(picker)
  await userEvent.click(
    within(screen.getByRole('dialog', { name: `${picker} options` })).getByRole('button', { name: option }),
  )
}

/**
 * One guard serves all the tests in this file, unlike the bridge and the rules.
 */
const guard = createLeaveGuard()
/** Null for a window that shows something else. */
const page = (placeName: string | null = 'Main hall') => (
  <KeptPagesProvider userId="ada">
    <LeaveGuardProvider guard={guard}>
      {placeName && (
        <WebAutomations open onClose={() => {}} place={{ listId: HALL }} placeName={placeName} workspaceId="w" />
      )}
    </LeaveGuardProvider>
  </KeptPagesProvider>
)
/**
 * The empty act lets the first effects run, so the requests exist before they are answered. The
 * returned function renders the same providers again, so what they keep survives while the page
 * comes and goes.
 */
async function openPage(contextStatus = 200) {
  const { rerender } = render(page())
  await act(async () => {})
  await answer('GET /api/task-automations/context', CONTEXT, contextStatus)
  await answerList()
  return { show: (placeName: string | null) => rerender(page(placeName)) }
}

test('a new rule is written from top to bottom, refused, kept and saved once', async () => {
  await openPage()
  await press('New automation')
  await bridge.answer('tasks.addableLists', LISTS)
  expect(screen.getByText('Choose what starts the automation')).toBeDefined()
  await choose('Trigger', /^Status changed/)
  await press('To')
  await userEvent.click(screen.getByRole('menuitemradio', { name: 'Done' }))
  await choose('New action', /^Update priority/)
  await choose('New action', /^Add comment/)
  expect(screen.getByText('Enter the Comment for Add comment')).toBeDefined()
  await userEvent.type(screen.getByRole('textbox', { name: 'Comment *' }), 'Well done')

  const save = screen.getByRole('button', { name: 'Create automation' })
  // Both clicks fall in one act, before the page can draw the button as busy. The single body
  // expected below shows that the second click sends nothing.
  act(() => {
    save.click()
    save.click()
  })
  // The name was never touched and goes as null. The priority 'urgent' wasn't chosen in this test
  // either: it is what the action starts with.
  expect(bodies()).toEqual([
    {
      listId: HALL,
      name: null,
      recipe: {
        trigger: { key: 'status_changed', params: { from: 'any', to: 'done' } },
        actions: [
          { key: 'update_priority', params: { priority: 'urgent' } },
          { key: 'add_comment', params: { comment: 'Well done' } },
        ],
      },
    },
  ])
  // After the refusal the form is still there with its contents, so the same button can be pressed
  // again.
  await answer('POST', { error: 'not_allowed' }, 403)
  await screen.findByText("Couldn't create the automation. You don't have permission to do this.")
  await press('Create automation')
  await answer('POST', { automation: RULE }, 201)
  await screen.findByText('Automation created')
  expect(screen.queryByRole('button', { name: 'Create automation' })).toBeNull()
})

test('a rule takes the statuses of its list, also after a failed read, and no other from a draft', async () => {
  const sent = { key: 'status_changed', params: { from: 'any', to: 'sent' } }
  rules = [{ ...RULE, recipe: { trigger: sent, actions: [{ key: 'duplicate' }] } }]
  await openPage()
  // Only the interval is faked. Typing and waiting use other timers, which must go on running.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  await press('Edit automation Close up')
  // The first read of the lists fails. Two seconds later there is a new request to answer, this
  // time with the statuses.
  await bridge.answer('tasks.addableLists', { status: 'unavailable', retryAfterMs: null })
  await act(() => vi.advanceTimersByTimeAsync(2000))
  await bridge.answer('tasks.addableLists', LISTS)
  await press('To')
  expect(screen.getByRole('menuitemradio', { checked: true }).textContent).toBe('With the client')
  // "To do" is absent because it belongs to Rooms, not to the rule's own list.
  const offered = screen.getAllByRole('menuitemradio').map((item) => item.textContent)
  expect(offered).toEqual(['Any status', 'Done', 'With the client'])
  await userEvent.keyboard('{Escape}')

  await choose('New action', /^Update status/)
  screen.getByText('Choose the Status for Update status')
  await userEvent.type(screen.getByRole('textbox', { name: 'Describe the automation' }), 'Reopen it')
  await press('Write a draft')
  // The draft names 'open', which the main hall doesn't have. The page takes the draft but asks
  // for another status, and choosing one clears the message.
  const trigger = { ...sent, params: { from: 'any', to: 'open' } }
  await answer('POST /api/task-automations/draft', { recipe: { trigger, actions: [{ key: 'duplicate' }] } })
  screen.getByText('Choose a status that exists here')
  await press('To')
  await userEvent.click(screen.getByRole('menuitemradio', { name: 'Done' }))
  expect(screen.queryByText('Choose a status that exists here')).toBeNull()
})

test('whoever writes a rule about tags is told that the Tags field couldn’t be checked', async () => {
  await openPage()
  await press('New automation')
  await choose('Trigger', /^Comment added/)
  await choose('New action', /^Update tags/)
  // Just the check for the field fails; the rules themselves were read.
  await answer('GET /api/task-automations/tags-field', { error: 'server_error' }, 500)
  await screen.findByText(/^Couldn't check for a Tags field\./)
})

test('a rename sends the name alone, and after a lost answer the list tells what became of it', async () => {
  await openPage()
  await press('Edit automation Close up')
  const name = screen.getByRole('textbox', { name: 'Name' })
  await userEvent.type(name, ' the hall')
  await press('Save automation')
  // The recipe and the switch are left out, since only the name differs from the saved rule.
  expect(bodies()).toEqual([{ name: 'Close up the hall' }])

  // No answer arrived, so the page can't know whether the write was carried out. The list read
  // next holds the new name, and that is reported as a success.
  await bridge.answer('tasks.webRequest', { kind: 'unreachable' }, -1)
  rules = [{ ...RULE, name: 'Close up the hall' }]
  await answerList()
  await screen.findByText('Automation updated')
})

test('a draft that comes late does not replace what was set up meanwhile', async () => {
  await openPage()
  await press('New automation')
  await userEvent.type(screen.getByRole('textbox', { name: 'Describe the automation' }), 'Close what is done')
  await press('Write a draft')
  // The trigger is chosen while the draft is still being written. When the draft arrives, that
  // choice stands until the person presses "Use the draft".
  await choose('Trigger', /^Comment added/)
  await answer('POST /api/task-automations/draft', { recipe: RULE.recipe })
  expect(screen.getByRole('button', { name: 'Comment added' })).toBeDefined()
  await press('Use the draft')
  expect(screen.getByRole('button', { name: 'Tag added' })).toBeDefined()

  // Cancelling with unsaved changes asks first, and "Keep editing" must bring back the form with
  // the draft's trigger in it.
  await press('Cancel')
  await screen.findByRole('dialog', { name: 'Discard your changes?' })
  await press('Keep editing')
  expect(screen.getByRole('button', { name: 'Tag added' })).toBeDefined()
})

test('an answer from before a newer one doesn’t bring the old rules back', async () => {
  const { result } = renderHook(() => useRules({ listId: HALL }))
  // Starts a second read while the first is unanswered, so request 0 is the older one and request
  // 1 the newer.
  await act(async () => void result.current.read())
  const answerWith = (automations: readonly AutomationRule[], at: number) =>
    bridge.answer('tasks.webRequest', { kind: 'answer', status: 200, body: JSON.stringify({ automations }) }, at)
  // The newer request is answered first, with no rules. The older answer then brings one rule,
  // which must be ignored.
  await answerWith([], 1)
  await answerWith(rules, 0)
  expect(result.current.rules).toEqual([])
})

test('a switch sends one write, and follows the list', async () => {
  await openPage()
  const toggle = screen.getByRole('switch', { name: 'Disable Close up' })
  // Two clicks before a new render must lead to one write; a second would switch the rule back.
  act(() => {
    toggle.click()
    toggle.click()
  })
  expect(bodies()).toEqual([{ enabled: false }])
  await answer('PATCH', { automation: { ...RULE, enabled: false } })
  // The answer to the write alone doesn't turn the switch. It moves once the list has been read
  // again.
  expect(toggle.getAttribute('aria-checked')).toBe('true')
  rules = [{ ...RULE, enabled: false }]
  await answerList()
  screen.getByRole('switch', { name: 'Enable Close up' })
})

test('a copy is placed with every choice, in order, and its row stays until that is done', async () => {
  await openPage()
  await press('Actions for Close up')
  await userEvent.click(screen.getByRole('menuitem', { name: 'Duplicate' }))
  const copy = { ...RULE, id: id(8), name: 'Copy', enabled: false }
  await answer('POST', { automation: copy }, 201)
  rules = [RULE, copy]
  await answerList()
  const picker = screen.getByRole('dialog', { name: 'Move Copy' })
  // Rooms is chosen while the move to Projects is unanswered. The slice skips the POST that made
  // the copy, and shows that the second move waits for the first.
  await userEvent.click(within(picker).getByRole('radio', { name: /Projects/ }))
  await userEvent.click(within(picker).getByRole('radio', { name: /Rooms/ }))
  expect(bodies().slice(1)).toEqual([{ spaceId: SPACE }])

  // From here the server's list lacks the copy, as it will have moved to Rooms.
  rules = [RULE]
  // A refused move doesn't drop the one waiting behind it: Rooms stays chosen and its write goes
  // out now.
  await answer('PATCH', { error: 'refused', message: 'Projects takes no rules.' }, 409)
  expect(within(picker).getByRole('radio', { name: /Rooms/ }).getAttribute('aria-checked')).toBe('true')
  expect(bodies().slice(1)).toEqual([{ spaceId: SPACE }, { listId: ROOMS }])
  await answer('PATCH', { automation: { ...copy, listId: ROOMS } })
  // The move has succeeded, yet the row and the picker stay until the list is read again.
  screen.getByRole('button', { name: 'Edit automation Copy' })
  await answerList()
  expect(screen.queryByRole('dialog', { name: 'Move Copy' })).toBeNull()
  expect(screen.queryByRole('button', { name: 'Edit automation Copy' })).toBeNull()
})

test('a rule that has gone leaves a gap until the hand rests, and a copy stands below its original', async () => {
  const names = ['Close up', 'Nudge', 'Copy', 'Survey', 'Tidy', 'Nudge 2']
  // The id follows from the name's position, so a rule keeps it from one answer to the next:
  // 'Close up' is always id(4) and 'Nudge 2' id(9). Six names starting at 4 keep to one digit.
  const named = (...some: string[]) => some.map((name) => ({ ...RULE, id: id(names.indexOf(name) + 4), name }))
  // Reads the rows from top to bottom and writes 'gap' for a row that keeps its space but is
  // invisible.
  const shown = () =>
    screen
      .getAllByRole('listitem')
      .map((row) => (row.matches('.invisible') ? 'gap' : row.querySelector('span')?.textContent))
  rules = named('Close up', 'Nudge', 'Survey', 'Tidy')
  await openPage()
  // The wait for a resting hand is run by the test's clock, so no real time passes.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  /** Presses a switch, since any change makes the page read the list again. */
  async function changeTo(...some: string[]) {
    fireEvent.click(screen.getByRole('switch', { name: 'Disable Nudge' }))
    await answer('PATCH', { automation: RULE })
    rules = named(...some)
    await answerList()
  }

  // Puts the pointer in motion first, since gaps are held only until the hand rests.
  fireEvent.pointerMove(document.body, { clientX: 100 })
  await changeTo('Nudge', 'Copy', 'Survey', 'Tidy')
  expect(shown()).toEqual(['gap', 'Nudge', 'Copy', 'Survey', 'Tidy'])
  await changeTo('Nudge', 'Copy', 'Tidy')
  expect(shown()).toEqual(['gap', 'Nudge', 'Copy', 'gap', 'Tidy'])
  // 'Nudge 2' appears directly below 'Nudge', and the gaps left earlier keep their places around
  // it.
  await changeTo('Nudge', 'Nudge 2', 'Copy', 'Tidy')
  expect(shown()).toEqual(['gap', 'Nudge', 'Nudge 2', 'Copy', 'gap', 'Tidy'])
  await changeTo('Nudge', 'Nudge 2', 'Tidy')
  expect(shown()).toEqual(['gap', 'Nudge', 'Nudge 2', 'gap', 'gap', 'Tidy'])
  // Two seconds without a movement are enough for all three gaps to close at once.
  await act(() => vi.advanceTimersByTimeAsync(2_000))
  expect(shown()).toEqual(['Nudge', 'Nudge 2', 'Tidy'])
})

test('a half-written rule outlives a new name of its place', async () => {
  const { show } = await openPage()
  await press('New automation')
  await choose('Trigger', /^Comment added/)
  // Only the name changes here; the list's id is the same, so the form must not be built anew.
  show('Great hall')
  expect(screen.getByRole('button', { name: 'Comment added' })).toBeDefined()
})

test('a half-written rule keeps people from leaving, and waits if its page is taken away', async () => {
  const { show } = await openPage()
  await press('Edit automation Close up')
  // A form that is open but unchanged holds nobody back. The first typed letters change that.
  expect(guard.saveFirst()).toBe(true)
  await userEvent.type(screen.getByRole('textbox', { name: 'Name' }), ' the hall')
  expect(guard.saveFirst()).toBe(false)

  // Taking the page away keeps the text and tells the person by the place's name. The guard then
  // lets people leave, as nothing can be lost any more.
  show(null)
  await screen.findByText(/^“Main hall”: The automation that you were writing isn't saved/)
  expect(guard.saveFirst()).toBe(true)
  show('Main hall')
  await press('Save automation')
  expect(bodies()).toEqual([{ name: 'Close up the hall' }])
  await answer('PATCH', { automation: RULE })
  // After a successful save nothing is kept, so the page comes back without the form.
  show(null)
  show('Main hall')
  expect(screen.queryByRole('button', { name: 'Save automation' })).toBeNull()
})

test.each([
  ['stays on screen', false],
  ['waits for its page', true],
])('what is typed during a save %s, and the next save sends it', async (_, leaves) => {
  const { show } = await openPage()
  await press('New automation')
  await choose('Trigger', /^Comment added/)
  await choose('New action', /^Duplicate/)
  const name = screen.getByRole('textbox', { name: 'Name' })
  await userEvent.type(name, 'Copies')
  await press('Create automation')
  // Typed after the request went out, so the server stores "Copies" while the field reads "Copies
  // of all".
  await userEvent.type(name, ' of all')
  // The recipe that was sent goes back in the answer, so the name is the only difference left to
  // save.
  const [{ recipe }] = bodies()
  if (leaves) show(null)
  await answer('POST', { automation: { ...RULE, name: 'Copies', recipe } }, 201)
  if (leaves) show('Main hall')
  expect(screen.getByRole('textbox', { name: 'Name' })).toMatchObject({ value: 'Copies of all' })
  // The button may carry either label, depending on whether the form has learnt that the rule
  // exists. The write that follows must be a PATCH with the name alone, not a second POST, which
  // would make another rule.
  await press(/^(Create|Save) automation$/)
  expect(writes().at(-1)).toMatchObject({ method: 'PATCH', body: '{"name":"Copies of all"}' })
})

test('a rule that somebody else has changed is replaced only once the person knows', async () => {
  await openPage()
  await press('Edit automation Close up')
  await press(/^Tag added/)
  await press(/^Comment added/)
  // Saving a changed recipe reads the list before it writes. The list now holds somebody else's
  // version, so the page warns and sends nothing.
  await press('Save automation')
  rules = [{ ...RULE, name: 'Theirs', recipe: { trigger: { key: 'tag_added' }, actions: [] } }]
  await answerList()
  await screen.findByText(/^Someone else changed this automation in the meantime/)
  expect(writes()).toEqual([])
  await answerList()
  screen.getByRole('button', { name: 'Edit automation Theirs' })

  // Pressing again after the warning counts as consent. The list is read once more, and then the
  // recipe is sent without the name, which leaves "Theirs" in place.
  await press('Save automation')
  await answerList()
  const recipe = { ...RULE.recipe, trigger: { key: 'comment_added', params: {} } }
  expect(bodies()).toEqual([{ recipe }])
  // Typed while that write is unanswered. The field still held "Close up", so the next save sends
  // "Close up!" and no recipe.
  await userEvent.type(screen.getByRole('textbox', { name: 'Name' }), '!')
  await answer('PATCH', { automation: { ...RULE, name: 'Theirs', recipe } })
  await press('Save automation')
  expect(bodies().at(-1)).toEqual({ name: 'Close up!' })
})

test('saving a rule without a change sends nothing', async () => {
  await openPage()
  await press('Edit automation Close up')
  // The form closes as after a save, though there was nothing to send.
  await press('Save automation')
  expect(writes()).toEqual([])
  expect(screen.queryByRole('button', { name: 'Save automation' })).toBeNull()
})

test('a rule that is being saved isn’t offered again, unless it is refused', async () => {
  const { show } = await openPage()
  await press('Edit automation Close up')
  await userEvent.type(screen.getByRole('textbox', { name: 'Name' }), '!')
  await press('Save automation')
  // Leaves while the save is unanswered. On return the form must not offer the same text again, or
  // it could be saved twice.
  show(null)
  show('Main hall')
  expect(screen.queryByRole('textbox', { name: 'Name' })).toBeNull()
  // The refusal means that the text was not stored, so the next visit offers it again.
  await answer('PATCH', {}, 403)
  show(null)
  show('Main hall')
  expect(screen.getByRole('textbox', { name: 'Name' })).toMatchObject({ value: 'Close up!' })
})

test('without places a copy is made all the same, and the list goes on following', async () => {
  // The request for the context fails, so the page has no destinations to offer for the copy.
  await openPage(500)
  await press('Actions for Close up')
  await userEvent.click(screen.getByRole('menuitem', { name: 'Duplicate' }))
  const copy = { ...RULE, id: id(8), name: 'Copy', enabled: false }
  await answer('POST', { automation: copy }, 201)
  rules = [RULE, copy]
  await answerList()
  // Works the copy's switch to show that the page still reads the list after a write: the label
  // turns to "Disable Copy" only with the new answer.
  await userEvent.click(screen.getByRole('switch', { name: 'Enable Copy' }))
  await answer('PATCH', { automation: { ...copy, enabled: true } })
  rules = [RULE, { ...copy, enabled: true }]
  await answerList()
  screen.getByRole('switch', { name: 'Disable Copy' })
})
