import { useEffect } from 'react'
import { within } from '../../bridge/time/start-timer'
import { leaveField } from '../shared/focus/leave-field'
import { saveKeptFirst } from '../shared/kept-text/kept-saves'
import type { LeaveGuard } from '../shared/navigation/create-leave-guard'
import { allHandedOver } from '../shared/unsent/unsent-work'
import { reportWindowNow } from './window-report/window-report'

/** An upload that takes longer counts as unsaved. */
const SIGN_OUT_WAIT_MS = 8_000

/** Before a quit, and before the window goes: main asks, and the page answers once it has sent what it can. */
export function useSaveWhenAsked(guard: LeaveGuard) {
  useEffect(() => {
    const { onSaveAsked, pageAnswers, pageSaved } = vemra.app
    const failed = (error: unknown) => console.error('app.page_not_saved', error)
    async function save() {
      // A closed window's page lives on while it holds unsaved text.
      for (const media of document.querySelectorAll<HTMLMediaElement>('audio, video')) media.pause()
      saveField()
      // What can't be saved doesn't hold the rest back.
      await Promise.allSettled([guard.saveFirst(), saveKeptFirst(), allHandedOver()])
      await reportWindowNow()
      await pageSaved()
    }
    const stop = onSaveAsked(() => void save().catch(failed))
    pageAnswers(true).catch(failed)
    return () => {
      stop()
      pageAnswers(false).catch(failed)
    }
  }, [guard])
}

/** Many fields save when they lose the focus. This one gets it back at once, because a closed window can be reopened. */
function saveField() {
  const field = document.activeElement
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
  leaveField(field)
  field.focus({ preventScroll: true })
}

/** Before a sign-out. False when something can't be saved, or isn't in time. */
export async function saveBeforeSignOut(guard: LeaveGuard | null): Promise<boolean> {
  if (guard && !(await guard.saveFirst())) return false
  await saveKeptFirst()
  const sent = allHandedOver().then(vemra.app.allSent)
  return (await within(sent, SIGN_OUT_WAIT_MS)) ?? false
}
