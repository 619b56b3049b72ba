/*
 * Builds the common frame for call cards: a logo and a coloured pill on top, then the meeting,
 * then whatever the caller adds. closingOf splits a close request in two because the pieces belong
 * in different places: the button goes into the frame's top row through `close`, while the caller
 * places the error among its own content. Nothing here keeps state.
 */
import type { ReactNode } from 'react'
import { callName } from '../../bridge/recorder/call-name'
import type { RecorderMeeting } from '../../bridge/recorder/recorder-state'
import { CloseButton } from '../shared/controls/close-button'
import { holdPresses } from '../shared/controls/hold-presses'
import { Pill } from '../shared/controls/pill'
import { cx } from '../shared/cx'
import { FormError } from '../shared/fields/form-error'
import { PlatformLogo } from '../shared/icons/platform-logo'
import { VemraLogo } from '../shared/icons/vemra-logo'

/**
 * Pill colour and dot are looked up by the same key, so they can't drift apart. The keys also form
 * the type of `tone`, so a new entry here is a new allowed tone.
 */
const PILL = {
  record: { tone: 'green', dot: 'bg-accent' }, // Not red: nothing is recorded yet.
  warning: { tone: 'amber', dot: 'bg-warning' },
  failed: { tone: 'red', dot: 'bg-destructive' },
  quiet: { tone: 'gray', dot: 'bg-muted' },
} as const

type OfferCardProps = {
  readonly heading: string
  readonly tone?: keyof typeof PILL
  /** The button of `closingOf`. */
  readonly close?: ReactNode
  /**
   * Without a meeting the whole row is left out, and `subLine` with it.
   */
  readonly meeting?: RecorderMeeting
  readonly subLine?: ReactNode
  readonly children?: ReactNode
}

/**
 * onClose returns nothing, so a failure reaches the card only as `error` on a later render.
 */
export type CloseRequest = { readonly label: string; readonly onClose: () => void; readonly error: string | null }

/** The frame of the cards that a small window shows about a call. */
export function OfferCard({ heading, tone = 'record', close, meeting, subLine, children }: OfferCardProps) {
  // holdPresses is attached to the whole card, and so covers the buttons in `children` too.
  // Content higher than the window scrolls inside this element.
  return (
    <div ref={holdPresses} className="flex h-full flex-col gap-3 overflow-y-auto bg-elevated p-4">
      <div className="flex min-h-6 items-center gap-3">
        <VemraLogo size="xs" />
        <div className="flex min-w-0">
          <Pill tone={PILL[tone].tone}>
            <span aria-hidden className={cx('size-2 shrink-0 rounded-full', PILL[tone].dot)} />
            <span className="truncate">{heading}</span>
          </Pill>
        </div>
        {close}
      </div>
      {meeting && (
        <div className="flex items-center gap-3">
          <span aria-hidden className="grid size-10 shrink-0 place-items-center rounded-card bg-hover text-secondary">
            <PlatformLogo source={meeting.app ?? 'generic'} className="size-5" />
          </span>
          <div className="min-w-0">
            {/* The system's tooltip, because ours would be cut off by a small window. */}
            <h1 dir="auto" title={callName(meeting)} className="truncate type-title">
              {callName(meeting)}
            </h1>
            {subLine && <div className="text-secondary wrap-anywhere">{subLine}</div>}
          </div>
        </div>
      )}
      {children}
    </div>
  )
}

/** The pieces with which a card shows that it can be closed, and that closing it failed. */
export function closingOf(request: CloseRequest | null | undefined): { button: ReactNode; error: ReactNode } {
  // Without a request both pieces are empty and React draws nothing, so a caller can place them
  // without checking first.
  return {
    button: request && <CloseButton label={request.label} onClose={request.onClose} className="-my-1 ms-auto -me-2" />,
    error: request?.error ? <FormError>{request.error}</FormError> : null,
  }
}
