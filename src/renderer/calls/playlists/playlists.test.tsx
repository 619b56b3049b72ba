/*
 * Renders the playlist page, the playlists panel and the picker in turn, acts on them as a user
 * would and checks what is shown, sent and focused. The first two tests run on a fake bridge: a
 * click leaves a request open, and the test then chooses its answer, so the state in between can
 * be checked too. The picker's test needs no bridge, as it passes the state in as a plain object.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { CallListItem } from '../../../bridge/calls/call-list'
import { AddToPlaylistPicker } from './add-to-playlist-picker'
import { PlaylistPage } from './playlist-page'
import { PlaylistsPanel } from './playlists-panel'

const SUMMARY = { id: 'talks', name: 'Talks', callCount: 0, totalDurationMs: 0, sources: [] }
const CALL: Omit<CallListItem, 'id' | 'title'> = {
  startedAtISO: null,
  scheduledStartISO: null,
  meetingSource: 'meet',
  durationMs: null,
  thumbnailUrl: null,
  isAudioOnly: false,
  peopleTotal: 0,
  recorderName: null,
  capturedRecently: false,
  viewerOwnsCall: false,
  provider: null,
  sections: { actionItems: 'succeeded', decisions: 'succeeded' },
  actionItemCount: 0,
  decisionCount: 0,
}
const ignore = () => {}
const button = (name: string) => screen.getByRole('button', { name })

/** Each letter is a call. */
function playlistOf(letters: string) {
  // One letter serves as item id, call id and title, so 'CA' gives two rows whose ids join back to
  // 'CA'.
  const rows = [...letters].map((id) => ({ itemId: id, call: { ...CALL, id, title: id } }))
  return { status: 'ok', playlist: { ...SUMMARY, rows } } as const
}

test('a move that conflicts is taken back for the stored order, and the focus is never lost', async () => {
  vi.stubGlobal('CSS', { escape: String })
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  const bridge = fakeBridge()
  const events = { onBack: ignore, onGone: ignore, onOpenCall: ignore, onCallChanged: ignore }
  render(<PlaylistPage rootRef={null} playlistId="talks" name="Talks" hidden={false} callChanges={0} {...events} />)
  await bridge.answer('playlists.get', playlistOf('ABC'), -1)
  const order = () =>
    screen
      .getAllByRole('listitem')
      .map(({ dataset }) => dataset.itemId)
      .join('')

  button('Move down: A').focus()
  fireEvent.click(button('Move down: A'))
  // The first move is still unanswered here, so this click must be dropped. If it were taken, B
  // would move below A again and the order would read ABC, with a second request sent.
  fireEvent.click(button('Move down: B'))
  expect(order()).toBe('BAC')
  expect(document.activeElement?.matches('body, :disabled')).toBe(false)
  expect(bridge.requests('playlists.setOrder')).toHaveLength(1)

  await bridge.answer('playlists.setOrder', { status: 'conflict' })
  expect(order()).toBe('ABC')
  expect(document.activeElement).toBe(button('Move down: A'))
  // A conflict also starts a new read, and its rows replace the order that was put back. The alert
  // stays, because only a change whose answer was lost can be confirmed by a later read.
  await bridge.answer('playlists.get', playlistOf('CA'), -1)
  expect(order()).toBe('CA')
  screen.getByRole('alert')
})

test('a refused name stays in the rename dialog, and a retry of the list keeps the focus', async () => {
  const bridge = fakeBridge()
  render(<PlaylistsPanel cameBack={null} onChanged={ignore} onHidden={ignore} onOpenPlaylist={ignore} />)
  await bridge.answer('playlists.list', { status: 'unavailable', retryAfterMs: null }, -1)
  // `fireEvent.click` doesn't move the focus as a real click would, so the button is focused by
  // hand first.
  button('Try again').focus()
  fireEvent.click(button('Try again'))
  expect(document.activeElement).not.toBe(document.body)
  await bridge.answer('playlists.list', { status: 'ok', playlists: [SUMMARY] }, -1)

  fireEvent.click(button('Actions for Talks'))
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Rename' }))
  fireEvent.change(await screen.findByRole('textbox', { name: 'Name' }), { target: { value: ' ' } })
  fireEvent.click(button('Save name'))
  await bridge.answer('playlists.rename', { status: 'invalid-name' })
  screen.getByText('Give the playlist a name.')
  expect(bridge.requests('playlists.rename')).toEqual([[{ playlistId: 'talks', name: ' ' }]])
})

test('Enter that ends an input method’s word creates no playlist', () => {
  Element.prototype.scrollIntoView ??= async () => {}
  const create = vi.fn(async () => false)
  const idle = { busy: false, error: null, notice: null, load: ignore, clearNotice: ignore, add: async () => false }
  // The list is ready but empty, so Enter has no playlist to pick and can only create one.
  render(<AddToPlaylistPicker state={{ ...idle, list: { status: 'ready', playlists: [] }, create }} onDone={ignore} />)
  const field = screen.getByRole('combobox')
  fireEvent.change(field, { target: { value: 'かい' } })
  fireEvent.keyDown(field, { key: 'Enter', isComposing: true })
  expect(create).not.toHaveBeenCalled()
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(create).toHaveBeenCalledWith('かい')
})
