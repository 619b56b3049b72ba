/*
 * Draws the Copy link button and the status line that goes with it, both from one ClipShare given
 * by the caller. The button takes its label, icon and held-back reason from the share's state; the
 * status shows a progress line with Cancel during an upload, and otherwise an error if there is
 * one. Both put an upload into words through describe, so they agree. The caller must hand the
 * same button ref to both, as the status line passes the focus to that button when Cancel
 * disappears.
 */
import { Check, Link, RotateCw } from 'lucide-react'
import { type RefObject, useLayoutEffect, useRef } from 'react'
import type { ClipShareState, ClipSharingAvailability } from '../../bridge/clips/clip'
import { Button, type ButtonProps } from '../shared/controls/button'
import { heldBack } from '../shared/controls/held-back'
import { cx } from '../shared/cx'
import { FormError } from '../shared/fields/form-error'
import { NOTCH_BUTTON } from '../shared/notch/notch-buttons'
import { CLIPS_COPY } from './clips-copy'
import type { ClipShare } from './use-clip-share'

/**
 * Only this state has `progress` and `waiting`, so the upload line can't be given another one.
 */
type Upload = Extract<ClipShareState, { status: 'uploading' }>
type CopyLinkButtonProps = Pick<ButtonProps, 'ref'> & {
  link: ClipShare
  availability: ClipSharingAvailability | null
  /** In the clip panel, which has the notch's look. */
  inPanel?: boolean
}
type CopyButtonRef = RefObject<HTMLButtonElement | null>
type CopyLinkStatusProps = { link: ClipShare; copyButton: CopyButtonRef }
type UploadLineProps = { upload: Upload; onCancel: () => void; copyButton: CopyButtonRef }

export function CopyLinkButton({ link, availability, inPanel, ref }: CopyLinkButtonProps) {
  const { share, copied, copy } = link
  const [restingLabel, RestingIcon] =
    share.status === 'failed' ? ([CLIPS_COPY.tryAgain, RotateCw] as const) : ([CLIPS_COPY.copyLink, Link] as const)
  // A finished copy comes before the resting look: the check mark and “Link copied” show for as
  // long as `copied` is true.
  const Icon = copied ? Check : RestingIcon
  // A running upload is a reason of its own. It uses the spoken form, so the reason doesn't change
  // with each percent.
  const reason = share.status === 'uploading' ? describe(share).spoken : copyLinkUnavailable(availability, link)
  const label = copied ? CLIPS_COPY.linkCopied : restingLabel
  // The status span stays in place while its text comes and goes, because screen readers announce
  // changes inside a live region they already know.
  return (
    <>
      {inPanel ? (
        <button ref={ref} type="button" onClick={copy} {...heldBack(reason)} className={NOTCH_BUTTON}>
          {label}
        </button>
      ) : (
        <Button ref={ref} size="bar" disabledReason={reason} onClick={copy}>
          <Icon aria-hidden className="size-4" strokeWidth={1.5} />
          {label}
        </Button>
      )}
      <span role="status" className="sr-only">
        {copied && CLIPS_COPY.linkCopied}
      </span>
    </>
  )
}

/** Why the link can't be copied, or null. The link of a clip that is shared already always can. */
function copyLinkUnavailable(availability: ClipSharingAvailability | null, { share, refused }: ClipShare) {
  if (share.status === 'shared') return null
  // A refusal counts before the general availability, which may still say 'on'. While neither is
  // known, no reason is given and the button can be pressed.
  const status = refused ?? availability?.status
  return status === 'off' || status === 'signed-out' ? CLIPS_COPY.unavailable[status] : null
}

/** The line under the button: how the upload stands, or why it failed. */
export function CopyLinkStatus({ link: { share, problem, cancel }, copyButton }: CopyLinkStatusProps) {
  // Comes first so that a copy problem during an upload is shown above the progress line and
  // doesn't replace it.
  if (share.status === 'uploading') {
    return (
      <>
        {problem && <FormError>{CLIPS_COPY.copyFailed}</FormError>}
        <UploadLine upload={share} onCancel={cancel} copyButton={copyButton} />
      </>
    )
  }
  // With no upload running, a copy problem hides the share's own failure message, so that at most
  // one error shows.
  if (problem) return <FormError>{CLIPS_COPY.copyFailed}</FormError>
  return share.status === 'failed' ? <FormError>{share.message}</FormError> : null
}

function UploadLine({ upload, onCancel, copyButton }: UploadLineProps) {
  const { percent, shown, spoken } = describe(upload)

  // Cancel goes when the upload ends, in whatever way, and would take the focus with it.
  const cancelButton = useRef<HTMLButtonElement>(null)
  // The cleanup of a layout effect runs while Cancel is still in the document. That of a plain
  // effect would come after its removal, when the focus has already fallen to the body.
  useLayoutEffect(() => {
    const leaving = cancelButton.current
    return () => {
      // Moves the focus only if Cancel had it, so someone working elsewhere isn't pulled away.
      if (leaving && document.activeElement === leaving) copyButton.current?.focus()
    }
  }, [copyButton])

  return (
    <div className="flex items-center gap-3">
      <div
        role="progressbar"
        aria-label={CLIPS_COPY.uploadingSpoken}
        aria-valuenow={percent}
        aria-valuemin={0}
        aria-valuemax={100}
        className="h-1 w-32 shrink overflow-hidden rounded-full bg-border"
      >
        <div
          className={cx('h-full motion-safe:transition-[width]', upload.waiting ? 'bg-warning' : 'bg-accent')}
          style={{ width: `${percent}%` }}
        />
      </div>
      <p aria-hidden className={cx('shrink-0 grow tabular-nums', upload.waiting ? 'text-warning' : 'text-secondary')}>
        {shown}
      </p>
      <p role="status" className="sr-only">
        {spoken}
      </p>
      <Button ref={cancelButton} variant="quiet" size="small" onClick={onCancel}>
        {CLIPS_COPY.cancel}
      </Button>
    </div>
  )
}

/** The spoken form leaves the percentage out, or every step of it would be announced. */
function describe({ progress, waiting }: Upload) {
  // Rounding down keeps 100 for an upload that is complete: 0.999 gives 99.
  const percent = Math.floor(progress * 100)
  // Waiting for a sign-in or for its person shows no percentage, though the bar still gets it.
  // Waiting for a connection shows it in the text too.
  if (waiting === 'sign-in') return { percent, shown: CLIPS_COPY.waitingForSignIn, spoken: CLIPS_COPY.waitingForSignIn }
  if (waiting === 'its-person') {
    return { percent, shown: CLIPS_COPY.waitingForItsPerson, spoken: CLIPS_COPY.waitingForItsPerson }
  }
  if (waiting === 'connection') {
    return { percent, shown: CLIPS_COPY.waitingForConnection(percent), spoken: CLIPS_COPY.waitingForConnectionSpoken }
  }
  return { percent, shown: CLIPS_COPY.uploading(percent), spoken: CLIPS_COPY.uploadingSpoken }
}
