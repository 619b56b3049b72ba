import { useLayoutEffect } from 'react'
import { FormError } from '../../../shared/fields/form-error'
import { useFocusLost } from './use-bot-focus'
import type { BotPause } from './use-bot-pause'
import type { BotStop } from './use-bot-stop'

/** The result of a stop. The live regions stay mounted while empty, so that the next message is announced. */
export function BotStopNotices({ stop }: { readonly stop: BotStop }) {
  const { notice, focusTargets, focusAfterStop } = stop
  const line = focusTargets.notice
  const message = notice?.tone === 'status' ? notice.text : ''
  useFocusLost(line, focusAfterStop)
  useLayoutEffect(() => {
    if (message === '' && line.current && document.activeElement === line.current) focusAfterStop()
  })
  return (
    <>
      <p ref={line} role="status" tabIndex={-1} className="text-secondary">
        {message}
      </p>
      <p role="alert" className="text-destructive">
        {notice?.tone === 'alert' && notice.text}
      </p>
    </>
  )
}

/** The result of a pause or resume. */
export function BotPauseNoticeLine({ notice }: { readonly notice: BotPause['notice'] }) {
  return (
    <>
      <p role="status" className="text-secondary">
        {notice && notice.tone !== 'error' && <span key={notice.key}>{notice.text}</span>}
      </p>
      {notice?.tone === 'error' && <FormError key={notice.key}>{notice.text}</FormError>}
    </>
  )
}
