import { type FocusEvent, useRef } from 'react'
import { updateWaitsFor } from '../../bridge/updates/update-state'
import { Button } from '../shared/controls/button'
import { CloseButton } from '../shared/controls/close-button'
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
const WAIT_COPY = { recording: UPDATE_COPY.waitForCall, call: UPDATE_COPY.waitForOpenCall }

/** The card with its margins, in pixels. */
const CARD_PX = 320
/** Where the page would keep less, the card gives way. The settings offer the update, too. */
const PAGE_PX = 780

/** Offers a downloaded update in the main window's corner, until the person closes it for that version. */
export function UpdateCard() {
  const update = useRemoteState(updatesArea)
  const isNarrow = useMediaQuery(`(width < ${PAGE_PX + CARD_PX + useRoomTakenBy('chats')}px)`)
  if (update.status !== 'ready' || update.dismissed || isNarrow) return null
  return <ReadyCard key={update.version} version={update.version} installFailed={update.installFailed} />
}

function ReadyCard({ version, installFailed }: { version: string; installFailed: boolean }) {
  const waitsFor = callInTheWay(useRecorderState())
  const cardRef = useRef<HTMLElement>(null)
  const focusedBefore = useRef<Element | null>(null)
  useRoomBeside('update', CARD_PX)

  const close = useAction(
    async () => {
      await vemra.updates.dismiss(version)
      if (keyboardStillIn(cardRef.current) && canTakeKeyboard(focusedBefore.current)) focusedBefore.current.focus()
    },
    { failed: UPDATE_CARD_COPY.closeFailed, logName: 'updates.dismiss_failed' },
  )

  function rememberFocus({ currentTarget, relatedTarget }: FocusEvent) {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) focusedBefore.current = relatedTarget
  }

  return (
    // It stands above the chat bar, whose buttons it would cover.
    <aside
      ref={cardRef}
      aria-label={UPDATE_CARD_COPY.label}
      onFocus={rememberFocus}
      className="fixed end-[calc(var(--chats-beside,0px)+1rem)] bottom-14 z-40 grid w-72 gap-3 rounded-menu border border-border bg-elevated p-4 shadow-float [app-region:no-drag]"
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

function callInTheWay(recorder: RecorderView) {
  return recorder.status === 'loading' || recorder.status === 'error' ? null : updateWaitsFor(recorder)
}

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
