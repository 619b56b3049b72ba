/*
 * Tests the whole widget block through what a person sees and what the frame posts, with a fake
 * bridge in place of the server. `block` renders it with sample props, and `say` plays the frame's
 * side of the message protocol, because no widget script has to run. Together the tests cover the
 * protocol, heights, reloads, refresh, removal, the focus guard and the code drawer. Several of
 * them depend on module state that outlives a block, such as the last heights and the last
 * pointer.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ComponentProps } from 'react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { SAMPLE_WIDGET } from '../../../../tests/sample-widget'
import { webJson } from '../../../bridge/web-answer'
import { WIDGET_FRAME_MARKER } from '../../../bridge/widgets/widget-messages'
import { WebPartRoot } from '../../kit/web-part-root'
import * as COPY from '../widget-copy'
import { WidgetBlock } from './widget-block'
import { widgetCodeKey } from './widget-code-key'

type Props = Partial<ComponentProps<typeof WidgetBlock>>

const press = async (name: string, role = 'button') => userEvent.click(await screen.findByRole(role, { name }))
/**
 * Has to wait, since the iframe appears only after the open state saves have settled.
 */
const findFrame = () => screen.findByTitle<HTMLIFrameElement>(SAMPLE_WIDGET.title)
const block = (props: Props) => (
  <WebPartRoot>
    <WidgetBlock widgetId={SAMPLE_WIDGET.id} widget={SAMPLE_WIDGET} slug="plan" {...props} />
  </WebPartRoot>
)

/** Posts a message as the frame would, unless `event` says otherwise. */
function say(frame: HTMLIFrameElement, message: object, event: MessageEventInit = {}) {
  // `message` is spread last, so a test can put another `widgetId` in place of the sample's.
  const data = { source: WIDGET_FRAME_MARKER, widgetId: SAMPLE_WIDGET.id, ...message }
  // `act` applies the state changes that the message causes, so a test can look at the page right
  // after `say`.
  act(
    () =>
      void dispatchEvent(new MessageEvent('message', { data, origin: 'null', source: frame.contentWindow, ...event })),
  )
}

/**
 * The menu closes after a choice, so each choice opens it first.
 */
async function choose(name: string) {
  await press(COPY.WIDGET_MENU_ARIA_LABEL)
  await press(name, 'menuitem')
}

test('hears only its own frame about its own widget, and takes a state only after the handshake', async () => {
  const bridge = fakeBridge({ cortex: { widgetRequest: async () => webJson(200, {}) } })
  render(block({}))
  const frame = await findFrame()
  // A page that goes sends a waiting state at once, which spares the test the quiet time.
  // `dispatchEvent` gives true here, so the result is the list of requests.
  const savesOnExit = () => dispatchEvent(new Event('pagehide')) && bridge.requests('cortex.widgetRequest')

  // This comes before `ready`, and is dropped rather than kept for after the handshake.
  say(frame, { type: 'state', state: 'early' })
  say(frame, { type: 'ready' })
  // Each of these three breaks one condition only: the source window, the origin or the widget's
  // id.
  say(frame, { type: 'state', state: 'other window' }, { source: window })
  say(frame, { type: 'state', state: 'other origin' }, { origin: 'https://a.example' })
  say(frame, { type: 'state', state: 'other widget', widgetId: SAMPLE_WIDGET.documentId })
  expect(savesOnExit()).toEqual([])
  say(frame, { type: 'state', state: 'own' })
  expect(savesOnExit()).toMatchObject([[{ action: 'state', widgetId: SAMPLE_WIDGET.id, body: '{"state":"own"}' }]])

  // 0 is raised to the minimum of 80, 312.6 is rounded to 313, and a million is cut to 1200.
  const heights = [0, 312.6, 1e6].map((height) => {
    say(frame, { type: 'height', height })
    return frame.parentElement?.style.height
  })
  expect(heights).toEqual(['80px', '313px', '1200px'])
})

test('a widget that loads again keeps its height, until its code changes', async () => {
  const { rerender, container } = render(block({}))
  // Unlike a state, a height counts without a handshake. It is stored both by id and by id with
  // code.
  say(await findFrame(), { type: 'height', height: 300 })
  rerender(block({ widget: undefined, loading: true }))
  expect(container.querySelector<HTMLElement>('figcaption + div')?.style.minHeight).toBe('300px')
  rerender(block({}))
  expect((await findFrame()).parentElement?.style.height).toBe('300px')
  // The id still has 300 on record, but the new code has no height yet, so the frame starts at 80.
  rerender(block({ widget: { ...SAMPLE_WIDGET, html: '<p>One line</p>' } }))
  expect((await findFrame()).parentElement?.style.height).toBe('80px')
})

test('an error or a second load fails the widget until it has new code, which alone reloads it', async () => {
  const { rerender } = render(block({}))
  const frame = await findFrame()
  const { src } = frame
  // A record with another state must leave both the element and its address as they were, or the
  // running widget would lose what it holds.
  rerender(block({ widget: { ...SAMPLE_WIDGET, state: 'read again' } }))
  expect([await findFrame(), frame.src]).toEqual([frame, src])
  // Only the start of the text is compared, so the rest of the browser's wording doesn't matter.
  say(frame, { type: 'error', message: 'ResizeObserver loop completed with undelivered notifications.' })
  expect(screen.queryByText(COPY.WIDGET_ERROR_TEXT)).toBeNull()
  // An error whose message is no string still fails the widget.
  say(frame, { type: 'error', message: 7 })
  screen.getByText(COPY.WIDGET_ERROR_TEXT)

  rerender(block({ widget: { ...SAMPLE_WIDGET, js: 'mended' } }))
  const next = await findFrame()
  // The first load is the one that each frame has, and the second means that it has left its page.
  fireEvent.load(next)
  fireEvent.load(next)
  screen.getByText(COPY.WIDGET_ERROR_TEXT)
  // Pins the key of a fixed input, so that a change in how it is worked out shows up.
  expect(widgetCodeKey({ html: 'abc', css: '', js: '' })).toBe('46ir2j')
})

test('Refresh pushes fresh data into the frame, and a failure ends the live mark', async () => {
  const bridge = fakeBridge()
  render(block({ widget: { ...SAMPLE_WIDGET, dataSource: 'agent_activity' } }))
  const frame = await findFrame()
  const posted = vi.spyOn(frame.contentWindow ?? window, 'postMessage')
  // Without the handshake `postData` gives false, and the answer would neither reach the frame nor
  // set the live mark.
  say(frame, { type: 'ready' })
  await press(COPY.WIDGET_REFRESH_LABEL)
  // The first request is still open, so this press must not send another.
  await press(COPY.WIDGET_REFRESH_LABEL)
  expect(bridge.requests('cortex.widgetRequest')).toHaveLength(1)
  await bridge.answer('cortex.widgetRequest', webJson(200, { data: [7] }))
  await screen.findByText(/^Live/)
  expect(posted).toHaveBeenLastCalledWith(expect.objectContaining({ type: 'data', payload: [7] }), '*')

  await press(COPY.WIDGET_REFRESH_LABEL)
  // The status is fine but `data` is missing, which counts as a failed refresh. The caption goes
  // back from live to snapshot.
  await bridge.answer('cortex.widgetRequest', webJson(200, {}))
  await screen.findByText(COPY.WIDGET_REFRESH_FAILED_TOAST)
  await screen.findByText(/^Snapshot/)
})

test('removing a widget with a state asks first, and only a generated one can be regenerated', async () => {
  const onRemove = vi.fn(async () => {})
  // `onRegenerate` is given, so it is the source `paste` alone that keeps the entry out of the
  // menu. `hasState` settles the question of entries without a request.
  render(block({ widget: { ...SAMPLE_WIDGET, source: 'paste', hasState: true }, onRemove, onRegenerate: vi.fn() }))
  await press(COPY.WIDGET_MENU_ARIA_LABEL)
  expect(screen.queryByText(COPY.WIDGET_REGENERATE_LABEL)).toBeNull()
  await press(COPY.WIDGET_REMOVE_LABEL, 'menuitem')
  await press('Cancel')
  expect(onRemove).not.toHaveBeenCalled()
  // The menu entry and the button that confirms share a label, so they are told apart by role.
  await choose(COPY.WIDGET_REMOVE_LABEL)
  await press(COPY.WIDGET_REMOVE_LABEL)
  expect(onRemove).toHaveBeenCalledOnce()
})

test('a question that comes late isn’t asked once the person has gone on, and the widget stays', async () => {
  const [bridge, onRemove] = [fakeBridge(), vi.fn()]
  render(
    <>
      {block({ onRemove })}
      <input />
    </>,
  )
  // The sample doesn't say that it holds a state, so the server is asked first. The typing comes
  // before its answer.
  await choose(COPY.WIDGET_REMOVE_LABEL)
  await userEvent.type(screen.getByRole('textbox'), 'a')
  // A failed answer leaves open whether there are entries, so the widget may not be removed
  // without a question.
  await bridge.answer('cortex.widgetRequest', webJson(500, {}), -1)
  expect(screen.queryByText(COPY.WIDGET_REMOVE_CONFIRM_TITLE)).toBeNull()
  expect(onRemove).not.toHaveBeenCalled()
})

test('a widget that takes the focus once gives it back, and one that soon takes it again fails', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  render(
    <>
      <input />
      {block({})}
    </>,
  )
  const [field, frame] = [screen.getByRole('textbox'), await findFrame()]
  // The guard listens for a blur of the window and then checks that the frame is the active
  // element, so the frame is focused first and the event fired by hand.
  const steal = () => {
    frame.focus()
    fireEvent.blur(window)
  }
  field.focus()
  steal()
  // The guard gives the focus back in a timeout, after the event, so the test has to wait for it.
  await waitFor(() => expect(document.activeElement).toBe(field))
  expect(screen.queryByText(COPY.WIDGET_ERROR_TEXT)).toBeNull()
  // Comes within five seconds of the first theft, so the frame is removed. The field gets the
  // focus back this time too.
  steal()
  screen.getByText(COPY.WIDGET_ERROR_TEXT)
  await waitFor(() => expect(document.activeElement).toBe(field))
})

// Each row meets one condition under which the guard lets a frame have the focus: the last pointer
// was on it, the last pointer was a finger, or the focus was on nothing that takes typing.
test.each<[string, (frame: HTMLElement) => void]>([
  ['a mouse that came in before a scroll', (frame) => fireEvent.pointerMove(frame)],
  ['a finger', () => fireEvent.pointerDown(document.body, { pointerType: 'touch' })],
  ['nothing to type in', () => screen.getByRole('checkbox').focus()],
])('a widget keeps the focus that it takes again and again with %s', async (_what, happen) => {
  render(
    <>
      <input />
      <input type="checkbox" />
      {block({})}
    </>,
  )
  const frame = await findFrame()
  // The last pointer is kept for the whole page, so this press clears what an earlier row left
  // behind.
  fireEvent.pointerDown(screen.getByRole('textbox'))
  screen.getByRole('textbox').focus()
  happen(frame)
  // Twice, because a single theft shows no error even where the guard objects.
  for (let press = 0; press < 2; press += 1) {
    frame.focus()
    fireEvent.blur(window)
  }
  expect(screen.queryByText(COPY.WIDGET_ERROR_TEXT)).toBeNull()
})

test('the drawer keeps edits through a refusal, asks before dropping them, and closes with its widget', async () => {
  const actions = { onRemove: vi.fn(), onSaveCode: vi.fn(async () => ({ ok: false, message: 'Refused.' })) }
  const { rerender } = render(block(actions))
  await choose(COPY.WIDGET_OPEN_CODE_LABEL)
  await press(COPY.WIDGET_CODE_EDIT_LABEL)
  await press('CSS', 'tab')
  const write = (value: string) => fireEvent.change(screen.getByLabelText('CSS code'), { target: { value } })

  // The drawer refuses this by itself: the only call of `onSaveCode` found below is the later one.
  write('@import "a.css";')
  await press(COPY.WIDGET_CODE_SAVE_LABEL)
  expect(screen.getByRole('alert').textContent).toContain('@import')
  write('b {}')
  // Saving from another tab shows that the CSS edit outlives the switch, and that all three parts
  // are sent, edited or not.
  await press('HTML', 'tab')
  await press(COPY.WIDGET_CODE_SAVE_LABEL)
  await screen.findByText('Refused.')
  expect(actions.onSaveCode.mock.calls).toEqual([[{ html: SAMPLE_WIDGET.html, css: 'b {}', js: '' }]])

  // The refused edit is still unsaved, so closing asks before it is dropped.
  await press('Close')
  await press(COPY.WIDGET_CODE_DISCARD_CONFIRM_LABEL)
  await choose(COPY.WIDGET_OPEN_CODE_LABEL)
  // The widget goes while its drawer is open, which closes the drawer and tells why in a toast.
  rerender(block({ ...actions, widget: undefined }))
  await screen.findByText(COPY.WIDGET_CODE_GONE_TOAST)
  expect(screen.queryByRole('dialog')).toBeNull()
})
