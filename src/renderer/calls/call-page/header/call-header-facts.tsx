/*
 * Shows a call's facts as one line with dots between them, and the same facts in its tip. Both
 * come from `callFacts`, which is called twice because the start time is worded differently: by
 * time zone for the tip, by today's date for the line.
 */
import { Fragment, useState } from 'react'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { localTimeZone } from '../../../../bridge/time/local-time'
import { callStartMockText, callStartText } from '../../../shared/dates/call-start-text'
import { useLocalToday } from '../../../shared/dates/local-day'
import { PlatformLogo } from '../../../shared/icons/platform-logo'
import { callFacts, callPlatformLabel } from './call-facts'

/** Where and when a call was, how long it took and who recorded it. */
export function CallHeaderFacts({ call }: { readonly call: CallDetail }) {
  // The function itself is passed, so React calls it once on mount and the zone then stays the
  // same.
  const [timeZone] = useState(localTimeZone)
  const today = useLocalToday()
  // For a generic source `callFacts` already gives the platform as its first fact, so null here
  // keeps it from showing twice.
  const platform = call.meetingSource === 'generic' ? null : callPlatformLabel(call)
  const inFull = [platform, ...callFacts(call, callStartText(call.startedAtISO, timeZone))].filter(Boolean)
  return (
    <p
      data-tip={inFull.join(' · ')}
      className="min-w-0 max-w-max grow basis-full text-secondary @3xl/call-page:basis-56 @3xl/call-page:truncate"
    >
      {platform && <PlatformMark source={call.meetingSource} label={platform} />}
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
    </p>
  )
}

/**
 * The label follows the logo as hidden text, and its trailing space keeps it apart from the first
 * fact.
 */
function PlatformMark({ source, label }: { readonly source: CallDetail['meetingSource']; readonly label: string }) {
  return (
    <>
      <PlatformLogo source={source} className="mr-2 inline size-4 align-text-bottom" />
      <span className="sr-only">{label} </span>
    </>
  )
}
