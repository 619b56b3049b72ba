/*
 * Tests the clips page against a fake bridge: a test renders the page, answers or fails the
 * requests it made, pushes events, and checks both the screen and what was asked for. A request
 * waits until the test settles it, so answers and events can arrive in an awkward order on
 * purpose. Where a test rerenders the page inside providers, it plays a visit that ends and begins
 * again, or a navigation from elsewhere.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import type { LibraryClip } from '../../bridge/clips/clip'
import { NavigationProvider } from '../shared/navigation/navigation'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { metaOf } from './clip-facts'
import { ClipsPage } from './clips-page'
import { useClipLinkNotes } from './use-clip-link-notes'

/**
 * The date is built from local parts, where month 11 is December, so 2:07 PM on December 30 holds
 * in whatever time zone the tests run.
 */
const CLIP: LibraryClip = {
  id: 'a',
  title: 'Reflectors',
  createdAt: new Date(2023, 11, 30, 14, 7).toISOString(),
  durationMs: null,
  source: null,
  fileMissing: false,
  share: { status: 'not-shared' },
}

/**
 * getByRole throws when no button, or more than one, has the name, so a bare call is already a
 * check.
 */
const button = (name: string) => screen.getByRole('button', { name })

/**
 * Brings the page to the point where its first read has given one clip, with `change` laid over
 * CLIP.
 */
async function showClip(change: Partial<LibraryClip> = {}) {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  render(<ClipsPage />)
  await bridge.answer('clips.library', [{ ...CLIP, ...change }])
  return bridge
}

test.each([
  [new Date(2023, 11, 31), {}, 'Length unknown · Yesterday 2:07 PM'],
  [new Date(2024, 0, 1), { durationMs: 61_900 }, '1:01 · Dec 30, 2023 2:07 PM'],
  [new Date(2023, 11, 30), { source: { kind: 'area', name: null } }, 'Today 2:07 PM · Part of the screen'],
] as const)('the facts line on %s', (today, change, line) => {
  // Date formatting can put a no-break space before PM. Turning each whitespace character into a
  // plain space lets the lines compare equal.
  expect(metaOf({ ...CLIP, ...change }, today).replace(/\s/g, ' ')).toContain(line)
})

test('a failed first read can be retried; later, neither a failure nor an older answer replaces the list', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  render(<ClipsPage />)
  await bridge.fail('clips.library')
  await userEvent.click(button('Try again'))
  fireEvent.focus(window)
  // The read that began last is answered first. The empty list after it belongs to an earlier read
  // and must not win.
  await bridge.answer('clips.library', [CLIP], -1)
  await bridge.answer('clips.library', [])
  fireEvent.focus(window)
  await bridge.fail('clips.library')
  expect(button('Reflectors')).toBeDefined()
})

test('the next visit begins with the last list and the clip that was open, unless a new one was saved since', async () => {
  // The lists below run from newest to oldest, and each of these dates is a day apart from the
  // next: b, then CLIP, then c, then d.
  const older = { ...CLIP, id: 'b', title: 'Panels', createdAt: new Date(2023, 11, 29).toISOString() }
  const newer = { ...CLIP, id: 'c', title: 'Survey', createdAt: new Date(2023, 11, 31).toISOString() }
  const newest = { ...CLIP, id: 'd', title: 'Stage', createdAt: new Date(2024, 0, 1).toISOString() }
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  // Without this target the page would open CLIP, the first in the list. Opening b shows that the
  // choice is remembered, not just the default.
  const target = { target: { area: 'clips', kind: 'clip', clipId: 'b' }, clear() {} } as const
  const visit = (isHere: boolean, pendingTarget: typeof target | null = null) => (
    <KeptPagesProvider userId="maren">
      <NavigationProvider {...{ navigate: () => {}, pendingTarget }}>{isHere && <ClipsPage />}</NavigationProvider>
    </KeptPagesProvider>
  )
  const { rerender } = render(visit(false))
  // Lets the pending getState promise settle before the page appears.
  await act(async () => {})
  rerender(visit(true, target))
  await bridge.answer('clips.library', [CLIP, older], -1)
  // Choosing a workspace must not clear the remembered clip, as clips belong to none.
  await bridge.emit('workspace.onStateChanged', { status: 'ready', chosen: { id: 'w', name: 'Hall' }, options: [] })
  rerender(visit(false))
  rerender(visit(true))
  expect(button('Panels')).toBeDefined() // The open clip's title.
  await bridge.answer('clips.library', [CLIP, older], -1)
  fireEvent.focus(window)
  // c arrives while b is open, so b stays, and c's date becomes the newest one seen during this
  // visit. That is why b still opens on the next visit, although c is first.
  await bridge.answer('clips.library', [newer, CLIP, older], -1)
  expect(button('Panels')).toBeDefined()
  rerender(visit(false))
  rerender(visit(true))
  await bridge.answer('clips.library', [newer, CLIP, older], -1)
  expect(button('Panels')).toBeDefined()
  rerender(visit(false))
  rerender(visit(true))
  // d is from January 1, later than the December 31 remembered with b, so the first clip opens
  // instead.
  await bridge.answer('clips.library', [newest, newer, CLIP, older], -1)
  expect(button('Stage')).toBeDefined()
})

test('only a changed title is sent, and a failure brings the old one back', async () => {
  const bridge = await showClip()
  // Blank text, Escape and the same title with a space after it send nothing. Only the fourth
  // entry is a new title, and it is sent trimmed. Typing replaces the old title as a whole.
  for (const keys of ['  {Enter}', 'Other{Escape}', 'Reflectors {Enter}', ' Panels {Enter}']) {
    await userEvent.click(button('Reflectors'))
    await userEvent.keyboard(keys)
  }
  expect(bridge.requests('clips.rename')).toEqual([['a', 'Panels']])
  // The new title shows, and has the focus, before the bridge has answered.
  expect(document.activeElement).toBe(button('Panels'))
  await bridge.fail('clips.rename')
  await bridge.answer('clips.library', [CLIP])
  expect(screen.getByRole('alert').textContent).toBe('Couldn’t rename the clip.')
  expect(button('Reflectors')).toBeDefined()
})

test('a title can be changed again, and back, while it is being saved', async () => {
  const bridge = await showClip()
  await userEvent.click(button('Reflectors'))
  await userEvent.keyboard('Panels{Enter}')
  await userEvent.click(button('Panels'))
  // End moves the caret behind the title, so that “ 2” is added to it.
  await userEvent.keyboard('{End} 2{Enter}')
  // This answer is for the first rename while the second is still under way, so the page must go
  // on showing “Panels 2”.
  await bridge.answer('clips.rename', { ...CLIP, title: 'Panels' })
  await bridge.answer('clips.library', [{ ...CLIP, title: 'Panels' }])
  await userEvent.click(button('Panels 2'))
  await userEvent.keyboard('Reflectors{Enter}')
  expect(bridge.requests('clips.rename').map(([, title]) => title)).toEqual(['Panels', 'Panels 2', 'Reflectors'])
})

test('Copy link follows its own upload through waiting, a failure and a refusal', async () => {
  const bridge = await showClip()
  const push = (clipId: string, share: LibraryClip['share']) =>
    bridge.emit('clips.onShareChanged', { clipId, share, copied: false })
  // 0.429 is 42.9 percent, which is cut to 42.
  await push('a', { status: 'uploading', progress: 0.429, waiting: 'connection' })
  await push('other', { status: 'failed', message: 'Not this clip' })
  expect(screen.getByRole('progressbar').getAttribute('aria-valuenow')).toBe('42')
  // The button is still there during an upload, but a click on it must not ask for a second one.
  await userEvent.click(button('Copy link'))
  expect(bridge.requests('clips.share')).toEqual([])

  // Cancel vanishes when the upload ends. The focus has to move to the copy button, which by then
  // reads “Try again”.
  button('Cancel').focus()
  await push('a', { status: 'failed', message: 'Too large' })
  expect(document.activeElement).toBe(button('Try again'))
  expect(screen.getByRole('alert').textContent).toBe('Too large')
  await userEvent.click(button('Try again'))
  await bridge.answer('clips.share', { status: 'signed-out' })
  expect(button('Try again').dataset.tip).toBe('Sign in to share clips')
  fireEvent.focus(window)
  // A newer answer that sharing is on lifts the refusal.
  await bridge.answer('clips.sharing', { status: 'on' }, -1)
  expect(button('Try again').getAttribute('aria-disabled')).toBeNull()
})

test('once its clip has left the screen, a link that was copied or failed is told in a note', async () => {
  const bridge = await showClip({ share: { status: 'uploading', progress: 0, waiting: null } })
  renderHook(useClipLinkNotes)
  // Clip a is open on the page and b is not. The note about b names its title, which the event
  // doesn't carry, so a library read is answered as well.
  const tell = async (clipId: string, share: LibraryClip['share'], copied = false) => {
    await bridge.emit('clips.onShareChanged', { clipId, share, copied })
    await bridge.answer('clips.library', [CLIP, { ...CLIP, id: 'b', title: 'Panels' }], -1)
    await bridge.answer('clips.getState', { status: 'idle' })
  }
  await tell('b', { status: 'failed', message: 'Too large' })
  await screen.findByText('“Panels”: Too large')
  await tell('b', { status: 'shared', url: 'link' }, true)
  await screen.findByText('“Panels”: Link copied')
  await bridge.emit('clips.onShareChanged', {
    clipId: 'a',
    share: { status: 'failed', message: 'Gone' },
    copied: false,
  })
  // The open clip's failure appears once, on the page, with no note beside it.
  expect(screen.getAllByText(/Gone/).map(({ textContent }) => textContent)).toEqual(['Gone'])
})

test('an upload that fails before Copy link is answered stays failed', async () => {
  const bridge = await showClip()
  await userEvent.click(button('Copy link'))
  const share = { status: 'failed', message: 'Too large' } as const
  // The failure arrives before the reply to the click. That reply still says uploading at 0 and
  // must not cover the failure.
  await bridge.emit('clips.onShareChanged', { clipId: 'a', share, copied: false })
  await bridge.answer('clips.share', {
    status: 'uploading',
    share: { status: 'uploading', progress: 0, waiting: null },
  })
  expect(screen.getByRole('alert').textContent).toBe('Too large')
})

test('a half-typed title is saved for its own clip when the clip panel opens another one', async () => {
  const bridge = fakeBridge()
  const page = (clipId?: string) => (
    <NavigationProvider
      navigate={() => {}}
      pendingTarget={clipId ? { target: { area: 'clips', kind: 'clip', clipId }, clear() {} } : null}
    >
      <ClipsPage />
    </NavigationProvider>
  )
  const { rerender } = render(page())
  await bridge.answer('clips.library', [CLIP, { ...CLIP, id: 'b', title: 'Panels' }])
  await userEvent.click(screen.getByRole('button', { name: 'Reflectors' }))
  await userEvent.keyboard('Survey')
  // The target moves to b while “Survey” is typed but not entered. The rename must carry a, the id
  // of the clip whose field it was.
  rerender(page('b'))
  expect(bridge.requests('clips.rename')).toEqual([['a', 'Survey']])
})

test('a clip without a file leaves the list without a question', async () => {
  const bridge = await showClip({ fileMissing: true })
  // queryByRole gives null where getByRole would throw, so it can check that something is absent.
  expect(screen.queryByRole('button', { name: /Copy link|Show in/ })).toBeNull()
  await userEvent.click(button('Remove from Clips'))
  expect(bridge.requests('clips.remove')).toEqual([[{ clipId: 'a', fromVemra: false }]])
})

test('a shared one asks first, keeps its link, and stays when its copy can’t be deleted', async () => {
  const bridge = await showClip({ fileMissing: true, share: { status: 'shared', url: 'link' } })
  // Neither sharing being off nor the missing file holds the button back, because the link exists
  // already.
  await bridge.answer('clips.sharing', { status: 'off' })
  expect(button('Copy link').getAttribute('aria-disabled')).toBeNull()
  await userEvent.click(button('Remove from Clips'))
  await userEvent.click(button('Delete clip'))
  expect(bridge.requests('clips.remove')).toEqual([[{ clipId: 'a', fromVemra: true }]])
  await bridge.answer('clips.remove', { status: 'failed-in-vemra', message: 'No connection' })
  expect(screen.getByRole('alert').textContent).toBe('No connection')
})
