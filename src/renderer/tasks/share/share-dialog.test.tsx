/*
 * Drives the share dialog through a fake bridge whose answers are given by hand, so that the state
 * between a request and its answer can be checked too. The cases cover adding by e-mail, changing
 * a role, who is offered for adding, and the gap that a removed row leaves. The last one replaces
 * timers and layout, since it depends on where rows stand and when a press comes.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { SHARE_COPY } from './share-copy'
import { ShareDialog } from './share-dialog'

// Both rows get the same answer, which counts as done and leaves the field empty. They differ in
// the advice: adding to a space clears it, inviting a guest to a list keeps it, hence 0 and 1
// matches.
test.each([
  ['a member of a space who is added again needs no advice', 'space', SHARE_COPY.addPeople, 'addMember', 0],
  [
    'a guest who is in the workspace already is better added as a member',
    'list',
    SHARE_COPY.guestEmailLabel,
    'inviteGuest',
    1,
  ],
] as const)('%s', async (_title, kind, field, operation, advice) => {
  const bridge = fakeBridge({ tasks: { listGuests: async () => ({ status: 'ok', guests: [] }) } })
  render(<ShareDialog scope={{ kind, id: 'place' }} isLead onClose={() => {}} />)
  await userEvent.type(await screen.findByLabelText(field), 'bo@example.com{Enter}')
  await bridge.answer(`tasks.${operation}`, { status: 'already-member' })
  expect(screen.queryAllByText(SHARE_COPY.alreadyInternal)).toHaveLength(advice)
  expect(screen.getByLabelText(field)).toMatchObject({ value: '' })
})

test('a refused address is back in its field, to be corrected', async () => {
  const bridge = fakeBridge()
  render(<ShareDialog scope={{ kind: 'space', id: 'place' }} isLead onClose={() => {}} />)
  // The misspelt domain is intended: it is the address that the user would want back for
  // correction.
  await userEvent.type(await screen.findByLabelText(SHARE_COPY.addPeople), 'bo@exmaple.com{Enter}')
  await bridge.answer('tasks.addMember', { status: 'refused' })
  expect(screen.getByLabelText(SHARE_COPY.addPeople)).toMatchObject({ value: 'bo@exmaple.com' })
})

test.each([
  ['ok', 'viewer'],
  ['refused', 'lead'],
] as const)('a chosen role stays while it is saved, and after the answer “%s” it is %s', async (status, role) => {
  const bridge = fakeBridge()
  render(<ShareDialog scope={{ kind: 'space', id: 'place' }} isLead onClose={() => {}} />)
  const members = [{ userId: 'bo', name: 'Bo', email: null, role: 'lead' }]
  await bridge.answer('tasks.members', { status: 'ok', members })
  // The name after the colon tells Bo's select from the one beside the e-mail field, whose label
  // is just “Role”.
  const field = screen.getByLabelText<HTMLSelectElement>(/^Role: Bo/)
  await userEvent.selectOptions(field, 'viewer')
  // Checked before the answer is given, so this value comes from the role shown in advance.
  expect(field.value).toBe('viewer')
  await bridge.answer('tasks.setMemberRole', { status })
  // The test doesn't answer the second read of the members, so the value comes from the dialog's
  // own correction: “viewer” is kept after “ok”, and “lead” is put back after “refused”.
  expect(field.value).toBe(role)
})

test('of those with access, whoever has no role here can still be added with one', async () => {
  // Without an e-mail the accessible name of an option is the bare name, which the exact queries
  // below rely on.
  const ada = { userId: 'ada', name: 'Ada', email: null }
  const bo = { userId: 'bo', name: 'Bo', email: null }
  const bridge = fakeBridge()
  render(<ShareDialog scope={{ kind: 'folder', id: 'place' }} isLead onClose={() => {}} />)
  const members = [
    { ...ada, role: 'lead' },
    { ...bo, role: null },
  ]
  await bridge.answer('tasks.members', { status: 'ok', members })
  await bridge.answer('tasks.addable', { status: 'ok', people: [ada, bo] })
  screen.getByRole('option', { name: 'Bo' })
  expect(screen.queryByRole('option', { name: 'Ada' })).toBeNull()
})

test('whoever is removed leaves a gap until the hand rests, so that the next press removes nobody else', async () => {
  // The clock behind performance.now() is faked together with the timers, so that the time stamp
  // of the later press and the closing of the gaps follow the same time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers().restoreAllMocks())
  // Test DOMs do no layout, so each row gets a box 40 high by its index in its own list. The
  // second row, for one, spans 40 to 80.
  vi.spyOn(HTMLLIElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLLIElement) {
    return new DOMRect(0, 40 * [...(this.parentElement?.children ?? [])].indexOf(this), 0, 40)
  })
  // Reassigned after the removal. The fake reads look at it when they are called, so the reload
  // gets the shorter list.
  let names = ['Ada', 'Bo', 'Cy']
  // One shape serves members and guests alike, so a removal shortens both lists and both have to
  // keep a gap.
  const people = () =>
    names.map((name) => ({ userId: name, id: name, name, email: `${name}@hall.no`, role: 'member', pending: false }))
  const ada = { userId: 'Ada', name: 'Ada', email: null }
  const bridge = fakeBridge({
    tasks: {
      members: async () => ({ status: 'ok', members: people() }),
      addable: async () => ({ status: 'ok', people: names.includes('Ada') ? [] : [ada] }),
      listGuests: async () => ({ status: 'ok', guests: people() }),
    },
  })
  await act(async () => render(<ShareDialog scope={{ kind: 'list', id: 'place' }} isLead onClose={() => {}} />))
  const rows = () =>
    [...document.querySelectorAll('li')].map(({ className, textContent }) =>
      className.includes('invisible') ? 'gap' : textContent?.match(/Ada|Bo|Cy/)?.[0],
    )

  fireEvent.pointerMove(document.body, { clientX: 100 })
  fireEvent.click(screen.getByRole('button', { name: 'Remove Ada' }), { detail: 1 })
  names = ['Bo', 'Cy']
  await bridge.answer('tasks.removeMember', { status: 'ok' })
  expect(rows()).toEqual(['gap', 'Bo', 'Cy', 'gap', 'Bo', 'Cy'])
  expect(screen.queryByRole('option', { name: 'Ada' }), 'the guests would move down').toBeNull()
  await act(() => vi.advanceTimersByTimeAsync(2_000))
  expect(rows()).toEqual(['Bo', 'Cy', 'Bo', 'Cy'])
  screen.getByRole('option', { name: 'Ada' })

  const press = new MouseEvent('click', { bubbles: true, clientY: 60, detail: 1 }) // Where Bo has just stood.
  // An event's timeStamp has no setter, so the instance gets a property of its own that hides the
  // inherited one.
  Object.defineProperty(press, 'timeStamp', { value: performance.now() + 300 })
  fireEvent(screen.getByRole('button', { name: 'Remove Cy' }), press)
  // The one request is Ada's. Cy's row has moved up to 40–80, so a press at 60 that was meant for
  // Bo hits Cy's button and must send nothing.
  expect(bridge.requests('tasks.removeMember')).toHaveLength(1)
})
