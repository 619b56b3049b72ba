import type { ReactNode } from 'react'
import { callDisplayTitle } from '../../../../bridge/calls/call-display-title'
import type { CallPageData } from '../../../../bridge/calls/call-record'
import { FormError } from '../../../shared/controls/form-error'
import { cx } from '../../../shared/cx'
import { CallTagReadOnly } from '../../call-tag'
import { BotLiveStatus } from '../bot/bot-live-status'
import { BotPauseNoticeLine, BotStopNotices } from '../bot/bot-notices'
import { BotPauseButton } from '../bot/bot-pause-button'
import { BotStopDialog, ShownStopButton } from '../bot/bot-stop-button'
import type { BotView } from '../bot/shown-bot'
import type { BotPause } from '../bot/use-bot-pause'
import type { BotStop } from '../bot/use-bot-stop'
import { CallTopBar } from '../call-top-bar'
import { DELETE_RECORDING_COPY } from '../delete-recording'
import type { CallDeletions } from '../use-call-deletions'
import { CallClientChip, OpenInFathomLink, ScorecardChip } from './call-chips'
import { CallHeaderFacts } from './call-header-facts'

type CallHeaderProps = {
  readonly call: CallPageData
  readonly back: ReactNode
  /** Null when no notetaker is active in the call. */
  readonly live: BotView | null
  readonly pause: BotPause
  readonly stop: BotStop
  readonly deletions: CallDeletions
}

/** The call's title, facts and actions. */
export function CallHeader({ call, back, live, pause, stop, deletions }: CallHeaderProps) {
  const { dto, scorecardLink } = call
  const deletionMessage = deletions.pageMessages.get(dto.callId)
  return (
    <CallTopBar>
      {back}
      <div className="order-last min-w-0 basis-full @3xl/call-page:order-none @3xl/call-page:flex-1 @3xl/call-page:basis-0">
        <h1
          ref={stop.focusTargets.heading}
          tabIndex={-1}
          dir="auto"
          data-tip-cut
          className="truncate text-left type-page outline-hidden"
        >
          {callDisplayTitle(dto)}
        </h1>
        <div className="flex min-w-0 flex-wrap items-center gap-x-4 gap-y-1">
          <CallHeaderFacts call={dto} />
          {live && (
            <div className="flex min-w-0 items-center gap-2">
              <BotLiveStatus view={live} stop={stop} />
              {pause.mode && <BotPauseButton mode={pause.mode} pause={pause} onFocusLost={stop.focusAfterStop} />}
              {stop.shown && <ShownStopButton stop={stop} />}
            </div>
          )}
        </div>
        {/* Space for the notices is reserved while the controls show, so that the layout doesn't shift. */}
        <div className={cx((pause.mode || stop.shown) && '@3xl/call-page:min-h-[1lh]')}>
          {(live || stop.answered) && <BotStopNotices stop={stop} />}
          <BotPauseNoticeLine notice={pause.notice} />
          <p role="status" className="text-secondary">
            {deletions.deleting.has(dto.callId) && DELETE_RECORDING_COPY.deleting}
          </p>
          {deletionMessage && <FormError>{deletionMessage}</FormError>}
        </div>
      </div>
      <div className="ml-auto flex min-h-7 items-center gap-2">
        <CallClientChip call={dto} />
        <CallTagReadOnly tag={dto.callTag} />
        {scorecardLink && <ScorecardChip link={scorecardLink} />}
        <OpenInFathomLink call={dto} />
      </div>
      <BotStopDialog stop={stop} />
    </CallTopBar>
  )
}
