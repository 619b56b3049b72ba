/*
 * Shows the playlists as a grid of cards and runs the changes made to them. A card's menu or the
 * new-playlist tile calls open, which mounts the dialog. Its answer comes back through onOutcome,
 * which closes the dialog, hands over the notice and asks for a new read, each as the outcome
 * says. A return from a playlist's page also leads to a notice and a read, through welcomeBack.
 * Focus is looked after along the way, because a read can remove the element that holds it.
 */
import { ListMusic, Pencil, Trash2 } from 'lucide-react'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { PlaylistSummary } from '../../../bridge/calls/playlist'
import { cx } from '../../shared/cx'
import { canTakeKeyboard, keyboardStillIn } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { StripIcon } from '../../shared/icons/strip-icon'
import { ActionsMenu } from '../../shared/overlays/actions-menu'
import { EmptyState } from '../../shared/states/empty-state'
import { FailedState } from '../../shared/states/failed-state'
import { ReviewMessageLine } from '../../shared/states/review-message-line'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CallSourceIcon } from '../library/items/call-signs'
import { type PlaylistChange, PlaylistDialog, type PlaylistOutcome } from './playlist-dialog'
import { PLAYLISTS_COPY, playlistMenuLabel, playlistMetaLine } from './playlists-copy'
import { usePlaylistNotice } from './use-playlist-notice'
import { usePlaylists } from './use-playlists'

/**
 * Shared with the skeleton, so the placeholders stand in the same columns as the cards.
 */
const GRID_CLASS = 'grid grid-cols-1 gap-4 sm:grid-cols-2 lg:grid-cols-3 xl:grid-cols-4'
const COVER_SOURCES = 3

/** A return from a playlist's page. Each return is a new record. */
export type CameBack = { readonly playlistGone: boolean }

type PlaylistsPanelProps = {
  /** The library's counts may have changed. */
  readonly onChanged: () => void
  /** The platform has no playlists for this person. */
  readonly onHidden: () => void
  readonly onOpenPlaylist: (playlist: PlaylistSummary) => void
  /**
   * Compared by identity, so a return needs a new object even if its contents are the same.
   */
  readonly cameBack: CameBack | null
}

/** The playlists tab. It never changes its list by itself: every change shows through a new read. */
export function PlaylistsPanel({ onChanged, onHidden, onOpenPlaylist, cameBack }: PlaylistsPanelProps) {
  const { view, reload, reading, readsLanded } = usePlaylists()
  // hidden counts as a failure here, so a message and a retry show until the owner acts on
  // onHidden.
  const readFailed = view.status === 'failed' || view.status === 'hidden'
  const notice = usePlaylistNotice({ readsLanded, reading, readFailed })
  // Null means no dialog. Going through null unmounts the dialog, which resets its name and
  // errors.
  const [change, setChange] = useState<PlaylistChange | null>(null)
  const rootRef = useRef<HTMLDivElement>(null)
  const tileRef = useRef<HTMLButtonElement>(null)
  // The tile exists only while the view is ready; otherwise the root takes the focus.
  const focusTile = () => (tileRef.current ?? rootRef.current)?.focus()

  const hide = useEffectEvent(onHidden)
  useEffect(() => {
    if (view.status === 'hidden') hide()
  }, [view.status])

  // Starts with the current record, so one that is already there at mount triggers nothing.
  const seenCameBack = useRef(cameBack)
  const welcomeBack = useEffectEvent(({ playlistGone }: CameBack) => {
    // An ordinary return passes no text but still reads again, since the playlist may have changed
    // on its page. onChanged is called only when the playlist is gone.
    notice.show({ notice: playlistGone ? PLAYLISTS_COPY.deletedElsewhere : undefined, reread: true })
    reload()
    if (playlistGone) onChanged()
  })
  useEffect(() => {
    if (cameBack && cameBack !== seenCameBack.current) welcomeBack(cameBack)
    seenCameBack.current = cameBack
  }, [cameBack])

  // A read can take away the focused card, or the whole grid.
  const hadFocus = useRef(false)
  // Acts only if the focus was last noted inside and no dialog is open. As an effect event it
  // reads the current change, although the effect below depends on reading alone.
  const keepFocus = useEffectEvent(() => hadFocus.current && !change && keyboardStillIn() && focusTile())
  useLayoutEffect(() => {
    if (!reading) keepFocus()
  }, [reading])

  // Uses the root and not the tile, because the tile isn't rendered while the view has failed.
  function retry() {
    rootRef.current?.focus() // The pressed button is about to unmount.
    reload()
  }

  function open(next: PlaylistChange) {
    // Clears the text of the previous change, so that it doesn't stand behind the new dialog.
    notice.clear()
    setChange(next)
  }

  // A success closes the dialog and rereads. An invalid name does neither and leaves the message
  // to the dialog. A rename without an answer stays open while the list behind it is read again.
  function onOutcome(outcome: PlaylistOutcome) {
    if (outcome.close) {
      setChange(null)
      notice.show(outcome)
    }
    if (!outcome.reread) return
    reload()
    onChanged()
  }

  // The cards stay up, dimmed, while a read is pending. When the dialog closes, the focus goes
  // back to the opener if that can take it, and otherwise through focusTile.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notes whether the focus is inside.
    <div
      ref={rootRef}
      tabIndex={-1}
      onFocus={() => (hadFocus.current = true)}
      onBlur={() => (hadFocus.current = false)}
      className="grid grid-cols-1 gap-4 py-6 outline-hidden"
    >
      <ReviewMessageLine message={notice.text ? { text: notice.text, tone: 'info' } : null} />
      {view.status === 'needs-workspace' && <p className="text-secondary">{PLAYLISTS_COPY.needsWorkspace}</p>}
      {view.status === 'loading' && <PlaylistsSkeleton />}
      {readFailed && <FailedState onRetry={retry}>{PLAYLISTS_COPY.failed}</FailedState>}
      {view.status === 'ready' && (
        <>
          <SkeletonStatus>{view.pending ? PLAYLISTS_COPY.loading : ''}</SkeletonStatus>
          <ul
            aria-label={PLAYLISTS_COPY.gridLabel}
            aria-busy={view.pending}
            className={cx(GRID_CLASS, 'transition-opacity duration-150', view.pending && 'opacity-60')}
          >
            <li className="grid">
              <button
                ref={tileRef}
                type="button"
                onClick={() => open({ kind: 'create' })}
                className="grid min-h-32 content-center justify-items-center gap-2 rounded-card border border-edge border-dashed text-secondary transition-colors duration-80 type-strong hover:bg-hover hover:text-primary"
              >
                <CallsMockIcon name="plus" className="size-5" />
                {PLAYLISTS_COPY.newPlaylist}
              </button>
            </li>
            {view.playlists.map((playlist) => (
              <PlaylistCard key={playlist.id} playlist={playlist} onOpen={onOpenPlaylist} onChange={open} />
            ))}
          </ul>
          {view.playlists.length === 0 && <PlaylistsEmptyState />}
        </>
      )}
      {change && (
        <PlaylistDialog
          change={change}
          onOutcome={onOutcome}
          onCancel={() => setChange(null)}
          returnFocus={(opener) => (canTakeKeyboard(opener) ? opener.focus() : focusTile())}
        />
      )}
    </div>
  )
}

/** Its heading can take the focus when the last row goes. */
export function PlaylistsEmptyState({ title = PLAYLISTS_COPY.emptyTitle, body = PLAYLISTS_COPY.emptyBody }) {
  // The list on a playlist's page uses this too, with its own texts. A tabIndex of -1 lets code
  // focus the heading, and focusRowControl finds it by data-empty-heading.
  const heading = (
    <span data-empty-heading tabIndex={-1} className="outline-hidden">
      {title}
    </span>
  )
  return <EmptyState icon={<StripIcon icon={ListMusic} />} title={heading} description={body} />
}

/** Focuses the card of the playlist that the person came back from, or the selected tab if it is gone. */
export function focusPlaylistCard(root: HTMLElement, playlistId: string, isGone: boolean) {
  // PlaylistCard sets the two attributes on its list item and its name button. The root has to
  // contain the tabs as well as the grid.
  const card = root.querySelector<HTMLElement>(`[data-playlist-id="${CSS.escape(playlistId)}"] [data-open-playlist]`)
  // Also takes the focus if the card isn't found, even though the playlist isn't gone.
  const tab = root.querySelector<HTMLElement>('[role="tab"][aria-selected="true"]')
  ;((!isGone && card) || tab)?.focus({ preventScroll: true })
}

type PlaylistCardProps = {
  readonly playlist: PlaylistSummary
  readonly onOpen: (playlist: PlaylistSummary) => void
  readonly onChange: (change: PlaylistChange) => void
}

function PlaylistCard({ playlist, onOpen, onChange }: PlaylistCardProps) {
  // The cover shows icons for the first three sources, so five sources give three icons. The
  // source is also the key, so it has to be unique within a playlist.
  const { id, name, callCount, totalDurationMs, sources } = playlist
  // The name button's after element covers the whole list item, so a click on the cover opens the
  // playlist too. The menu's wrapper is positioned and comes later, which puts it above that
  // layer; without it, clicks on the menu button would open the playlist.
  return (
    <li
      data-playlist-id={id}
      className="relative rounded-card border border-border bg-surface outline-offset-2 transition-colors duration-80 hover:border-edge has-[[data-open-playlist]:focus-visible]:outline-2 has-[[data-open-playlist]:focus-visible]:outline-accent"
    >
      <div className="relative grid aspect-video place-items-center rounded-t-[7px] bg-subtle text-muted">
        <div className="absolute top-2 left-2 flex gap-1">
          {sources.slice(0, COVER_SOURCES).map((source) => (
            <span key={source} className="grid size-6 place-items-center rounded-control bg-surface">
              <CallSourceIcon source={source} />
            </span>
          ))}
        </div>
        <span
          aria-hidden
          className="absolute top-2 right-2 rounded-tick bg-slab px-1.5 py-0.5 text-on-slab tabular-nums type-caption"
        >
          {callCount}
        </span>
        {callCount === 0 ? PLAYLISTS_COPY.emptyCover : <StripIcon icon={ListMusic} className="size-8" />}
      </div>
      <div className="flex items-center gap-1 py-2.5 pr-1.5 pl-3">
        <div className="grid min-w-0 flex-1 grid-cols-1 gap-1">
          <h2 className="flex type-strong">
            <button
              type="button"
              data-open-playlist
              dir="auto"
              data-tip-cut
              onClick={() => onOpen(playlist)}
              className="min-w-0 truncate text-start outline-hidden after:absolute after:inset-0"
            >
              {name}
            </button>
          </h2>
          <p className="text-muted type-caption">{playlistMetaLine(callCount, totalDurationMs)}</p>
        </div>
        <div className="relative flex">
          <ActionsMenu
            label={playlistMenuLabel(name)}
            icon={<CallIcon name="more" className="size-4" />}
            items={[
              {
                label: PLAYLISTS_COPY.rename,
                icon: <StripIcon icon={Pencil} />,
                // The whole playlist travels along: the dialog needs its name to fill the field
                // and its id to send.
                onSelect: () => onChange({ kind: 'rename', playlist }),
              },
              {
                label: PLAYLISTS_COPY.delete,
                icon: <StripIcon icon={Trash2} />,
                tone: 'danger',
                ruleAbove: true,
                onSelect: () => onChange({ kind: 'delete', playlist }),
              },
            ]}
          />
        </div>
      </div>
    </li>
  )
}

/**
 * Stands in while there are no cards to show; a read with the view still ready dims the cards
 * instead.
 */
function PlaylistsSkeleton() {
  return (
    <div className={GRID_CLASS}>
      <SkeletonStatus>{PLAYLISTS_COPY.loading}</SkeletonStatus>
      {['first', 'second', 'third'].map((key) => (
        <Bone key={key} className="aspect-5/4" />
      ))}
    </div>
  )
}
