/*
 * Holds the state behind a picker that puts one call into a playlist. `load` starts a read of the
 * playlists, while `add` and `create` both run inside `send`, which lets one write out at a time.
 * Each write ends in a notice or an error, and its boolean travels back through `send` to the
 * caller. A write whose answer was lost still calls `onChanged`, since it may have been made.
 */
import { useRef, useState } from 'react'
import { PLAYLIST_NAME_MAX_LENGTH } from '../../../bridge/calls/call-limits'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { useRead } from '../../shared/reads/use-read'
import { useTransientState } from '../../shared/use-transient-state'
import { settle, unanswered } from '../../shared/writes/settle'
import { ADD_TO_PLAYLIST_COPY, addedToPlaylist, alreadyInPlaylist, playlistNameProblem } from './playlists-copy'
import { PLAYLIST_NOTICE_MS } from './use-playlist-notice'

export type NamedPlaylist = { readonly id: string; readonly name: string }
export type AddToPlaylist = ReturnType<typeof useAddToPlaylist>
type PlaylistList =
  { readonly status: 'failed' } | { readonly status: 'ready'; readonly playlists: readonly NamedPlaylist[] }

/** Puts a call into a playlist, or into a new one. `add` and `create` resolve to whether the picker is done. */
export function useAddToPlaylist(callId: string, onChanged: () => void) {
  // At 0 the key below is null. The first `read()` makes it 1, and every later one gives a key not
  // used before.
  const [readNumber, setReadNumber] = useState(0)
  const { state: list } = useRead<PlaylistList>({
    key: readNumber || null,
    read: readPlaylists,
    rejected: { status: 'failed' },
    logName: 'playlists.list_failed',
  })
  // A ref changes at once, whereas `busy` changes with the next render, so two quick presses would
  // both find it false.
  const isSending = useRef(false)
  const sayAfterLeaving = useSayAfterLeaving()
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const [notice, setNotice] = useTransientState<{ readonly text: string; readonly key: number }>(PLAYLIST_NOTICE_MS)

  const read = () => setReadNumber((count) => count + 1)
  function succeed(text: string) {
    setNotice((before) => ({ text, key: (before?.key ?? 0) + 1 }))
    return true
  }
  function fail(text: string, playlist: string) {
    setError(text)
    sayAfterLeaving(withSubject(text, playlist))
    return false
  }
  function refuse(logName: string, { status }: { readonly status: string }, playlist: string) {
    console.error(logName, { status })
    return fail(ADD_TO_PLAYLIST_COPY.addFailed, playlist)
  }

  // A call made while another is out resolves to false and sends nothing. `run` has to resolve on
  // failure too, because the flag is freed after the await.
  async function send(run: () => Promise<boolean>) {
    if (isSending.current) return false
    isSending.current = true
    setBusy(true)
    setError(null)
    const isDone = await run()
    isSending.current = false
    setBusy(false)
    return isDone
  }

  async function add({ id, name }: NamedPlaylist) {
    const answer = await settle('playlists.add_call_failed', vemra.playlists.addCall({ playlistId: id, callId }))
    if (answer.status === 'ok') {
      if (answer.added) onChanged()
      return succeed(answer.added ? addedToPlaylist(name) : alreadyInPlaylist(name))
    }
    if (!unanswered(answer)) return refuse('playlists.add_call_refused', answer, name)
    onChanged()
    return fail(ADD_TO_PLAYLIST_COPY.mayNotHaveAdded, name)
  }

  async function create(name: string) {
    const answer = await settle('playlists.create_failed', vemra.playlists.create({ name, callId }))
    if (answer.status === 'invalid-name') {
      // `playlistNameProblem` is asked only about a name that is empty or over the limit. A name
      // of exactly the maximum length counts as well formed, so its refusal gets the general
      // message.
      const isWellFormed = name.length > 0 && name.length <= PLAYLIST_NAME_MAX_LENGTH
      return fail(isWellFormed ? ADD_TO_PLAYLIST_COPY.addFailed : playlistNameProblem(name), name)
    }
    if (answer.status !== 'ok' && !unanswered(answer)) return refuse('playlists.create_refused', answer, name)
    onChanged()
    if (answer.status === 'ok') return succeed(addedToPlaylist(name))
    read() // If the playlist was made after all, the picker then offers it in place of a second one.
    return fail(ADD_TO_PLAYLIST_COPY.mayNotHaveCreated, name)
  }

  return {
    list,
    busy,
    error,
    notice,
    load() {
      setError(null)
      read()
    },
    add: (playlist: NamedPlaylist) => send(() => add(playlist)),
    // Trimmed before anything is sent, so ' Talks ' creates 'Talks' and a blank entry goes out as
    // '', with length 0.
    create: (typed: string) => send(() => create(typed.trim())),
    clearNotice: () => setNotice(null),
  }
}

async function readPlaylists(): Promise<PlaylistList> {
  const answer = await vemra.playlists.list()
  if (answer.status === 'ok') return { status: 'ready', playlists: answer.playlists }
  console.error('playlists.list_refused', { status: answer.status })
  return { status: 'failed' }
}
