/*
 * Puts a share button on a call's page and opens the share panel in a popover anchored to it. One
 * share state serves both the button's label and the panel, so the label follows the roster even
 * while the panel is closed. Opening sets the state directly, but closing by the trigger or by
 * losing focus goes through the closing helper, which was given the callback that shuts the panel.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { counted } from '../../../bridge/counted'
import { IconButton } from '../../shared/controls/icon-button'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import { Popover } from '../../shared/overlays/popover'
import { useAnchoredPanel } from '../../shared/overlays/use-anchored-panel'
import { CALL_PAGE_COPY } from '../call-page/call-page-copy'
import { focusLeft } from '../focus-left'
import { CallSharePanel } from './call-share-panel'
import { CALL_SHARE_COPY, SHARE_BUTTON_COPY } from './share-copy'
import { useCallShare } from './use-call-share'
import { useShareClosing } from './use-share-closing'
import type { Roster } from './use-share-reads'

type ShareProps = { readonly callId: string; readonly title: string; readonly link: string | null }

/** The share button of a call's page, for the call's owner. */
export function CallHeaderShare({ callsAreaOff, ...props }: ShareProps & { readonly callsAreaOff: boolean }) {
  // With the calls area off, the component with the hooks isn't mounted at all, so no roster is
  // started and the button only gives its reason.
  if (!callsAreaOff) return <ShareButtonWithPanel {...props} />
  return (
    <IconButton label={SHARE_BUTTON_COPY.share} disabledReason={CALL_PAGE_COPY.areaOff}>
      <CallsMockIcon name="share" className="size-4" />
    </IconButton>
  )
}

function ShareButtonWithPanel({ callId, title, link }: ShareProps) {
  const share = useCallShare(callId, { title })
  const [open, setOpen] = useState(false)
  const closing = useShareClosing(share, () => setOpen(false))
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const { panelId, trigger } = useAnchoredPanel({
    open,
    // Don't shorten this to `setOpen(next)`: a close has to pass through the closing helper, which
    // holds the share state.
    onOpenChange: (next) => (next ? setOpen(true) : closing.close()),
    buttonRef,
    panelRef,
  })

  // The roster is started on mount rather than on opening, because the label needs it first. The
  // effect event calls the current `startRoster` without making it a dependency, so a re-render
  // doesn't start it again.
  const startRoster = useEffectEvent(share.startRoster)
  useEffect(() => startRoster(), [])

  // The `onClick` stands after the trigger's props in order to replace theirs, and ignores presses
  // while the share is busy. The tooltip is taken off while the panel is open.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notices the focus leaving the button and its panel.
    <div className="flex" onBlur={(event) => open && focusLeft(event, buttonRef, panelRef) && closing.close()}>
      <IconButton
        ref={buttonRef}
        label={shareButtonLabel(share.roster)}
        {...trigger}
        {...(open && { 'data-tip': undefined })}
        onClick={() => !share.busy && trigger.onClick()}
      >
        <CallsMockIcon name="share" className="size-4" />
      </IconButton>
      {open && (
        <Popover
          id={panelId}
          {...{ panelRef, buttonRef }}
          label={CALL_SHARE_COPY.title}
          align="end"
          className="w-90 max-w-[calc(100vw-0.5rem)]"
        >
          <CallSharePanel {...{ share, closing, link }} />
        </Popover>
      )}
    </div>
  )
}

function shareButtonLabel(roster: Roster): string {
  const { share } = SHARE_BUTTON_COPY
  // Until the roster is ready the label makes no claim about who has the call. Sharing with the
  // whole team wins over the count, so three added people are mentioned only when the team doesn't
  // have it. An empty roster gives the plain label.
  if (roster.status !== 'ready') return share
  if (roster.sharedWithTeam) return `${share}: the whole team has it`
  const count = roster.people.length
  return count === 0 ? share : `${share}: ${counted(count, 'person', 'people')} added`
}
