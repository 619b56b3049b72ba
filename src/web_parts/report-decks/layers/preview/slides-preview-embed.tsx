/*
 * Shows a deck in a frame, or what has to stand in its place. `useSlidesPreviewGate` owns the
 * phase and the checks; this component renders the phase and passes the frame's load event back,
 * which turns "loading" into "shown". A frame that is too slow gives way to the caller's fallback,
 * and a deck that can't be seen any more to a sentence with the next step.
 */
import type { ReactNode } from 'react'
import { Skeleton } from '../../../kit/controls/skeleton'
import type { UnavailableReason } from './reverify-verdict'
import { type SlidesPreviewGateOptions, useSlidesPreviewGate } from './use-slides-preview-gate'

const REGISTER_DECK_IN_CHAT_CLAUSE = 'register it again in chat'

const SLIDES_PREVIEW_COPY = {
  loadingAria: 'Loading live deck preview',
  iframeTitle: 'Live Google Slides deck preview',
  unavailableDeleted: `This deck is no longer available in Google Slides — ${REGISTER_DECK_IN_CHAT_CLAUSE} to start a new review.`,
  unavailableRevoked:
    'You no longer have access to this deck in Google Slides — ask its owner to share it with you again.',
  unavailableAccountInactive:
    'The connected Google account is inactive, so this deck can’t be loaded — reactivate the account with Google, then reopen this page.',
}

/**
 * The `Record` type makes the compiler demand a sentence for each reason, including one added
 * later.
 */
const UNAVAILABLE_TEXT: Readonly<Record<UnavailableReason, string>> = {
  deleted: SLIDES_PREVIEW_COPY.unavailableDeleted,
  revoked: SLIDES_PREVIEW_COPY.unavailableRevoked,
  account_inactive: SLIDES_PREVIEW_COPY.unavailableAccountInactive,
}

type SlidesPreviewEmbedProps = SlidesPreviewGateOptions & {
  /** Takes the place of a frame that doesn't load in time. */
  readonly fallback: ReactNode
}

/** The deck itself, live from Google Slides. */
export function SlidesPreviewEmbed({ fallback, ...options }: SlidesPreviewEmbedProps) {
  // The hook has to run before the early returns. It also stays mounted while the frame is gone,
  // so another address can start over.
  const { phase, unavailableReason, onIframeLoad } = useSlidesPreviewGate(options)
  if (phase === 'onload-failed') return fallback
  if (phase === 'unavailable') {
    return (
      <p role="alert" className="grid aspect-4/3 place-items-center rounded-card bg-subtle p-6 text-center">
        <span className="measure">{UNAVAILABLE_TEXT[unavailableReason]}</span>
      </p>
    )
  }
  // The frame is mounted while still loading, beneath the skeleton, because its own load event is
  // what ends that phase.
  return (
    <div className="relative aspect-4/3 w-full">
      <iframe
        src={options.previewUrl}
        title={SLIDES_PREVIEW_COPY.iframeTitle}
        loading="lazy"
        referrerPolicy="no-referrer"
        onLoad={onIframeLoad}
        className="size-full"
      />
      {phase === 'loading' && (
        <Skeleton ariaLabel={SLIDES_PREVIEW_COPY.loadingAria} className="absolute inset-0 size-full" />
      )}
    </div>
  )
}
