/*
 * Drives the whole brand kit pane against a fake bridge, from what a person presses to the
 * requests that leave and the texts that appear. `showPane` returns a table of answers that a test
 * can change between two presses, to play a colleague's edit or a lost connection. Where the
 * moment matters, the table holds a promise whose resolver the test keeps. Other tests take the
 * pane away and bring it back under the same `KeptPagesProvider`, to see what outlives it.
 */
import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { PaneRequest, PaneRoute } from '../../../bridge/cortex/cortex-web-requests'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import { KeptPagesProvider } from '../../../renderer/shared/reads/kept-pages'
import { setWorkWorkspace } from '../../../renderer/shared/unsent/begin-work'
import { WebPartRoot } from '../../kit/web-part-root'
import { CortexBrandKitPane } from './cortex-brand-kit-pane'

const LOGO_ID = '00000000-0000-4000-8000-000000000001'
const DECK_ID = '00000000-0000-4000-8000-000000000002'
const UNREACHABLE: WebAnswer = { kind: 'unreachable' }
const FROM_FILE = { sourceFileName: 'Guideline.md', sourceRole: 'guideline' }
const SOURCE = { id: LOGO_ID, fileName: 'Logo.svg', sourceRole: 'logo', revision: 'r1', notes: ['Read once.'] }
const LOGO = { sourceId: LOGO_ID, fileName: 'Logo.svg', storagePath: 'logo', variant: 'mark' }
const DEVICE = {
  id: 'd1',
  kind: 'label',
  sentence: 'A label.',
  confidence: 'sure',
  citations: [{ sourceFileName: 'Deck.pptx', slideNumbers: [1] }],
}
/**
 * `fieldOfANewerServer` is a field that the client does not know. The saves are compared with the
 * whole object, so a form that dropped it would fail.
 */
const FACTS = {
  colors: [{ role: 'accent', hex: '#14606E', label: 'Deep water', ...FROM_FILE }],
  fonts: [{ role: 'body', requested: 'Lato', resolved: 'Lato', isGoogleFont: true, ...FROM_FILE }],
  logos: [LOGO],
  voiceRules: ['Be brief.'],
  layoutHabits: [],
  deckDevices: [DEVICE],
  fieldOfANewerServer: 1,
}

/**
 * The active and the latest kit are the same here, so no newer draft is waiting.
 */
function kitOf(facts: object = FACTS, version = 1) {
  const kit = { version, facts, sources: [], differences: [] }
  return webJson(200, { canManage: true, sources: [SOURCE], activeKit: kit, latestKit: kit })
}

/**
 * Each key is its sentence too, so a test can find a proposal by the name it gave.
 */
function proposalsOf(...keys: string[]) {
  return webJson(200, { canManage: true, proposals: keys.map((key) => ({ key, sentence: key, evidenceDeckCount: 2 })) })
}

/** `answers` can be changed while the pane shows. A route without one is refused. */
function showPane(given: Partial<Record<PaneRoute, WebAnswer | Promise<WebAnswer>>> = {}) {
  const answers = { 'brand-kit': kitOf(), 'brand-kit-preferences': proposalsOf(), ...given }
  // The table is read at each request, which is why a later change takes effect. The 500 carries a
  // text that should not reach the screen.
  const paneRequest = async ({ route }: PaneRequest) => answers[route] ?? webJson(500, { message: 'stack trace' })
  const bridge = fakeBridge({ cortex: { paneRequest, brandKitUpload: async () => 'uploaded' } })
  // Only the pane comes and goes. The provider stays mounted, and with it the work that it keeps.
  const paneIf = (isOpen: boolean) => (
    <KeptPagesProvider userId="maren">
      <WebPartRoot>{isOpen && <CortexBrandKitPane />}</WebPartRoot>
    </KeptPagesProvider>
  )
  const { rerender } = render(paneIf(true))
  // The bodies sent to one route so far, in order. A request without a body counts as null.
  const bodiesOf = (route: PaneRoute) =>
    bridge
      .requests('cortex.paneRequest')
      .flatMap(([request]) => (request.route === route ? [JSON.parse(request.body ?? 'null')] : []))
  return { bridge, answers, bodiesOf, setIsOpen: (isOpen: boolean) => rerender(paneIf(isOpen)) }
}

/**
 * Waits for the button, and fails if several fit, so a name has to single one out.
 */
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))

async function choose(menu: string, option: string) {
  await press(menu)
  await userEvent.click(await screen.findByRole('menuitemradio', { name: option }))
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  // Done here so that a test that fails halfway does not leave its fake clock to the next one.
  vi.useRealTimers()
})

test('a failed first read offers a retry, and somebody without access sees an empty kit', async () => {
  const { answers } = showPane({ 'brand-kit': webJson(500, {}) })
  // Waiting for the alert makes sure that the first read has had its 500 before the answer
  // changes.
  await screen.findByRole('alert')
  answers['brand-kit'] = webJson(403, {})
  await press('Try again')
  await screen.findByText('No brand kit yet')
  expect(screen.queryAllByRole('button')).toEqual([])
})

test('the form sends the whole facts, and marks only what was changed', async () => {
  const { bodiesOf } = showPane({ 'brand-kit-facts': webJson(200, {}) })
  await press('Edit')
  await press('Add a color')
  await press('Save')
  // The added color has not been filled in. Saving sends nothing, and the form stays open so that
  // the row can be removed.
  expect(bodiesOf('brand-kit-facts')).toEqual([])

  await press('Remove color: Core')
  await choose('Typeface: Lato', 'Calibri')
  await press('Remove: A label.')
  await press('Save')
  await screen.findByRole('button', { name: 'Edit' })
  // Only the font carries `setBy`, as it is the one entry that was changed. The color and the logo
  // must go back just as they came.
  const font = { ...FACTS.fonts[0], requested: 'Calibri', resolved: 'Carlito', isGoogleFont: false, setBy: 'person' }
  expect(bodiesOf('brand-kit-facts')).toEqual([
    { ...FACTS, fonts: [font], deckDevices: [], removedDeckDevices: [{ id: 'd1', sentence: 'A label.' }] },
  ])
})

test('the form names the font that the kit has for a typeface, until another is picked', async () => {
  // Picking Calibri gives Carlito, as the test above shows. Here the kit itself pairs it with
  // another font, and the form has to name that one.
  const fonts = [{ ...FACTS.fonts[0], requested: 'Calibri', resolved: 'Josefin Sans', isGoogleFont: false }]
  showPane({ 'brand-kit': kitOf({ ...FACTS, fonts }) })
  await press('Edit')
  await screen.findByText('Decks will be drawn in Josefin Sans.')
  await choose('Typeface: Calibri', 'Arial')
  expect(screen.queryByText('Decks will be drawn in Josefin Sans.')).toBeNull()
})

test('the form opens on a fresh read, so saving keeps a change that the pane had not seen', async () => {
  const { answers, bodiesOf } = showPane()
  await screen.findByText('Be brief.')
  // The pane already shows a kit, yet without a fresh read the form does not open.
  answers['brand-kit'] = UNREACHABLE
  await press('Edit')
  await screen.findByText(/Couldn't open the brand kit for editing/)

  const newer = { ...FACTS, logos: [{ ...LOGO, variant: 'dark', setBy: 'person' }] }
  answers['brand-kit'] = kitOf(newer)
  await press('Edit')
  await press('Save')
  await screen.findByText(/Couldn't save the change/)
  // The save was refused with a 500, since its route has no answer, but its body did go out. It
  // holds the colleague's logo variant, which the pane had not shown before.
  expect(bodiesOf('brand-kit-facts')).toEqual([newer])
})

test('the form outlives the pane, and a save that is refused after that is told', async () => {
  const { answers, setIsOpen } = showPane()
  await press('Edit')
  await press('Remove: A label.')
  // A placeholder until the promise below is made. Its executor runs at once, so the real resolver
  // is in place before the save is pressed.
  let refuse = (_answer: WebAnswer) => {}
  answers['brand-kit-facts'] = new Promise((resolve) => {
    refuse = resolve
  })
  await press('Save')
  setIsOpen(false)
  await act(async () => refuse(webJson(403, {})))
  // With the pane gone, the message has to name where it comes from.
  await screen.findByText(/^“Brand Kit”: Couldn't save the change/)
  setIsOpen(true)
  // The refused save has not closed the form, so it can be saved again after the return.
  await screen.findByRole('form')
  answers['brand-kit-facts'] = webJson(200, {})
  await press('Save')
  await screen.findByRole('button', { name: 'Edit' })
})

test('a save that ends after a return to the pane shows what it did', async () => {
  const { answers, setIsOpen } = showPane()
  await press('Edit')
  let accept = (_answer: WebAnswer) => {}
  answers['brand-kit-facts'] = new Promise((resolve) => {
    accept = resolve
  })
  await press('Save')
  setIsOpen(false)
  setIsOpen(true)
  await screen.findByRole('form')
  // Changed before the save is accepted, so that the read that follows it finds the new rule.
  answers['brand-kit'] = kitOf({ ...FACTS, voiceRules: ['Be kind.'] })
  await act(async () => accept(webJson(200, {})))
  await screen.findByText('Be kind.')
  screen.getByRole('button', { name: 'Edit' })
})

test('a save goes to the workspace in which it was asked for, also after another was chosen', async () => {
  // The chosen workspace lives outside the rendered tree, so it would otherwise carry over into
  // later tests.
  onTestFinished(() => setWorkWorkspace(null))
  const { bridge, answers } = showPane({ 'brand-kit-facts': webJson(200, {}) })
  setWorkWorkspace({ id: 'w1', name: 'One' })
  await press('Edit')
  await screen.findByRole('form')
  // The read is held open from here on, which leaves time to choose another workspace while the
  // save is still under way.
  let answerRead = (_answer: WebAnswer) => {}
  answers['brand-kit'] = new Promise((resolve) => {
    answerRead = resolve
  })
  await press('Save')
  setWorkWorkspace({ id: 'w2', name: 'Two' })
  answerRead(kitOf())
  await screen.findByRole('button', { name: 'Edit' })
  const saves = bridge.requests('cortex.paneRequest').filter(([{ route }]) => route === 'brand-kit-facts')
  expect(saves.map(([{ workspaceId }]) => workspaceId)).toEqual(['w1'])
})

test('a write without an answer shows what it did', async () => {
  const { answers } = showPane({ 'brand-kit-logo-variant': UNREACHABLE })
  await screen.findByText('Be brief.')
  // The server already has the dark variant, as if the write had arrived and only its answer was
  // lost. The pane must show both the doubt and the new variant.
  answers['brand-kit'] = kitOf({ ...FACTS, logos: [{ ...LOGO, variant: 'dark' }] })
  await choose('Change: Logo.svg', 'Dark logo')
  const logos = within(screen.getByRole('group', { name: 'Logos' }))
  await logos.findByText(/may or may not/)
  await logos.findByText('Dark logo')
})

test('a batch names the file that failed, and a source that is added again keeps its notes', async () => {
  // The answer has the same id and revision as the listed source but no notes, so "Read once." can
  // only come from the earlier entry.
  showPane({
    'brand-kit-source-upload-url': webJson(200, { token: 't', storagePath: 'p' }),
    'brand-kit-sources': webJson(201, { ...SOURCE, fileName: 'Again.svg', notes: undefined }),
  })
  // The routes would accept either file, so the refusal of the second has to come from the
  // client's own check.
  const files = [new File(['<svg/>'], 'Again.svg'), new File(['MZ'], 'setup.exe')]
  fireEvent.drop(await screen.findByText('Drop your brand’s files here'), { dataTransfer: { files } })
  await screen.findByRole('button', { name: 'Remove Again.svg' })
  expect(screen.getByRole('alert').textContent).toMatch(/^setup\.exe: .*$/)
  screen.getByText('Read once.')
})

test("a failed link stays in its field, with a refusal's message but not a failing server's", async () => {
  const { answers } = showPane()
  await userEvent.type(await screen.findByLabelText('Or add a deck by its link'), 'https://a.example{Enter}')
  await screen.findByText(/The link couldn't be added/)
  answers['brand-kit-source-link'] = webJson(422, { message: 'Not a deck.' })
  // Enter alone sends the link again, which works only if the field has kept both its text and the
  // focus.
  await userEvent.keyboard('{Enter}')
  await screen.findByText('Not a deck.')
  screen.getByDisplayValue('https://a.example')
})

test('generating offers billing without credits, and checking again when it takes too long', async () => {
  const { answers } = showPane({ 'brand-kit-generate': webJson(402, { error: 'out_of_credits' }) })
  await press('Generate again')
  await screen.findByRole('button', { name: 'Open Billing' })

  answers['brand-kit-generate'] = webJson(202, {})
  // From here the test uses `fireEvent` and not `press`, since `userEvent` waits on `setTimeout`,
  // which now stands still.
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] })
  fireEvent.click(screen.getByRole('button', { name: 'Generate again' }))
  // Five steps of 60,000 ms make five minutes. Going minute by minute lets React render between
  // the checks.
  for (let minute = 0; minute < 5; minute++) await act(() => vi.advanceTimersByTimeAsync(60_000))
  vi.useRealTimers()
  // The new version turns up only after the waiting was given up, so it takes a press to find it.
  answers['brand-kit'] = kitOf(FACTS, 2)
  await press('Check again')
  await screen.findByText('Version 2')
  expect(screen.queryByText('Check again')).toBeNull()
})

test('generating first asks about what a colleague has set by hand meanwhile', async () => {
  const { answers, bodiesOf } = showPane()
  await screen.findByText('Be brief.')
  // The pane still shows the old color when the button is pressed. Only a read made at that moment
  // can find the one set by hand.
  answers['brand-kit'] = kitOf({ ...FACTS, colors: [{ ...FACTS.colors[0], hex: '#112233', setBy: 'person' }] })
  await press('Generate again')
  await screen.findByText(/accent color #112233/)
  // The question comes before the request, so nothing has been generated yet.
  expect(bodiesOf('brand-kit-generate')).toEqual([])
})

test('of two overlapping preference actions, the older answer never comes back', async () => {
  let answerConfirm = (_answer: WebAnswer) => {}
  const { answers } = showPane({
    'brand-kit-preferences': proposalsOf('One', 'Two', 'Three'),
    'brand-kit-preference-confirm': new Promise((resolve) => {
      answerConfirm = resolve
    }),
    'brand-kit-preference-dismiss': proposalsOf('Three'),
  })
  // The confirmation stays open while the dismissal is sent and answered, so the older action ends
  // last.
  await press(/^Confirm ?: One/)
  await press(/^Dismiss ?: Two/)
  await screen.findByText('Proposal dismissed.')

  answers['brand-kit-preferences'] = proposalsOf('Three', 'Four')
  // This late answer still lists "Two", which has been dismissed since. "Four" is only in the
  // fresh read, so its arrival shows which of the two was used.
  answerConfirm(proposalsOf('Two', 'Three'))
  await screen.findByText('Four')
  expect(screen.queryByText('Two')).toBeNull()
})

test('a preference that was confirmed without an answer is read again', async () => {
  const { answers } = showPane({
    'brand-kit-preferences': proposalsOf('One', 'Two'),
    'brand-kit-preference-confirm': UNREACHABLE,
  })
  await screen.findByText('One')
  // The server has taken the confirmation, though its answer was lost. Only another read can make
  // "One" go away.
  answers['brand-kit-preferences'] = proposalsOf('Two')
  await press(/^Confirm ?: One/)
  await screen.findByText(/^No answer came/)
  await waitFor(() => expect(screen.queryByText('One')).toBeNull())
})

test.each(['a deck', 'a removal'])('%s that ends after a return to the pane shows there', async (what) => {
  let end = (_answer: WebAnswer) => {}
  const open = new Promise<WebAnswer>((resolve) => {
    end = resolve
  })
  // Both routes share one promise, as each case uses just one of them.
  const { answers, setIsOpen } = showPane({ 'brand-kit-source-link': open, 'brand-kit-source': open })
  if (what === 'a removal') await press('Remove Logo.svg')
  else await userEvent.type(await screen.findByLabelText('Or add a deck by its link'), 'https://a.example{Enter}')
  setIsOpen(false)
  setIsOpen(true)
  // The work is still open after the return, so the old list shows first.
  await screen.findByRole('button', { name: 'Remove Logo.svg' })
  const deck = { ...SOURCE, id: DECK_ID, fileName: 'Deck.pptx' }
  const kit = { version: 1, facts: FACTS, sources: [], differences: [] }
  // Put in place before the work ends, so the read that follows finds the deck in place of the
  // logo.
  answers['brand-kit'] = webJson(200, { canManage: true, sources: [deck], activeKit: kit, latestKit: kit })
  await act(async () => end(webJson(201, deck)))
  await screen.findByRole('button', { name: 'Remove Deck.pptx' })
})

test('a proposal that was decided leaves an empty gap until the hand rests', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  const { answers } = showPane({ 'brand-kit-preferences': proposalsOf('One') })
  // Lets the first answers arrive and render without moving the fake clock.
  await act(async () => {})
  answers['brand-kit-preference-dismiss'] = proposalsOf()
  // Makes the hand count as moving just before the click.
  fireEvent.pointerMove(document.body, { clientX: 100 })
  const dismiss = screen.getByRole('button', { name: /^Dismiss ?: One/ })
  await act(async () => fireEvent.click(dismiss))
  // The decided proposal stays in place, but its button can no longer act. The text for an empty
  // list has to wait.
  expect(dismiss.getAttribute('aria-disabled')).toBe('true')
  expect(screen.queryByText('Nothing new has been noticed.')).toBeNull()
  // Two seconds without a movement are enough for the gap to close.
  await act(() => vi.advanceTimersByTimeAsync(2_000))
  screen.getByText('Nothing new has been noticed.')
})
