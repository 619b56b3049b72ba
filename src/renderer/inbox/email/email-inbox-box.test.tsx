/*
 * Runs the email box inside its providers against a fake bridge, and checks what is on screen,
 * where the focus lands and which requests go out. openBox renders it and answers the first list;
 * from there each test presses buttons and answers requests in the order the app makes them.
 * Because an answer comes only when the test gives it, a test can act between the start of a save
 * and its end.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { type AnswerOf, fakeBridge } from '../../../../tests/fake-bridge'
import type { EmailDraft, EmailWrite, MailboxState } from '../../../bridge/inbox/email-drafts'
import { LeaveGuardProvider } from '../../shared/navigation/leave-guard'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { INBOX_STALE_AFTER_MS } from '../../shared/reads/use-window-return'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { emailDraftFromWrite } from './data/email-overlays'
import { EmailWritesProvider } from './data/email-writes-provider'
import { EmailInboxBox } from './email-inbox-box'

const WORKSPACE = { id: 'w1', name: 'Tidewell' }
const PILL = { shownRead: () => 0, lower: vi.fn(), reread: vi.fn() }
/**
 * Serves twice: as the base of DRAFT and as the short draft inside a write from before a reload.
 * "as const" keeps the outcome a literal type.
 */
const SHORT = {
  outcome: 'draft-ready',
  recipientEmail: 'sunniva@example.com',
  recipientName: 'Sunniva Lie',
  subject: 'Re: Balcony',
  clientName: null,
  createdAt: '2026-03-05T09:00:00Z',
} as const
/**
 * Adds a body and leave to send, which the tests that press "Approve & send" depend on.
 */
const DRAFT = { ...emailDraftFromWrite('d1', SHORT), draftBody: 'Dear Sunniva', canSend: true, cannotSendReason: null }

const listOf = (drafts: EmailDraft[], mailbox: MailboxState = 'connected') =>
  ({ status: 'ok', page: { mailbox, drafts, gmailLink: '#mailbox' } }) as const

function Box() {
  const { key } = useInboxScope('u1')
  const change = useWorkspaceSwitch(false)
  // Without a key there is no scope to show. The check follows both hooks, which have to run on
  // every render.
  if (key === null) return null
  const scope = { key, workspace: WORKSPACE.id, canPickWorkspace: true }
  return <EmailInboxBox shown {...{ scope, change }} heading={null} headingId="heading" />
}

async function openBox(list: AnswerOf<'email.list'>, writes: EmailWrite[] = []) {
  // Measures as soon as observe is called and reports no later change of size, so the box takes
  // its width when it starts observing.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe
      constructor(measure: () => void) {
        this.observe = measure
      }
      disconnect() {}
    },
  )
  const bridge = fakeBridge({
    workspace: { getState: async () => ({ status: 'ready', chosen: WORKSPACE, options: [WORKSPACE] }) },
    email: { writes: async () => ({ workspaceId: WORKSPACE.id, writes }) },
  })
  // The async act lets the promises of the workspace state and the stored writes settle before the
  // list is answered.
  await act(async () =>
    render(
      <KeptPagesProvider userId="u1">
        <LeaveGuardProvider>
          <EmailWritesProvider userId="u1" pill={PILL}>
            <Box />
          </EmailWritesProvider>
        </LeaveGuardProvider>
      </KeptPagesProvider>,
    ),
  )
  await bridge.answer('email.list', list)
  return bridge
}

/**
 * getByRole throws when no button, or more than one, has the name, so each press also checks that
 * its button is there. Rows are matched by pattern because their names hold more than the sender.
 */
const press = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }))

test('a mailbox that is not connected hides the drafts, and is read again on the return from connecting it', async () => {
  const bridge = await openBox(listOf([DRAFT], 'not-connected'))
  expect(screen.queryByRole('list')).toBeNull()
  await userEvent.click(screen.getByRole('link', { name: 'Connect Gmail' }))
  // Plays the return to the app. The clock is not moved here, unlike in the test of a reply
  // corrected elsewhere, so the new read does not hang on the list's age.
  fireEvent.focus(window)
  await bridge.answer('email.list', listOf([DRAFT]))
  screen.getByRole('button', { name: /Sunniva Lie/ })
})

test('drafts that couldn’t be loaded are read again once the network is back', async () => {
  const bridge = await openBox({ status: 'unavailable', retryAfterMs: null })
  fireEvent(window, new Event('online'))
  await bridge.answer('email.list', listOf([DRAFT]))
  screen.getByRole('button', { name: /Sunniva Lie/ })
})

test("a reply that can't be saved keeps the person in the draft, and one that can lets them go back", async () => {
  const bridge = await openBox(listOf([DRAFT]))
  await press(/Sunniva Lie/)
  await press('Edit')
  await userEvent.type(screen.getByRole('textbox'), ', yes')
  // With unsaved text this starts a save and does not leave yet. The failed answer below keeps the
  // box open with the typed text in it.
  await press('Back to email')
  await bridge.answer('email.save', { status: 'unavailable', retryAfterMs: null })
  screen.getByText(/^Couldn't save your reply/)
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Dear Sunniva, yes')

  await press('Try again')
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
  // Pressed while the second save is still unanswered. Its success then completes the leave, and
  // the focus lands on the draft's row, now marked as edited.
  await press('Back to email')
  await bridge.answer('email.save', { status: 'saved', draftBody: 'Dear Sunniva, yes', edited: true })
  expect(document.activeElement).toBe(screen.getByRole('button', { name: /Sunniva Lie.*Edited/ }))
})

test('the sources go with the first letter typed, so that no button moves once the reply is saved', async () => {
  const sources = [{ title: 'Work stages', link: null }]
  await openBox(listOf([{ ...DRAFT, sources, sourcesDescribeSavedReply: true }]))
  await press(/Sunniva Lie/)
  await press('Edit')
  screen.getByText(/Work stages/)
  // One letter makes the text unsaved, which takes the source line away at once; no save is
  // answered in this test.
  await userEvent.type(screen.getByRole('textbox'), '!')
  expect(screen.queryByText(/Work stages/)).toBeNull()
})

test('while another e-mail waits for the reply to be saved, nothing is sent, unless the person comes back', async () => {
  const width = vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(1_000) // The list stays on screen.
  const other = { ...DRAFT, id: 'd2', recipientName: 'Pavel Novak', subject: 'Re: Photos' }
  const bridge = await openBox(listOf([DRAFT, other]))
  // The width is needed only for the first measurement, so the real getter comes back before
  // anything is pressed.
  width.mockRestore()
  await press(/^Sunniva Lie/)
  await press('Edit')
  await userEvent.type(screen.getByRole('textbox'), ', yes')
  await press(/^Pavel Novak/)
  // The save is still open and the other e-mail is waiting, so DraftCard's send returns early. The
  // focus staying on the button shows it, as a real send would move it to the heading.
  await press('Approve & send')
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Approve & send' }))
  // Choosing the first draft again calls off the move, so the save that lands next leaves its
  // heading on screen. The earlier press on send is not made up for either.
  await press(/^Sunniva Lie/)
  await bridge.answer('email.save', { status: 'saved', draftBody: 'Dear Sunniva, yes', edited: true })
  screen.getByRole('heading', { name: DRAFT.subject })
  expect(bridge.requests('email.sendReply')).toEqual([])

  // The typed text is saved by now, and this send reaches the bridge without another save being
  // answered.
  await press('Approve & send')
  expect(bridge.requests('email.sendReply')).toEqual([['d1']])
})

test('a reply that was corrected elsewhere shows in an open box in which nothing was typed', async () => {
  const bridge = await openBox(listOf([DRAFT]))
  await press(/Sunniva Lie/)
  await press('Edit')
  // The clock is ahead only while the focus event fires, just far enough for the list to count as
  // stale and be read again.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + INBOX_STALE_AFTER_MS)
  fireEvent.focus(window)
  clock.mockRestore()
  await bridge.answer('email.list', listOf([{ ...DRAFT, draftBody: 'Dear Sunniva Lie' }]))
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Dear Sunniva Lie')
})

test('a send from before a reload keeps its row, and opens without a reply or buttons', async () => {
  const result = { status: 'accepted', dispatched: true } as const
  const write = { phase: 'done', kind: 'send', draftId: 'd1', writeId: 7, draft: SHORT, result } as const
  const bridge = await openBox(listOf([]), [write])
  await press(/Sunniva Lie.*Approved, on its way/)
  // The list is empty, so the draft is known only from its write. No reply, discard or send button
  // is rendered, and the one left is the way back to the list.
  expect(within(screen.getByRole('article')).getAllByRole('button')).toHaveLength(1)
  expect(bridge.requests('email.writeShown')).toEqual([[{ draftId: 'd1', writeId: 7 }]])
})

test('a reply whose recipients were changed isn’t sent: they show anew, beside the line that says so', async () => {
  const bridge = await openBox(listOf([DRAFT]))
  await press(/Sunniva Lie/)
  await press('Approve & send')
  // A save comes before the send even though nothing was typed, so it has to be answered first.
  // The 'changed' answer then leads to a new read of the list, which brings in the Cc line.
  await bridge.answer('email.save', { status: 'saved', draftBody: DRAFT.draftBody, edited: false })
  await bridge.answer('email.sendReply', { status: 'changed' })
  await bridge.answer('email.list', listOf([{ ...DRAFT, cc: ['press@example.com'] }]))
  screen.getByText('press@example.com')
  screen.getByText(/^The reply, its recipients or its subject were changed/)
})
