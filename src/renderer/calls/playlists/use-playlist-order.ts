import { arrayMove } from '@dnd-kit/sortable'
import { useRef, useState } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import type { PlaylistEntry } from '../../../bridge/calls/playlist'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { useIsMounted } from '../../shared/use-is-mounted'
import { useLatest } from '../../shared/use-latest'
import { settle, unanswered } from '../../shared/writes/settle'
import { PLAYLIST_PAGE_COPY, playlistMoveAnnouncement, playlistRemoveAnnouncement } from './playlists-copy'

type Rows = readonly PlaylistEntry[]
/** `title` is the call's. */
type Change = { readonly title: string } & (
  | { readonly kind: 'move'; readonly itemId: string; readonly itemIds: readonly string[] }
  | { readonly kind: 'remove'; readonly callId: string }
)

export type PlaylistOrderOptions = {
  readonly playlistId: string
  readonly rows: Rows
  /** The number of the read that `rows` came from, and of the newest read that was started. */
  readonly readNumber: number
  readonly latestRead: number
  /** Starts a new read. */
  readonly onSaved: () => void
  readonly onGone: () => void
}

/**
 * A playlist's rows as shown. A change shows at once, one at a time, and is taken back if it fails. When its answer is
 * lost, the next read decides. No read that started before a change replaces the order.
 */
export function usePlaylistOrder(options: PlaylistOrderOptions) {
  const { playlistId, rows, readNumber } = options
  const latest = useLatest(options)
  const [order, setOrder] = useState(rows)
  const [saving, setSaving] = useState(false)
  /** The first read whose rows may replace the order. */
  const [freshFrom, setFreshFrom] = useState(readNumber + 1)
  const [unchecked, setUnchecked] = useState<Change | null>(null)
  const [alert, setAlert] = useState<string | null>(null)
  const [spoken, setSpoken] = useState({ text: '', count: 0 })
  const isSaving = useRef(false)
  const isMounted = useIsMounted()
  const sayAfterLeaving = useSayAfterLeaving()

  const announce = (text: string) => setSpoken(({ count }) => ({ text, count: count + 1 }))
  const withdraw = () => setSpoken(({ count }) => ({ text: '', count }))

  if (!saving && readNumber >= freshFrom) {
    setFreshFrom(readNumber + 1)
    setOrder(rows)
    setUnchecked(null)
    const saved = unchecked && savedAfterAll(unchecked, rows)
    if (saved) {
      setAlert(null)
      announce(saved)
    }
  }

  async function save(change: Change, next: Rows, announcement?: string) {
    if (isSaving.current) return
    isSaving.current = true
    setSaving(true)
    setFreshFrom(options.latestRead + 1)
    setAlert(null)
    setUnchecked(null)
    setOrder(next)
    if (announcement) announce(announcement)
    else withdraw()

    const answer = await send(playlistId, change)
    if (answer.status !== 'ok') sayAfterLeaving(withSubject(failureMessage(change, answer), change.title))
    if (!isMounted.current) return
    isSaving.current = false
    setSaving(false)

    if (answer.status === 'not-found') return latest.current.onGone()
    if (answer.status === 'ok') {
      if (change.kind === 'remove') announce(playlistRemoveAnnouncement(change.title))
    } else {
      setOrder(order)
      withdraw()
      setAlert(failureMessage(change, answer))
      if (unanswered(answer)) setUnchecked(change)
      else if (answer.status !== 'conflict') return
    }
    setFreshFrom(latest.current.latestRead + 1)
    latest.current.onSaved()
  }

  const placeOf = (itemId: string) => order.findIndex((row) => row.itemId === itemId)

  function moveTo(itemId: string, target: number) {
    const [from, to] = [placeOf(itemId), Math.max(0, Math.min(target, order.length - 1))]
    const row = order[from]
    if (!row || to === from) return
    const next = arrayMove([...order], from, to)
    const title = callDisplayTitle(row.call)
    const announcement = playlistMoveAnnouncement(title, to + 1, order.length)
    void save({ kind: 'move', title, itemId, itemIds: next.map((entry) => entry.itemId) }, next, announcement)
  }

  function remove(itemId: string) {
    const place = placeOf(itemId)
    const call = order[place]?.call
    if (call) void save({ kind: 'remove', callId: call.id, title: callDisplayTitle(call) }, order.toSpliced(place, 1))
  }

  // Every other announcement ends in a no-break space, so that the same words are announced twice.
  const announcement = spoken.text && spoken.count % 2 === 0 ? `${spoken.text}\u00a0` : spoken.text
  return { order, saving, checking: unchecked !== null, alert, announcement, placeOf, moveTo, remove, withdraw }
}

function send(playlistId: string, change: Change): Promise<{ readonly status: string }> {
  return change.kind === 'move'
    ? settle('playlists.set_order_failed', vemra.playlists.setOrder({ playlistId, itemIds: change.itemIds }))
    : settle('playlists.remove_call_failed', vemra.playlists.removeCall({ playlistId, callId: change.callId }))
}

function failureMessage({ kind }: Change, answer: { readonly status: string }): string {
  if (unanswered(answer)) return PLAYLIST_PAGE_COPY.mayHaveSaved
  if (answer.status === 'conflict') return PLAYLIST_PAGE_COPY.reorderConflict
  return kind === 'move' ? PLAYLIST_PAGE_COPY.reorderFailed : PLAYLIST_PAGE_COPY.removeFailed
}

/** The announcement of a change whose answer was lost, if the rows of a later read show that it was made. */
function savedAfterAll(change: Change, rows: Rows): string | null {
  if (change.kind === 'remove') {
    return rows.some(({ call }) => call.id === change.callId) ? null : playlistRemoveAnnouncement(change.title)
  }
  const place = change.itemIds.indexOf(change.itemId)
  const moved = rows[place]
  if (!moved || rows.map(({ itemId }) => itemId).join() !== change.itemIds.join()) return null
  return playlistMoveAnnouncement(callDisplayTitle(moved.call), place + 1, rows.length)
}
