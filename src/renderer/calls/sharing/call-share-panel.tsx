/*
 * Lays out the sharing panel: the team switch, the roster, the search for people to add, the
 * outcome of the last change and a button that copies the call's link. The lists, changes and
 * messages come in through `share`, and closing through `closing`; only focus tracking and the
 * copy outcome are kept here. Mounting starts the reads and parks the focus on the close button,
 * and the focus moves on once the roster has settled. Controls that depend on the roster are
 * rendered only while it is ready.
 */
import { type RefObject, useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { errorName } from '../../../bridge/error-name'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { FormError } from '../../shared/fields/form-error'
import { Switch } from '../../shared/fields/switch'
import { tabStopsIn } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import { type PanelMessage, ReviewMessageLine } from '../../shared/states/review-message-line'
import { writeToClipboard } from '../../shared/write-to-clipboard'
import { CallShareAdd, CallShareRoster } from './call-share-people'
import { CALL_SHARE_COPY } from './share-copy'
import type { CallShare } from './use-call-share'
import type { ShareClosing } from './use-share-closing'

type CallSharePanelProps = {
  readonly share: CallShare
  readonly closing: ShareClosing
  readonly titleId?: string
  /** The call's page on the web, to copy. */
  readonly link?: string | null
}

/** Who may see a call: the content of the header's popover and of the lists' dialog. */
export function CallSharePanel({ share, closing, titleId, link }: CallSharePanelProps) {
  // `gone` takes the roster section's place only when no ready roster is held. With a ready one
  // the rows stay, and the message line tells of the failure.
  const { roster, gone } = share
  const panelRef = useRef<HTMLDivElement>(null)
  const searchRef = useRef<HTMLInputElement>(null)
  const { closeRef, waitForAccess } = useFirstFocus(share, panelRef)

  // The focus has to move first: the reload sets the roster to loading, which removes the Retry
  // button that was pressed and would drop the focus with it.
  function retryRoster() {
    waitForAccess()
    share.reloadRoster()
  }

  return (
    <div ref={panelRef} {...closing.panelProps} className="flex flex-col gap-4 p-4">
      <div className="-my-1 -mr-2 flex items-center gap-2">
        <h2 id={titleId} className="min-w-0 flex-1 truncate type-title">
          {CALL_SHARE_COPY.title}
        </h2>
        <IconButton
          ref={closeRef}
          data-no-initial-focus
          label={CALL_SHARE_COPY.close}
          disabledReason={share.busy ? CALL_SHARE_COPY.closesWhenSaved : null}
          onClick={closing.close}
        >
          <CallIcon name="x" className="size-4" />
        </IconButton>
      </div>
      {roster.status === 'ready' && <ShareTeamSwitch share={share} isOn={share.wantedTeam ?? roster.sharedWithTeam} />}
      {gone && roster.status !== 'ready' ? (
        <FormError>{gone}</FormError>
      ) : (
        <CallShareRoster share={share} searchRef={searchRef} onRetry={retryRoster} />
      )}
      {roster.status === 'ready' && <CallShareAdd share={share} searchRef={searchRef} />}
      <ShareLines share={share} isClosePending={closing.isPending} />
      {link && <CallShareCopyLink link={link} />}
    </div>
  )
}

/** Starts the reads. The focus waits on the close button until the roster is in, then moves to the first control. */
function useFirstFocus(share: CallShare, panelRef: RefObject<HTMLElement | null>) {
  const { status } = share.roster
  const closeRef = useRef<HTMLButtonElement>(null)
  // True from opening or a retry until the first settled roster is handled, so that later status
  // changes don't move the focus again.
  const isWaiting = useRef(false)
  // A panel can mount with a roster that failed earlier. That old failure must not use up the
  // wait, so it is ignored until the new read has set the status to loading.
  const failedAtOpening = useRef(status === 'failed')

  function waitForAccess() {
    closeRef.current?.focus()
    isWaiting.current = true
  }
  const open = useEffectEvent(() => {
    share.start()
    waitForAccess()
  })
  // Declared before the status effect, as effects run in order: with a roster that is ready at
  // mount, `isWaiting` is already set when the next effect looks at it.
  useEffect(() => open(), [])

  useEffect(() => {
    if (status === 'loading') failedAtOpening.current = false
    if (!isWaiting.current || status === 'loading' || failedAtOpening.current || !panelRef.current) return
    isWaiting.current = false
    // Somebody who has moved on from the close button during the wait keeps their place.
    if (document.activeElement !== closeRef.current) return
    // The close and copy buttons carry the attribute and are passed over. If nothing else can take
    // the focus, it stays on the close button.
    tabStopsIn(panelRef.current)
      .find((control) => !control.hasAttribute('data-no-initial-focus'))
      ?.focus()
  }, [status, panelRef])

  return { closeRef, waitForAccess }
}

/**
 * `isOn` is the wanted value while a team change is being saved, and the roster's value otherwise.
 * With a roster at false, switching on shows true at once; if the save fails, `wantedTeam` is null
 * again and the switch falls back to false.
 */
function ShareTeamSwitch({ share, isOn }: { readonly share: CallShare; readonly isOn: boolean }) {
  const id = useId()
  return (
    <div className="flex items-start gap-4">
      <div className="min-w-0 flex-1">
        <label htmlFor={id} className="type-strong">
          {CALL_SHARE_COPY.teamLabel}
        </label>
        <p id={`${id}-line`} className="text-muted type-caption">
          {isOn ? CALL_SHARE_COPY.teamOn : CALL_SHARE_COPY.teamOff}
          {share.waitReason && <span className="sr-only"> {share.waitReason}</span>}
        </p>
      </div>
      <Switch
        id={id}
        checked={isOn}
        describedBy={`${id}-line`}
        disabledReason={share.waitReason}
        onChange={share.setSharedWithTeam}
      />
    </div>
  )
}

/**
 * Both status regions stay mounted when empty, because screen readers announce text that is put
 * into an existing region more dependably than a region that arrives with its text. A new key
 * remounts the error or the heard text, so the same words count as new.
 */
function ShareLines({ share: { line, heard }, isClosePending }: { share: CallShare; isClosePending: boolean }) {
  return (
    <div className={line || isClosePending ? 'wrap-anywhere' : 'sr-only'}>
      {line?.tone === 'error' && <FormError key={line.key}>{line.text}</FormError>}
      <div role="status">
        {isClosePending && <p className="text-secondary">{CALL_SHARE_COPY.closesWhenSaved}</p>}
        {line?.tone === 'done' && <p className="text-success">{line.text}</p>}
      </div>
      <div role="status" className="sr-only">
        {heard && <p key={heard.key}>{heard.text}</p>}
      </div>
    </div>
  )
}

function CallShareCopyLink({ link }: { readonly link: string }) {
  const [outcome, setOutcome] = useState<PanelMessage | null>(null)
  async function copy() {
    // Clears the last result, so that an old "copied" doesn't stand while a new attempt is still
    // running.
    setOutcome(null)
    try {
      await writeToClipboard(link)
      setOutcome({ tone: 'success', text: CALL_SHARE_COPY.linkCopied })
    } catch (error) {
      // Logs the error's name alone, without the link.
      console.warn('calls.share_copy_link_failed', { name: errorName(error) })
      setOutcome({ tone: 'error', text: CALL_SHARE_COPY.linkCopyFailed })
    }
  }
  return (
    <div className="-mx-4 grid gap-2 border-border border-t px-4 pt-4">
      <div className="flex items-center gap-4">
        <p className="min-w-0 flex-1 text-muted type-caption">{CALL_SHARE_COPY.linkAccess}</p>
        <Button data-no-initial-focus variant="secondary" size="bar" onClick={copy}>
          <CallIcon name="link" className="size-4" />
          {CALL_SHARE_COPY.copyLink}
        </Button>
      </div>
      <ReviewMessageLine message={outcome} />
    </div>
  )
}
