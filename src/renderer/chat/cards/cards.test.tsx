/*
 * Renders question cards, proposal cards and the draft panel against a fake bridge, and plays the
 * person with clicks and keys. A bridge call stays open until the test answers or fails it, so
 * those lines must follow the order in which the code asks: a recap, for example, is read once
 * before it is saved and again after. Questions don't go through the bridge here and are checked
 * through the `answer` mock in the chat context. A few rule functions, such as `recapSaveBlocked`,
 * are called directly without rendering.
 */
import { render, screen } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { describe, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { ChatToolCard } from '../../../bridge/chat/chat-tool-card'
import type { ProposalAction } from '../../../bridge/chat/proposal-action'
import { DraftLayout } from '../draft/draft-panel'
import { useDraft, useDraftPanel } from '../draft/use-draft'
import { partOf } from '../steps/answer-parts'
import { CardsContext, type ChatCards, NO_CHAT } from './chat-cards'
import { decisionWords } from './proposals/decision'
import { EDIT_COPY, PROPOSAL_COPY } from './proposals/proposal-copy'
import { recapSaveBlocked } from './proposals/recap-edit-form'
import {
  askCard,
  OWNERLESS_TASK,
  proposalAction,
  RECAP_BODY,
  SEVERAL_CHOICES,
  slackAction,
  stagedCard,
} from './sample-cards'
import { ToolCard } from './tool-card'

/**
 * As a read, this turns into `failed`. As the answer to a decision, it has no `mayBeDone`, so a
 * next read that is still pending means the decision wasn't carried out.
 */
const UNREACHABLE = { status: 'unavailable', retryAfterMs: null } as const
const ok = (action: ProposalAction) => ({ status: 'ok', action }) as const
const button = (name: string | RegExp) => screen.getByRole('button', { name })
const press = (name: string | RegExp) => userEvent.click(button(name))
const field = (name: string) => screen.getByRole<HTMLInputElement>('textbox', { name })

/**
 * The map in `NO_CHAT` is one shared object, so a new `kept` stops one test's cards from leaking
 * into the next. `fields` is spread last and can override anything.
 */
function chatWith(fields: Partial<ChatCards> = {}) {
  const answer = vi.fn(() => true)
  return { ...NO_CHAT, threadId: 't', viewerId: 'me', lockReason: null, kept: new Map(), answer, ...fields }
}

/** `remount` does what a catch-up does, which may bring a changed card. */
function showCard(card: ChatToolCard, chat = chatWith()) {
  // A new key makes React unmount the card and mount another, which loses its local state. The
  // context value stays the same object, so `kept` carries over what has to survive.
  const tree = (key: string, shown: ChatToolCard) => (
    <CardsContext value={chat}>
      <ToolCard key={key} card={shown} />
    </CardsContext>
  )
  const { rerender } = render(tree('live', card))
  return { answer: chat.answer, remount: (changed = card) => rerender(tree('saved', changed)) }
}

/**
 * The card asks for its proposal once it is on screen, so the read can only be answered after the
 * render.
 */
async function showProposal(action: ProposalAction) {
  const bridge = fakeBridge()
  const shown = showCard(stagedCard('a'))
  await bridge.answer('chat.readAction', ok(action))
  return { bridge, ...shown }
}

describe('questions', () => {
  test('several choices keep to their limit and their order, and survive a catch-up with the focus', async () => {
    const { answer, remount } = showCard(askCard({ body: SEVERAL_CHOICES }))
    await userEvent.type(field('Add your own'), 'Stage{Enter}')
    expect(field('Add your own').value).toBe('Stage')
    await userEvent.keyboard(' door{Enter}')
    await userEvent.type(field('Describe another choice'), 'The ')
    // The next keys go to whatever has the focus, with no click before them. 'The roof' only comes
    // out whole if the new card restores both 'The ' and the focus.
    remount()
    await userEvent.keyboard('roof')
    // Balcony, Stage door and The roof already make three, so this press is refused and 'Stalls'
    // is missing from the answer below.
    await press('Stalls')
    screen.getByText('Pick up to 3.')
    await press('Confirm')
    expect(answer).toHaveBeenCalledExactlyOnceWith('Balcony, Stage door, The roof', {
      toolCallId: 'call',
      kind: 'multiple_choice',
      value: ['Balcony', 'Stage door', 'The roof'],
    })
  })

  test('when somebody else answers first, what was typed becomes part of the message', async () => {
    const addToMessage = vi.fn()
    const card = askCard({ body: SEVERAL_CHOICES })
    const { remount } = showCard(card, chatWith({ addToMessage }))
    await userEvent.type(field('Add your own'), 'Stage door')
    await userEvent.type(field('Describe another choice'), 'The roof')
    // The other person's answer already contains 'The roof', so only 'Stage door' is left to
    // rescue.
    remount({ ...card, answer: { text: 'Stalls, The roof' } })
    expect(addToMessage).toHaveBeenCalledExactlyOnceWith('Stage door')
  })

  test('a choice that is only typed counts, within the limit', async () => {
    const { answer } = showCard(askCard({ body: { ...SEVERAL_CHOICES, selected: [], maxSelect: 1 } }))
    await userEvent.type(field('Add your own'), 'Balcony')
    await press('Stalls')
    // 'Balcony' was never entered with Enter, yet it counts: with 'Stalls' that makes two against
    // a limit of 1, and nothing is sent.
    await press('Confirm')
    screen.getByText('Pick up to 1.')
    expect(answer).not.toHaveBeenCalled()
    await press('Stalls')
    await press('Confirm')
    expect(answer).toHaveBeenCalledExactlyOnceWith('Balcony', expect.objectContaining({ value: ['Balcony'] }))
  })

  // Putting a question off or dismissing it sends a null value with a flag, while 'No' is a real
  // answer with a value of its own.
  test.each([
    ['Later', { value: null, skipped: true, later: true }],
    ['Dismiss this question', { value: null, dismissed: true }],
    ['No', { value: 'no' }],
  ])('%s', async (name, sent) => {
    const { answer } = showCard(askCard({ dismissal: 'later', setupStep: 'calendar' }))
    await press(name)
    expect(answer).toHaveBeenCalledWith(expect.any(String), {
      toolCallId: 'call',
      kind: 'yes_no',
      setupStep: 'calendar',
      ...sent,
    })
  })

  test('a text over the limit is kept and not sent', async () => {
    const { answer } = showCard(askCard({ body: { kind: 'text', placeholder: '', multiline: false } }))
    await userEvent.click(screen.getByRole('textbox'))
    // Pasting brings in all 4,001 characters as one input, where typing would fire events for
    // every character.
    await userEvent.paste('x'.repeat(4_001))
    await userEvent.keyboard('{Enter}')
    screen.getByRole('alert')
    expect(answer).not.toHaveBeenCalled()
  })
})

describe('deciding', () => {
  test('two presses send one approval, also across a catch-up, and only a read changes the status', async () => {
    const { bridge, remount } = await showProposal(proposalAction({ approval: { expectedText: 'Seen' } }))
    // The second click finds `running` set and does nothing. That state lives in the proposal, not
    // in the card, so the press after the remount is ignored too.
    await userEvent.dblClick(button('Approve'))
    remount()
    await press('Approve')
    await bridge.answer('chat.approveAction', { status: 'done' })
    // 'done' only starts another read. The earlier read stays on screen until that one lands.
    screen.getByText('Pending')
    await bridge.answer('chat.readAction', ok(proposalAction({ status: 'failed' })))
    screen.getByText('Failed')
    expect(bridge.requests('chat.approveAction')).toEqual([['t', 'a', { expectedText: 'Seen' }]])
    expect(document.activeElement).toBe(screen.getByRole('article'))
  })

  // A thrown call and one with `mayBeDone` both lead to a new read. If it shows 'applied', there
  // is no alert. If it is still pending, a throw counts as not done, but `mayBeDone` stays
  // unconfirmed because the server may still be at work. If the read fails as well, its own alert
  // joins the unconfirmed one.
  test.each([
    ['throws', ok(proposalAction({ status: 'applied' })), []],
    ['throws', ok(proposalAction()), [PROPOSAL_COPY.notDone]],
    ['throws', UNREACHABLE, [PROPOSAL_COPY.loadFailed, PROPOSAL_COPY.unconfirmed]],
    ['may still be under way', ok(proposalAction()), [PROPOSAL_COPY.unconfirmed]],
  ])('after a call that %s, the next read tells the outcome (%#)', async (outcome, read, alerts) => {
    // A rejected bridge call is logged with `console.error` by `threw`, which would clutter the
    // test output.
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const { bridge } = await showProposal(proposalAction())
    await press('Approve')
    if (outcome === 'throws') await bridge.fail('chat.approveAction')
    else await bridge.answer('chat.approveAction', { ...UNREACHABLE, mayBeDone: true })
    await bridge.answer('chat.readAction', read)
    expect(screen.queryAllByRole('alert').map(({ textContent }) => textContent)).toEqual(alerts)
  })

  test.each([
    [{ selfConfirm: true }, ['Confirm & apply', 'Cancel', null]],
    [{ actionType: 'create_slide_deck' }, ['Generate deck', 'Reject', null]],
    [
      { approveBlocked: 'guest', approveWaitsOn: 'recap-recipient' },
      ['Approve', 'Reject', "Guests can't approve this."],
    ],
  ] as const)('the words for %j', (fields, words) => {
    // `Object.values` follows the order in which `decisionWords` builds its object: approve,
    // reject, then the reason for a block, or null. Reordering those keys breaks these rows.
    expect(Object.values(decisionWords(proposalAction(fields)))).toEqual(words)
  })

  // The card is pending in both calls, so only the outcome decides: a running tool keeps its card,
  // a failed one becomes a plain line.
  test('a pending card gives way when its result brings no card', () => {
    const card = { type: 'proposal', state: 'pending', title: '', label: '' } as const
    expect(partOf({ name: 'propose_csv_import', outcome: { kind: 'running' }, card }).kind).toBe('card')
    expect(partOf({ name: 'propose_csv_import', outcome: { kind: 'failed', detail: null }, card }).kind).toBe('line')
  })
})

describe('editing', () => {
  test('when the read after a save fails, the message shows and the form comes back with its words', async () => {
    const recap = proposalAction({ body: RECAP_BODY })
    const { bridge } = await showProposal(recap)
    await press('Edit')
    // Nothing is clicked first, so this also needs the form to open with the focus in the subject.
    // Enter saves.
    await userEvent.keyboard('{End} today{Enter}')
    await bridge.answer('chat.readAction', ok(recap))
    await bridge.answer('chat.editAction', UNREACHABLE)
    // An edit answered with 'unavailable' is followed by a read. When that fails too, the form has
    // no proposal to stand on, but its words stay in the proposal's state.
    await bridge.answer('chat.readAction', UNREACHABLE)
    screen.getByText(EDIT_COPY.unconfirmed)
    await press('Try again')
    await bridge.answer('chat.readAction', ok({ ...recap, revision: 2 }))
    expect(field('Subject').value).toBe('What we agreed today')
    await userEvent.keyboard('{Escape}')
    expect(document.activeElement).toBe(button('Edit'))
  })

  // Non-breaking space entities count as blank in either case, and a recipient of only spaces
  // equals an empty one. A trailing space in the subject is a change, so 'S ' may be saved.
  test.each([
    [{ subject: ' ' }, EDIT_COPY.subjectEmpty],
    [{ body: '&NBSP; &nbsp;' }, EDIT_COPY.bodyEmpty],
    [{ recipient: 'ann@example' }, EDIT_COPY.recipientInvalid],
    [{ recipient: ' ' }, EDIT_COPY.nothingChanged],
    [{ subject: 'S ' }, null],
  ])('saving the recap %j', (typed, reason) => {
    const form = { kind: 'recap', subject: 'S', body: 'B', recipient: '', ...typed } as const
    expect(recapSaveBlocked({ subject: 'S', markdown: 'B', recipient: '' }, form)).toBe(reason)
  })

  // The editor opens on 'Hi' and saves 'Hi all'. Approval follows only if the next read expects
  // exactly 'Hi all'. A destination that moved meanwhile doesn't stop it, but the request still
  // names the one the person saw, hence the same expected approval in the first two rows.
  test.each([
    ['the saved words', slackAction('Hi all', 2), [slackAction('Hi all').approval]],
    ['another destination', slackAction('Hi all', 2, '#everyone'), [slackAction('Hi all').approval]],
    ['a colleague’s words', slackAction('Bye', 2), []],
  ])('Slack approves only what the person saw, when the read after the save holds %s', async (_, read, approvals) => {
    const { bridge } = await showProposal(slackAction('Hi'))
    await press('Approve')
    await userEvent.type(field('Message'), ' all')
    await press(/^Post/)
    await bridge.answer('chat.editAction', { status: 'saved' })
    await bridge.answer('chat.readAction', ok(read))
    expect(bridge.requests('chat.approveAction').map(([, , approval]) => approval)).toEqual(approvals)
    // Either the approval goes out or the person is offered the latest version, never both: one
    // approval gives 0 offers, none gives 1.
    expect(screen.queryAllByText('Load the latest version')).toHaveLength(1 - approvals.length)
  })

  test('an assignee that may not have been saved holds the approval until a new read', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const { bridge } = await showProposal(OWNERLESS_TASK)
    await bridge.answer('chat.listAssignees', { status: 'ok', members: [{ id: 'me', name: 'Maren' }] })
    await userEvent.selectOptions(screen.getByRole('combobox'), 'Assign to me')
    expect(bridge.requests('chat.editAction')).toEqual([
      ['t', 'a', 1, { kind: 'assignee', userId: 'me', name: 'Maren' }],
    ])
    // A rejected edit isn't followed by a read. Revision 1 is remembered as unconfirmed instead,
    // and that blocks the approval.
    await bridge.fail('chat.editAction')
    await press('Approve')
    expect(bridge.requests('chat.approveAction')).toEqual([])
    await press('Reload proposal')
    await bridge.answer('chat.readAction', ok({ ...OWNERLESS_TASK, revision: 2 }))
    await press('Approve')
    // A task has a body, so approving reads it once more first. The check compares bodies and not
    // revisions, so going from 2 to 3 doesn't stop it.
    await bridge.answer('chat.readAction', ok({ ...OWNERLESS_TASK, revision: 3 }))
    expect(bridge.requests('chat.approveAction')).toHaveLength(1)
  })

  test('a recap that a colleague has changed is shown before it is approved or saved over', async () => {
    const recap = (markdown: string) => proposalAction({ body: { ...RECAP_BODY, markdown } })
    const { bridge } = await showProposal(recap('First'))
    // The first click starts the check read and the second is ignored, so one answer is enough
    // here.
    await userEvent.dblClick(button('Approve'))
    await bridge.answer('chat.readAction', ok(recap('Second')))
    screen.getByText(EDIT_COPY.changed)
    expect(bridge.requests('chat.approveAction')).toEqual([])

    await press('Edit')
    await userEvent.keyboard('{End} today{Enter}')
    // The form was opened on 'Second'. Since the check finds 'Third', the form closes, or the next
    // Enter would overwrite the colleague's words.
    await bridge.answer('chat.readAction', ok(recap('Third')))
    screen.getByText('Third')
    expect(screen.queryByRole('textbox')).toBeNull()
    expect(bridge.requests('chat.editAction')).toEqual([])
  })
})

/**
 * Puts one staged card per id into a single answer row. Rendering again with a longer list acts as
 * a new proposal arriving.
 */
function Chat({ ids, chat }: { readonly ids: readonly string[]; readonly chat: ChatCards }) {
  const tools = ids.map((id) => ({ name: 'propose_x', outcome: { kind: 'done' }, card: stagedCard(id) }) as const)
  const rows = [{ kind: 'answer', id: 'row', markdown: '', nextSteps: [], createdAt: '', tools }] as const
  const draft = useDraft({ saved: { status: 'ready', rows, listedAt: null, behind: false }, turns: [] })
  return (
    <CardsContext value={chat}>
      <DraftLayout draft={draft} face={{ name: 'Vemra', picture: null }}>
        <Log />
      </DraftLayout>
    </CardsContext>
  )
}

/**
 * Sits inside `DraftLayout` so that the hook can reach the panel, and always picks 'first'.
 */
function Log() {
  const panel = useDraftPanel()
  return (
    <button type="button" onClick={() => panel?.show('first')}>
      View draft
    </button>
  )
}

test('the panel follows the newest proposal until a form is opened', async () => {
  const bridge = fakeBridge()
  const chat = chatWith()
  const { rerender } = render(<Chat chat={chat} ids={['first']} />)
  rerender(<Chat chat={chat} ids={['first', 'second']} />)
  // The -1 aims at the latest read, which belongs to 'second', as the read of 'first' was never
  // answered.
  await bridge.answer('chat.readAction', ok(proposalAction()), -1)
  // This opens the form for a reason and sends nothing yet. The open form is what keeps 'third'
  // from taking over.
  await press('Reject')
  rerender(<Chat chat={chat} ids={['first', 'second', 'third']} />)
  expect(screen.getByRole('heading').textContent).toBe('second')
})

test('a proposal that replaces another by itself takes no press at first, and one that was picked takes it', async () => {
  fakeBridge()
  const chat = chatWith()
  // `inert` on an ancestor blocks presses on everything inside it, so looking upwards from the
  // heading is enough.
  const isHeld = () => screen.getByRole('heading').closest('[inert]') !== null
  const { rerender } = render(<Chat chat={chat} ids={['first']} />)
  rerender(<Chat chat={chat} ids={['first', 'second']} />)
  expect(isHeld()).toBe(true)
  await press('View draft')
  expect(isHeld()).toBe(false)
})
