import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import * as copy from './share-copy'
import { WebShareDialog } from './web-share-dialog'

const SHARE = 'cortex.shareRequest'
const idOf = (number: number) => `00000000-0000-4000-8000-00000000000${number}`
const PEOPLE = [
  { userId: idOf(1), name: 'Maren', isOwner: true },
  { userId: idOf(2), name: 'Idris' },
]
const RESTRICTED = { mode: 'restricted', people: PEOPLE }
const OPEN = { mode: 'everyone', canManage: true }

async function showDialog(sharing: object) {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const target = { kind: 'folder', folderId: idOf(9) } as const
  render(<WebShareDialog target={target} name="Handbook" workspaceId="w1" onClose={() => {}} onNeedsNewer={() => {}} />)
  await bridge.answer(SHARE, webJson(200, sharing))
  await waitFor(() => expect(screen.queryByText(copy.SHARE_LOADING_LABEL)).toBeNull())
  const writes = () => bridge.requests(SHARE).filter(([{ method }]) => method !== 'GET')
  return { bridge, writes }
}

const chooseMode = (name: RegExp) => userEvent.click(screen.getByRole('radio', { name }))

test.each<[WebAnswer, string]>([
  [
    webJson(403, { error: 'forbidden' }),
    `${copy.shareChangeFailedHeadline('Handbook')} You don't have permission to do this.`,
  ],
  [{ kind: 'unreachable' }, copy.shareChangeMayNotHaveLanded('Handbook')],
])('a failed change says why, and reads the sharing again', async (answer, message) => {
  const { bridge } = await showDialog(OPEN)
  await chooseMode(/^Only specific/)
  await bridge.answer(SHARE, answer)
  await screen.findByText(message)
  screen.getByRole('radio', { name: /^Everyone/, checked: true })
  await bridge.answer(SHARE, webJson(200, { ...RESTRICTED, canManage: true }))
  await screen.findByRole('radio', { name: /^Only specific/, checked: true })
})

test('opening a restricted item to everyone asks first, and declining sends nothing', async () => {
  const { writes } = await showDialog({ ...RESTRICTED, canManage: true })
  expect(screen.queryByRole('button', { name: 'Remove Maren' })).toBeNull()
  await chooseMode(/^Everyone/)
  await userEvent.click(await screen.findByRole('button', { name: 'Cancel' }))
  expect(writes()).toEqual([])
})

test("somebody who doesn't manage the item can change nothing", async () => {
  const { writes } = await showDialog(RESTRICTED)
  await userEvent.click(screen.getByRole('button', { name: 'Remove Idris' }))
  await chooseMode(/^Everyone/)
  expect([writes(), screen.queryByRole('searchbox')]).toEqual([[], null])
  expect(screen.queryByText(copy.SHARE_SWITCH_BACK_CONFIRM_TITLE)).toBeNull()
})

test.each([
  [{ restricted: false }, copy.SHARE_DRIVE_FOLLOWS_PLACE],
  [{ hasRead: false, blockedReason: 'no_drive_connection' }, copy.SHARE_DRIVE_BLOCKED_NO_DRIVE_CONNECTION],
  [{ hasRead: false }, copy.SHARE_DRIVE_PENDING_FIRST_READ],
  [{ listUnreadable: true, domain: 'example.com' }, /added it, and everyone at example.com, can see it here/],
  [{ entries: [{ kind: 'user' }, { kind: 'domain' }] }, copy.SHARE_DRIVE_NOT_IN_WORKSPACE],
])('an item that follows Drive offers no change: %j', async (drive, text) => {
  await showDialog({ ...OPEN, source: 'drive', drive: { restricted: true, hasRead: true, ...drive } })
  screen.getByText(text)
  expect(screen.queryByRole('radio')).toBeNull()
})

test.each([
  ['a name that was added leaves the search field', '', 200, ''],
  ['a name that couldn’t be added stays there', '', 403, 'noor'],
  ['the next name, typed meanwhile, stays there whole', 'chl', 200, 'chl'],
])('%s', async (_title, typedMeanwhile, status, left) => {
  const { bridge } = await showDialog({ ...RESTRICTED, canManage: true })
  await bridge.answer('tasks.briefMention', webJson(200, { members: [{ userId: idOf(3), name: 'Noor' }] }))
  const field = screen.getByRole<HTMLInputElement>('searchbox')
  await userEvent.type(field, 'noor')
  await userEvent.click(await screen.findByRole('button', { name: 'Noor' }))
  if (typedMeanwhile) await userEvent.keyboard(typedMeanwhile)
  await bridge.answer(SHARE, webJson(status, {}))
  await bridge.answer(SHARE, webJson(200, { ...RESTRICTED, canManage: true }))
  await waitFor(() => expect(field.value).toBe(left))
})
