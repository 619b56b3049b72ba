import { Fragment, useState } from 'react'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { useLocalToday } from '../../../shared/local-day'
import { PlatformLogo } from '../../platform-logo'
import { callFacts, callPlatformLabel } from './call-facts'
import { callStartMockText, callStartText } from './call-start-text'

/** Where and when a call was, how long it took and who recorded it. */
export function CallHeaderFacts({ call }: { readonly call: CallDetail }) {
  const [timeZone] = useState(() => Intl.DateTimeFormat().resolvedOptions().timeZone)
  const today = useLocalToday()
  const platform = call.meetingSource === 'generic' ? null : callPlatformLabel(call)
  const inFull = [platform, ...callFacts(call, callStartText(call.startedAtISO, timeZone))].filter(Boolean)
  return (
    <p data-tip={inFull.join(' · ')} className="flex max-w-max min-w-0 grow basis-56 items-center text-secondary">
      {platform && (
        <>
          <PlatformLogo source={call.meetingSource} className="mr-2 size-4 shrink-0" />
          <span className="sr-only">{platform} </span>
        </>
      )}
      <span className="truncate">
        {callFacts(call, callStartMockText(call.startedAtISO, today)).map((fact, index) => (
          <Fragment key={fact}>
            {index > 0 && (
              <>
                {' '}
                <span aria-hidden className="mx-1 inline-block size-0.75 rounded-full bg-edge align-middle" />{' '}
              </>
            )}
            {fact}
          </Fragment>
        ))}
      </span>
    </p>
  )
}
