import { BellOff } from 'lucide-react'
import { type FocusEvent, useRef } from 'react'
import { OpenNotificationSettings } from '../shared/controls/open-notification-settings'
import { FormError } from '../shared/fields/form-error'
import { canTakeKeyboard, keyboardStillIn } from '../shared/focus/restore-focus'
import { StripIcon } from '../shared/icons/strip-icon'
import { notificationsArea } from '../shared/reads/state-areas'
import { useAction } from '../shared/reads/use-action'
import { useRemoteState } from '../shared/reads/use-remote-state'
import { Notice } from '../shared/states/notice'

const REFUSED_COPY = {
  title: "A meeting reminder couldn't be shown",
  detail: 'Your system is blocking notifications from Vemra. Allow them to be reminded before your meetings.',
  closeFailed: "Couldn't close this notice. Try again.",
}

/** Shown above every area after the system has refused a meeting reminder. */
export function ReminderRefusedNotice() {
  const state = useRemoteState(notificationsArea)
  const isRefused = state.status === 'ready' && state.reminderRefused
  return (
    <>
      {/* Always mounted: screen readers only announce changes inside an existing live region. */}
      <p aria-live="polite" className="sr-only">
        {isRefused && `${REFUSED_COPY.title}. ${REFUSED_COPY.detail}`}
      </p>
      {isRefused && <RefusedNotice canOpenSettings={state.canOpenSettings} />}
    </>
  )
}

function RefusedNotice({ canOpenSettings }: { canOpenSettings: boolean }) {
  const cameFrom = useRef<Element | null>(null)
  const regionRef = useRef<HTMLElement>(null)
  const close = useAction(
    async () => {
      await vemra.notifications.dismissRefused()
      if (!keyboardStillIn(regionRef.current)) return
      const currentArea = document.querySelector<HTMLElement>('[data-area][aria-current]')
      const next = canTakeKeyboard(cameFrom.current) ? cameFrom.current : currentArea
      next?.focus()
    },
    { failed: REFUSED_COPY.closeFailed, logName: 'notifications.dismiss_refused_failed' },
  )
  function noteEntry({ currentTarget, relatedTarget }: FocusEvent) {
    if (!currentTarget.contains(relatedTarget)) cameFrom.current = relatedTarget
  }

  return (
    <section
      ref={regionRef}
      aria-label={REFUSED_COPY.title}
      onFocus={noteEntry}
      className="window-drag shrink-0 pt-3 pr-[max(2rem,var(--window-controls)+0.5rem)] pl-4 *:[app-region:no-drag] sm:pl-8"
    >
      <Notice
        tone="amber"
        icon={<StripIcon icon={BellOff} />}
        title={REFUSED_COPY.title}
        body={close.error && <FormError>{close.error}</FormError>}
        actions={canOpenSettings && <OpenNotificationSettings />}
        onClose={() => close.run()}
      >
        {REFUSED_COPY.detail}
      </Notice>
    </section>
  )
}
