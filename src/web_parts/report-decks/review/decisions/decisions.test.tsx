/*
 * Checks the decision controls through what a person sees and presses: labels, tips, focus and the
 * decisions that come out. `Owner` keeps the decision in state as a review page would, while a
 * shared spy records each one. `Box` does the same for the popover, where only opening, closing
 * and focus matter. The last tests call the plain helpers for the breakdown and the disabled
 * fields directly.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef, useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { OverlayActionPopover } from '../overlay/overlay-action-popover'
import { ReviewContext, type ReviewContextValue } from '../review-context'
import { type ReviewProposal, type RowDisposition, UNRESOLVED } from '../session/review-proposal'
import { perSlideBreakdown } from './action-copy'
import { BindingActions } from './binding-actions'
import { ConflictResolution, conflictClusterDescription } from './conflict-resolution'
import { pickerDisabledTokensFor, refuseBindingFor } from './refuse-binding'
import type { BindingActionsProps } from './use-binding-decision'

/**
 * The two proposals differ in what the controls can accept: this one has a matched field,
 * `UNMATCHED` has none.
 */
const ORDERS: ReviewProposal = { find: '507', token: 'orders', status: 'matched', suggestions: [] }
/**
 * Has no entry for any token. It also serves as the empty heading index of the popover.
 */
const NONE_MISSING = new Map()
const UNMATCHED: ReviewProposal = { find: '18,400', token: null, status: 'unmatched', suggestions: [] }

const onDisposition = vi.fn()
/**
 * Unwraps the first argument of each call, so a test compares the plain list of decisions in their
 * order.
 */
const decisions = () => onDisposition.mock.calls.map(([decided]) => decided)
// The spy is shared by the whole module, so calls of an earlier test would otherwise show up in
// `decisions()`.
beforeEach(() => onDisposition.mockClear())

type OwnerProps = Partial<BindingActionsProps> & { readonly review?: ReviewContextValue }

/** Holds the decision, as the page of a review does. */
function Owner({ review = {}, ...props }: OwnerProps) {
  // Starts undecided. The props of a test are spread before `disposition` and `onDisposition`, so
  // they can’t replace this state.
  const [disposition, setDisposition] = useState<RowDisposition>(UNRESOLVED)
  return (
    <ReviewContext value={review}>
      <BindingActions
        proposal={ORDERS}
        availability={NONE_MISSING}
        pickerMode="inline"
        {...props}
        disposition={disposition}
        onDisposition={(decided) => {
          // Recorded and then stored, so the controls render again with the new decision and a
          // test can go on from there.
          onDisposition(decided)
          setDisposition(decided)
        }}
      />
    </ReviewContext>
  )
}

function Box() {
  // Any decision closes the popover here and isn’t kept, since the test is about focus.
  const [open, setOpen] = useState(false)
  const ref = useRef<HTMLButtonElement>(null)
  return (
    <ReviewContext value={{ allowDismiss: true }}>
      <button ref={ref} type="button" onClick={() => setOpen(true)}>
        Box
      </button>
      <OverlayActionPopover
        {...{ open, proposal: ORDERS, disposition: UNRESOLVED }}
        anchorRef={ref}
        availability={NONE_MISSING}
        headingIndex={NONE_MISSING}
        onClose={() => setOpen(false)}
        onDisposition={() => setOpen(false)}
      />
    </ReviewContext>
  )
}

const press = (name: string | RegExp) => userEvent.click(screen.getByText(name))
/**
 * Fields are found by their accessible name first, other entries by their text. The query gives
 * null where a get would throw, which makes the fallback possible.
 */
const pick = (name: string) => userEvent.click(screen.queryByLabelText(name) ?? screen.getByText(name))
/**
 * An icon-only verb has no text, so its label is preferred.
 */
const shownVerbs = () => screen.getAllByRole('button').map((button) => button.ariaLabel ?? button.textContent)

test('one field is bound to every spot only after a confirmation', async () => {
  render(<Owner spotCount={2} review={{ perSlideSpots: [{ slideIndex: 2, count: 2 }] }} />)
  await press('Choose a field for both spots')
  await pick('Sessions (Google Analytics)')
  // The pick is only previewed so far, and nothing has been decided.
  expect(decisions()).toEqual([])
  // The focus went to the new confirming verb, not back to the one that opened the picker, so
  // Enter is enough to confirm.
  expect(document.activeElement?.textContent).toBe('Bind them all')
  // Slide indexes count from zero, so index 2 reads as slide 3.
  screen.getByText('Slide 3: 2 spots')
  await userEvent.keyboard('{Enter}')
  expect(decisions()).toEqual([{ kind: 'bind_all', token: 'sessions', confirmedOccurrences: 2 }])

  // A field is bound now, so the verb that opens the picker has changed its words.
  await press('Choose another field')
  await pick('Total Users (Google Analytics)')
  screen.getByText('Confirm to fill both spots with Total Users (Google Analytics) instead.')
  await press('Choose another field')
  await pick('Sessions (Google Analytics)')
  // Sessions is the field already held. Picking it replaces the waiting change to Total Users and
  // leaves nothing to confirm.
  expect(screen.queryByRole('button', { name: 'Bind them all' })).toBeNull()
  await press('Choose another field')
  await pick('Total Users (Google Analytics)')
  // A change is waiting again at this point. Keeping the text must commit at once and drop that
  // pick as well.
  await press('Keep as fixed text')
  expect(decisions().at(-1)).toEqual({ kind: 'literal' })
  expect(screen.queryByRole('button', { name: 'Bind them all' })).toBeNull()
})

test('what can’t be used says why', async () => {
  render(<Owner proposal={UNMATCHED} review={{ allowHumanInput: true }} />)
  const accept = screen.getByRole('button', { name: 'Accept' })
  // The button is marked by `aria-disabled` and carries its reason as a tip, so it can still be
  // found and explained.
  expect([accept.ariaDisabled, accept.dataset.tip]).toEqual(['true', 'No field was matched to accept'])
  const humanInput = screen.getByRole('button', { name: 'A person writes it' })
  expect(humanInput.dataset.tip).toBe('Bind a field first to mark it for human input')
  // A press on the disabled verb must have no effect, which the empty list below proves.
  await userEvent.click(humanInput)
  expect(decisions()).toEqual([])
})

test('a refused field isn’t bound, and a text that a person writes is never refused', async () => {
  const review = { allowDismiss: true, allowHumanInput: true, refuseBinding: refuseBindingFor('−4.8%') }
  render(<Owner proposal={{ ...UNMATCHED, find: '−4.8%' }} review={review} />)
  await press('Choose a field')
  // Orders is ruled out in the list itself, because its unit doesn’t fit a percentage.
  expect(screen.getByLabelText('Orders (Shopify)').ariaDisabled).toBe('true')
  // This field has the right unit and can be picked, but its value can’t be below zero. The
  // refusal comes only after the pick, as an alert.
  await pick('Conversion Rate (Shopify)')
  expect(screen.getByRole('alert').textContent).toContain('is never negative')
  expect(decisions()).toEqual([])
  await press('Choose a field')
  // A text that a person writes isn’t checked against the figure, so the same negative find
  // accepts it, and the earlier alert goes away.
  await pick('Next steps')
  expect(decisions()).toEqual([{ kind: 'human_input', token: 'next_steps' }])
  expect(screen.queryByRole('alert')).toBeNull()
})

// A person is kept only when the proposal has a field and the review allows human input. If either
// is missing, the choice falls back to fixed text.
test.each([
  [ORDERS, true, { kind: 'human_input', token: 'orders' }],
  [ORDERS, false, { kind: 'literal' }],
  [UNMATCHED, true, { kind: 'literal' }],
])('"I’ll handle it" keeps a person or the text (%#)', async (proposal, allowHumanInput, expected) => {
  render(<Owner proposal={proposal} review={{ allowDismiss: true, allowHumanInput }} />)
  // The pattern fits both "Choose a field" and "Choose another field", as the verb depends on
  // whether a field was matched.
  await press(/^Choose a/)
  await pick("I'll handle it")
  expect(decisions()).toEqual([expected])
})

test('a prominent figure without a match isn’t dismissed by one press', async () => {
  const review = { allowDismiss: true, prominentUnmatchedFriction: true, showUnavailableAccept: true }
  render(<Owner proposal={UNMATCHED} review={review} />)
  expect(shownVerbs()).toEqual(['Back to undecided', 'Pick a metric', 'Accept', 'Not a spot'])
  // The first press only asks. Escape takes the question back and returns the focus to the verb,
  // with nothing decided.
  await press('Not a spot')
  await userEvent.keyboard('{Escape}')
  expect(document.activeElement?.textContent).toBe('Not a spot')
  expect(screen.queryByRole('group')).toBeNull()
  // The first Enter opens the question again and the second answers it, so the focus must have
  // moved to the answer that confirms.
  await userEvent.keyboard('{Enter}{Enter}')
  expect(decisions()).toEqual([{ kind: 'dismiss' }])
})

test('without a field to bind, a text can still be kept', async () => {
  const bindingUnavailableReason = 'The deck has reached its limit of fields.'
  render(<Owner review={{ allowDismiss: true, bindingUnavailableReason }} />)
  // The matched field is still named, and its tip gives the reason of the review why it can’t be
  // used.
  expect(screen.getByRole('button', { name: 'Use Orders (Shopify)' }).dataset.tip).toBe(bindingUnavailableReason)
  await press('Choose another field')
  // The picker opens all the same, and fixed text remains a way to decide while it is open.
  screen.getByRole('searchbox')
  await press('Keep as fixed text')
  expect(decisions()).toEqual([{ kind: 'literal' }])
})

test('one Escape closes one thing, and the focus goes back step by step', async () => {
  render(<Box />)
  const focused = () => document.activeElement?.textContent
  await press('Box')
  // Polled, because the focus may arrive in the popover only after the press has been handled.
  await expect.poll(focused).toBe('Use Orders (Shopify)') // The first verb is disabled.
  await press('Choose another field')
  expect(document.activeElement).toBe(screen.getByRole('searchbox'))
  // The first Escape closes only the picker, and the popover around it must stay. The second
  // closes the popover and leads back to the button that opened it.
  await userEvent.keyboard('{Escape}')
  expect(focused()).toBe('Choose another field')
  await userEvent.keyboard('{Escape}')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(focused()).toBe('Box')
  // Closing by a decision must return the focus just as Escape does.
  await press('Box')
  await press('Use Orders (Shopify)')
  expect(focused()).toBe('Box')
})

test('a conflict offers its ways out', async () => {
  const onRebindOther = vi.fn()
  const actions = { onRebindThisRow: vi.fn(), onKeepLiteral: vi.fn(), onUseSameField: vi.fn(), onRebindOther }
  // Without partners each other find gets its own button, even when two differ only in case.
  // Without a token there is no field to share, so that button is missing although its callback is
  // given.
  const { rerender } = render(<ConflictResolution {...actions} token={null} otherFinds={['$151k', '$151K']} />)
  expect(shownVerbs()).toEqual([
    'Choose another field here',
    'Choose another field for "$151k"',
    'Choose another field for "$151K"',
    'Keep as fixed text',
  ])
  // A partner with a place in the review turns the buttons for other finds into one that shows it.
  // One partner and this spot make two, hence "for both".
  const partners = [{ label: 'Orders on slide 2', proposalIndex: 4 }]
  rerender(
    <ConflictResolution
      {...actions}
      token="orders"
      otherFinds={['507']}
      partners={partners}
      onJumpToPartner={vi.fn()}
      rebindThisRowUnavailableReason="The slide is locked."
    />,
  )
  expect(shownVerbs()).toEqual([
    'Show Orders on slide 2',
    'Use Orders (Shopify) for both',
    'Choose another field here',
    'Keep as fixed text',
  ])
  screen.getByText('The slide is locked.')
  expect(conflictClusterDescription('This field', [])).toMatch(/^This field collides .* or keep this as fixed text\.$/)
})

test('the breakdown names what has no place on a slide', () => {
  const counts = [
    { slideIndex: 0, count: 2 },
    { slideIndex: 3, count: 1 },
  ]
  // The counts locate 3 of 5 spots, which leaves 2 for the list.
  expect(perSlideBreakdown(counts, 5)).toBe('Slide 1: 2 spots · Slide 4: 1 spot · 2 shown in the list only')
  // A total below the located 3 must not produce a negative remainder.
  expect(perSlideBreakdown(counts, 2)).toBe('Slide 1: 2 spots · Slide 4: 1 spot')
})

test('the picker rules out fields of another unit alone', () => {
  // Orders is refused for its sign and stays pickable, so that its reason can be given after the
  // pick. Only a mismatch of units disables a field beforehand.
  const tokens = pickerDisabledTokensFor((token) => (token === 'orders' ? 'never_negative' : 'unit_mismatch'))
  expect([tokens.has('orders'), tokens.has('sessions')]).toEqual([false, true])
  // `toBe` compares identity: without a check the same object comes back each time, so it doesn’t
  // look like a changed prop.
  expect(pickerDisabledTokensFor(undefined)).toBe(pickerDisabledTokensFor(undefined))
})
