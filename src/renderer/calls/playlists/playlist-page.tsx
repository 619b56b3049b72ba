/*
 * Reads one playlist and shows it with a back button, its name and its calls, which
 * PlaylistPageList renders. useHeldRead supplies both an answer and a held read: the answer's
 * status decides on leaving and on the failure message, while the name and the rows come from the
 * held read. The list reports back through onSaved, which reads again, and through onSavingChange,
 * which disables the back button. The page can stay mounted while hidden, and it reads again on
 * its return.
 */
import { type Ref, useEffect, useEffectEvent, useRef, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { FailedState } from '../../shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CallTopBar } from '../call-page/call-top-bar'
import { useKeptScroll } from '../library/list/use-kept-scroll'
import { CallShareHost } from '../sharing/call-share-host'
import { useHeldRead } from '../use-held-read'
import { PlaylistPageList } from './playlist-page-list'
import { PLAYLIST_PAGE_COPY } from './playlists-copy'

type PlaylistPageProps = {
  readonly rootRef: Ref<HTMLDivElement>
  readonly playlistId: string
  /** Shown until the playlist has been read. */
  readonly name: string
  /** A call's page covers it. */
  readonly hidden: boolean
  /** Incremented whenever a call has changed. */
  readonly callChanges: number
  readonly onBack: () => void
  /**
   * Called when a read says not-found, and also handed to the list.
   */
  readonly onGone: () => void
  readonly onOpenCall: (callId: string) => void
  readonly onCallChanged: () => void
}

/** One playlist, as a page of the calls area. Give it the playlist's id as its key. */
export function PlaylistPage(props: PlaylistPageProps) {
  const { rootRef, playlistId, name, hidden, callChanges, onBack, onGone, onOpenCall, onCallChanged } = props
  const { answer, held, latestRead, reload } = useHeldRead('playlists.get_failed', () =>
    vemra.playlists.get(playlistId),
  )
  const [saving, setSaving] = useState(false)
  const scrollRef = useKeptScroll(hidden)
  const backRef = useRef<HTMLButtonElement>(null)
  usePlaylistRereadsAfterCallPage(reload, hidden, callChanges)

  const isGone = answer.status === 'not-found'
  // A status other than ok, loading and not-found counts as a failure and offers a retry.
  const readFailed = !isGone && answer.status !== 'ok' && answer.status !== 'loading'
  // An effect event, so a new onGone function from the owner doesn't run the effect again; that
  // depends on isGone alone.
  const leave = useEffectEvent(onGone)
  useEffect(() => {
    if (isGone) leave()
  }, [isGone])

  function retry() {
    backRef.current?.focus() // The pressed button is about to unmount.
    reload()
  }

  // The failure and the held rows are separate conditions, so a failed reread can show its message
  // above rows that are still held. The skeleton needs both to be absent.
  return (
    <div ref={rootRef} hidden={hidden} data-share-root className="@container/call-page flex min-h-0 flex-1 flex-col">
      <CallTopBar>
        <div className="-ml-3 flex h-7 items-center">
          <Button
            ref={backRef}
            autoFocus
            variant="quiet"
            size="bar"
            aria-label={PLAYLIST_PAGE_COPY.backLabel}
            disabled={saving}
            onClick={onBack}
          >
            <CallsMockIcon name="back" className="size-4" />
            {PLAYLIST_PAGE_COPY.back}
          </Button>
        </div>
        <h1 dir="auto" data-tip-cut className="min-w-0 flex-1 truncate text-left type-page outline-hidden">
          {held?.answer.playlist.name ?? name}
        </h1>
      </CallTopBar>
      <div ref={scrollRef} className="relative min-h-0 flex-1 overflow-y-auto px-4 pt-4 pb-8 sm:px-8">
        {readFailed && <FailedState onRetry={retry}>{PLAYLIST_PAGE_COPY.failed}</FailedState>}
        {!held && !readFailed && (
          <div className="grid max-w-200 gap-3 px-9">
            <SkeletonStatus>{PLAYLIST_PAGE_COPY.loading}</SkeletonStatus>
            <Bone className="h-25" />
            <Bone className="h-25" />
          </div>
        )}
        {held && (
          <CallShareHost onCallChanged={onCallChanged}>
            <PlaylistPageList
              {...{ playlistId, latestRead, onGone, onOpenCall }}
              rows={held.answer.playlist.rows}
              readNumber={held.readNumber}
              onSaved={reload}
              onSavingChange={setSaving}
            />
          </CallShareHost>
        )}
      </div>
    </div>
  )
}

/** Reads again when the page comes back into sight, and when a call changes while it is in sight. */
function usePlaylistRereadsAfterCallPage(reload: () => void, hidden: boolean, callChanges: number) {
  // Starts with the current values, so the first run asks for no read.
  const seen = useRef({ hidden, callChanges })
  const reread = useEffectEvent(reload)
  useEffect(() => {
    // If callChanges goes from 4 to 5 while the page is hidden, nothing is read then, and seen
    // takes the 5. The change isn't missed, because coming back into sight is a reason to read by
    // itself.
    if (!hidden && (seen.current.hidden || seen.current.callChanges !== callChanges)) reread()
    seen.current = { hidden, callChanges }
  }, [hidden, callChanges])
}
