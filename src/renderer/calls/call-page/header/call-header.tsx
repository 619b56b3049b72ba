/*
 * Fills the top bar of a loaded call: back button, title with facts and notices, then client, tag,
 * scorecard, share and menu. After a saved client or tag, `onCallChanged` tells the calls area and
 * `onRefresh` reads the call again. The delete state is made here because two places need it: the
 * menu asks and confirms, while the title block shows progress and errors. Pausing and stopping
 * the notetaker are handed in as ready state, and the parts here only show and trigger them.
 */
import { type ReactNode, useState } from 'react'
import { callDisplayTitle } from '../../../../bridge/calls/call-display-title'
import type { CallPageData } from '../../../../bridge/calls/call-record'
import { cx } from '../../../shared/cx'
import { FormError } from '../../../shared/fields/form-error'
import { CallHeaderShare } from '../../sharing/call-header-share'
import { CallTagReadOnly } from '../../tags/call-tag'
import { CallTagMenu } from '../../tags/call-tag-menu'
import { BotLiveStatus } from '../bot/bot-live-status'
import { BotPauseNoticeLine, BotStopNotices } from '../bot/bot-notices'
import { BotPauseButton } from '../bot/bot-pause-button'
import { BotStopDialog, ShownStopButton } from '../bot/bot-stop-button'
import type { BotView } from '../bot/shown-bot'
import type { BotPause } from '../bot/use-bot-pause'
import type { BotStop } from '../bot/use-bot-stop'
import { CallTopBar, CONTROLS_CLASS, TITLE_BLOCK_CLASS } from '../call-top-bar'
import { DELETE_RECORDING_COPY } from '../delete-recording'
import type { CallDeletions } from '../use-call-deletions'
import { CallClientChip, OpenInFathomLink, ScorecardChip } from './call-chips'
import { CallHeaderFacts } from './call-header-facts'
import { CallHeaderMenu } from './call-header-menu'
import { useClientChoice } from './use-client-choice'
import { useDeleteRecording } from './use-delete-recording'

/** What a call's page tells the calls area. */
export type CallPageEvents = {
  /** The call changed in a way that the area's lists show. */
  readonly onCallChanged: () => void
  readonly onManageTags?: () => void
}

type CallHeaderProps = CallPageEvents & {
  readonly call: CallPageData
  readonly back: ReactNode
  /** Null when no notetaker is active in the call. */
  readonly live: BotView | null
  /**
   * Its `mode` decides whether the pause button shows beside the live status. Its notice is passed
   * on even when `live` is null, so a message can outlast the notetaker.
   */
  readonly pause: BotPause
  /**
   * Its `focusTargets.heading` ref sits on the title. The title has a tab index of -1 for that:
   * code can move the focus there, while the Tab key passes it by.
   */
  readonly stop: BotStop
  readonly deletions: CallDeletions
  /** Reads the call again quietly. Resolves to whether that read is on screen. */
  readonly onRefresh: () => Promise<boolean>
}

/** The call's title, facts and actions. */
export function CallHeader(props: CallHeaderProps) {
  const { call, back, live, pause, stop, deletions, onRefresh, onCallChanged } = props
  const { dto, scorecardLink, callsAreaOff } = call
  // The tag control sits among the buttons, but its message belongs with the other notices under
  // the title, so the text is held here, above both. Null takes it away.
  const [tagMessage, setTagMessage] = useState<string | null>(null)
  const title = callDisplayTitle(dto)
  const deletion = useDeleteRecording(dto.callId, title, deletions)
  // The area is told first, without waiting for the read or depending on how it ends. The promise
  // is returned so that the hook can learn whether the new read is on screen. A playlist change,
  // by contrast, only tells the area and doesn't read the call again.
  const client = useClientChoice(dto, () => {
    onCallChanged()
    return onRefresh()
  })
  return (
    <CallTopBar>
      {back}
      <div className={TITLE_BLOCK_CLASS}>
        <h1
          ref={stop.focusTargets.heading}
          tabIndex={-1}
          dir="auto"
          data-tip-cut
          className="truncate text-left type-page outline-hidden"
        >
          {title}
        </h1>
        <div className={cx('flex min-w-0 flex-wrap items-center gap-x-4 gap-y-1', live && 'mt-1')}>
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
          {tagMessage && <FormError>{tagMessage}</FormError>}
          <p role="status" className="text-secondary">
            {deletion.busy && DELETE_RECORDING_COPY.deleting}
          </p>
          {deletion.message && <FormError>{deletion.message}</FormError>}
        </div>
      </div>
      <div className={CONTROLS_CLASS}>
        <CallClientChip {...client.shown} />
        <div className="flex max-w-48 empty:hidden">
          <CallHeaderTag {...props} onMessage={setTagMessage} />
        </div>
        {scorecardLink && <ScorecardChip link={scorecardLink} />}
        <div className="ml-1 flex items-center gap-1">
          <OpenInFathomLink call={dto} />
          {dto.viewerOwnsCall && (
            <CallHeaderShare callId={dto.callId} title={title} callsAreaOff={callsAreaOff} link={call.webLink} />
          )}
          <CallHeaderMenu {...{ dto, callsAreaOff, client, deletion }} onPlaylistsChanged={onCallChanged} />
        </div>
      </div>
      <BotStopDialog stop={stop} />
    </CallTopBar>
  )
}

type CallHeaderTagProps = CallHeaderProps & { readonly onMessage: (text: string | null) => void }

/**
 * The wrapper around this has `empty:hidden`, so it leaves no gap among the controls if nothing is
 * drawn for the tag.
 */
function CallHeaderTag({
  call: { dto, callTags },
  onRefresh,
  onCallChanged,
  onManageTags,
  onMessage,
}: CallHeaderTagProps) {
  // Turns undefined into null, so that a missing tag or source has one form for both the menu and
  // the read-only tag.
  const server = { tag: dto.callTag ?? null, source: dto.callTagSource ?? null }
  // Without a list of tags there is nothing to choose from, so the tag is shown without its menu.
  if (!callTags) return <CallTagReadOnly state={server} />
  return (
    <CallTagMenu
      callId={dto.callId}
      title={callDisplayTitle(dto)}
      read={dto}
      tags={callTags}
      {...{ server, onMessage, onManageTags }}
      onSaved={() => {
        onCallChanged()
        // Same order as for a client; the returned promise tells the menu whether the new read is
        // on screen.
        return onRefresh()
      }}
    />
  )
}
