/*
 * Shows the two notices that a spot's decisions can raise: an alert with the reason for a refusal,
 * and a question before a dismissal. The alert only prints the message it is given. The question
 * has no open flag: it takes the focus and joins the overlay stack when it mounts, and undoes both
 * when it unmounts, so its owner opens and closes it by rendering it or not.
 */
import { useEffectEvent, useId, useLayoutEffect, useRef } from 'react'
import { restoreFocus } from '../../../../renderer/shared/focus/restore-focus'
import { stackOverlay } from '../../../../renderer/shared/overlays/overlay-stack'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { ACTION_COPY } from './action-copy'

/** Why the last pick was refused. */
export function RefusalNotice({ message, id }: { readonly message: string; readonly id: string }) {
  return (
    <p id={id} role="alert" className="text-destructive type-caption">
      {message}
    </p>
  )
}

type DismissConfirmProps = { readonly onConfirm: () => void; readonly onCancel: () => void }

/** Asks before a spot is dismissed. It is an overlay of its own, so Escape cancels it and closes nothing else. */
export function DismissConfirm({ onConfirm, onCancel }: DismissConfirmProps) {
  const panelRef = useRef<HTMLDivElement>(null)
  const confirmRef = useRef<HTMLButtonElement>(null)
  const questionId = useId()
  // The effect below runs once per mount. Through the effect event, Escape still reaches the
  // latest onCancel without stacking the panel again.
  const cancel = useEffectEvent(onCancel)
  useLayoutEffect(() => {
    const panel = panelRef.current
    if (!panel) return
    // Read before the focus moves. One line later this would be the confirm button itself, which
    // is gone by the time the cleanup wants to give the focus back.
    const opener = document.activeElement
    confirmRef.current?.focus()
    const unstack = stackOverlay({
      panel,
      capturesEscape: true,
      onEscape(event) {
        event.preventDefault()
        cancel()
      },
    })
    return () => {
      unstack()
      restoreFocus(() => (opener instanceof HTMLElement ? opener : null))
    }
  }, [])
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset belongs into a form.
    <div ref={panelRef} role="group" aria-labelledby={questionId} className="grid gap-2 rounded-control bg-subtle p-2">
      <p id={questionId}>{ACTION_COPY.prominentDismissConfirm}</p>
      <div className="flex gap-2">
        <FoundationButton ref={confirmRef} size="sm" tone="destructive" onClick={onConfirm}>
          {ACTION_COPY.prominentDismissConfirmYes}
        </FoundationButton>
        <FoundationButton size="sm" onClick={onCancel}>
          {ACTION_COPY.prominentDismissConfirmCancel}
        </FoundationButton>
      </div>
    </div>
  )
}
