/*
 * Offers a downloaded update as a card, either floating in the corner or standing in the column.
 * Both exported components read the same offer and test the same width in opposite ways, so a
 * given width shows one of them at most. The card then asks the recorder's state whether a call is
 * in the way, and shows either a line about waiting or the restart button. Closing it dismisses
 * that one version and hands the keyboard back to where it was before.
 */
import { type FocusEvent, useLayoutEffect, useRef } from 'react'
import { type ReadyUpdate, updateWaitsFor } from '../../bridge/updates/update-state'
import { Button } from '../shared/controls/button'
import { CloseButton } from '../shared/controls/close-button'
import { holdPresses } from '../shared/controls/hold-presses'
import { cx } from '../shared/cx'
import { FormError } from '../shared/fields/form-error'
import { canTakeKeyboard, keyboardStillIn } from '../shared/focus/restore-focus'
import { useRoomBeside, useRoomTakenBy } from '../shared/layout/use-room-beside'
import { updatesArea } from '../shared/reads/state-areas'
import { useAction } from '../shared/reads/use-action'
import { type RecorderView, useRecorderState, useRemoteState } from '../shared/reads/use-remote-state'
import { RestartProblemMessage, UPDATE_COPY, useRestartToUpdate } from '../shared/updates/restart-to-update'
import { useMediaQuery } from '../shared/web/use-media-query'

const UPDATE_CARD_COPY = {
  label: 'Update',
  ready: (version: string) => `Vemra ${version} is ready.`,
  close: 'Not now',
  closeFailed: "Couldn't close this. Try again.",
}
/**
 * Keyed by what `callInTheWay` returns, so a new reason to wait needs its line here.
 */
const WAIT_COPY = { recording: UPDATE_COPY.waitForCall, call: UPDATE_COPY.waitForOpenCall }

/** The card with its margins, in pixels. */
const CARD_PX = 320
/** Where the page would keep less, the card stands in the column. */
const PAGE_PX = 780

/** Offers a downloaded update in the main window's corner, until the person closes it for that version. */
export function UpdateCard() {
  // The version is the card's key: a newer update mounts a fresh card, without the close error or
  // the remembered focus of the one before.
  const { update, isNarrow } = useOfferedUpdate()
  return update && !isNarrow && <ReadyCard key={update.version} {...update} place="corner" />
}

/** The same in a window that has no room for the card beside its page. */
export function UpdateInColumn() {
  const { update, isNarrow } = useOfferedUpdate()
  return update && isNarrow && <ReadyCard key={update.version} {...update} place="column" />
}

function useOfferedUpdate() {
  const state = useRemoteState(updatesArea)
  // Room that the hidden column gives back, less what the chats already cover of it. It stops at
  // zero, so chats wider than that column don't raise the limit below.
  const freePx = Math.max(0, useRoomTakenBy('hidden-column') - useRoomTakenBy('chats-over-column'))
  // With 300 px of chats, a hidden column of 240 and 100 of it covered, 140 px are free and the
  // limit is 780 + 320 + 300 - 140 = 1260. A window of 1259 px gets the card in the column, one of
  // 1260 px in the corner.
  const isNarrow = useMediaQuery(`(width < ${PAGE_PX + CARD_PX + useRoomTakenBy('chats') - freePx}px)`)
  return { update: state.status === 'ready' && !state.dismissed ? state : null, isNarrow }
}

type ReadyCardProps = Pick<ReadyUpdate, 'version' | 'installFailed'> & { readonly place: 'corner' | 'column' }

function ReadyCard({ version, installFailed, place }: ReadyCardProps) {
  const waitsFor = callInTheWay(useRecorderState())
  const cardRef = useRef<HTMLElement>(null)
  const focusedBefore = useRef<Element | null>(null)
  // The floating card asks for its width beside the page. In the column it is part of the layout
  // and asks for 0, but the hook still has to run on every render.
  useRoomBeside('update', place === 'corner' ? CARD_PX : 0)
  useLayoutEffect(() => holdPresses(cardRef.current), []) // A stray click would restart the app.

  const close = useAction(
    async () => {
      // This comes first: if it rejects, the focus stays where it is and the card shows the error.
      // Afterwards the focus moves only if the keyboard is still in the card, so a person who has
      // gone on elsewhere isn't pulled back.
      await vemra.updates.dismiss(version)
      if (keyboardStillIn(cardRef.current) && canTakeKeyboard(focusedBefore.current)) focusedBefore.current.focus()
    },
    { failed: UPDATE_CARD_COPY.closeFailed, logName: 'updates.dismiss_failed' },
  )

  // Focus events of the buttons bubble up to the card. Moving from one of its buttons to another
  // is skipped, so the ref keeps the last element outside the card. `relatedTarget` is null when
  // the focus came from no element, and then the earlier one is kept too.
  function rememberFocus({ currentTarget, relatedTarget }: FocusEvent) {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) focusedBefore.current = relatedTarget
  }

  return (
    <aside
      ref={cardRef}
      aria-label={UPDATE_CARD_COPY.label}
      onFocus={rememberFocus}
      className={cx(
        'grid gap-3 border border-border bg-elevated',
        place === 'column' && 'mx-2 mb-2 shrink-0 rounded-card p-3',
        // Above the chat bar, whose buttons it would cover.
        place === 'corner' &&
          'fixed end-[calc(var(--chats-beside,0px)+1rem)] bottom-14 z-40 w-72 rounded-menu p-4 shadow-float [app-region:no-drag]',
      )}
    >
      <div className="flex items-start gap-2">
        <p role="status" className="type-strong min-w-0 flex-1 wrap-anywhere">
          {UPDATE_CARD_COPY.ready(version)}
        </p>
        <CloseButton label={UPDATE_CARD_COPY.close} busy={close.busy} onClose={() => close.run()} className="-m-1.5" />
      </div>
      {waitsFor ? (
        <p className="text-muted">{WAIT_COPY[waitsFor]}</p>
      ) : (
        <RestartControls installFailed={installFailed} />
      )}
      {close.error && <FormError>{close.error}</FormError>}
    </aside>
  )
}

/**
 * While the recorder's state is loading or couldn't be read, no call is assumed and the restart is
 * offered.
 */
function callInTheWay(recorder: RecorderView) {
  return recorder.status === 'loading' || recorder.status === 'error' ? null : updateWaitsFor(recorder)
}

/**
 * A component of its own, so that the restart hook is mounted only while no call is in the way.
 */
function RestartControls({ installFailed }: { installFailed: boolean }) {
  const { busy, problem, run } = useRestartToUpdate(installFailed)
  return (
    <>
      <Button size="form" busy={busy} onClick={run}>
        {busy ? UPDATE_COPY.restarting : UPDATE_COPY.restart}
      </Button>
      {problem && <RestartProblemMessage problem={problem} />}
    </>
  )
}
