import { type ReactNode, useEffect, useRef } from 'react'
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'
import { SlideBadge } from '../../slide-badge'
import { type SlideRect, slideRectStyle } from '../../slide-rect'
import { useReview } from '../review-context'
import { OVERLAY_STATE_META, type OverlayState, type OverlayTone } from '../session/overlay-states'
import { OverlayActionPopover } from './overlay-action-popover'

type PopoverInputs = Omit<
  Parameters<typeof OverlayActionPopover>[0],
  'open' | 'onClose' | 'anchorRef' | 'safeBoundsRef' | 'avoidRefs'
>

type OverlayBoxProps = PopoverInputs & {
  /** `overlayBoxKey` of the three that follow. */
  readonly boxKey: string
  readonly proposalIndex: number
  /** Counts the boxes of one proposal, from 0. */
  readonly ordinal: number
  /** Absent when the box stands for its whole find. */
  readonly spotIndex?: number
  readonly state: OverlayState
  readonly boundingBox: SlideRect
  /** How the figure was checked. */
  readonly verifiedProof?: string
  readonly emphasis?: 'active' | 'dimmed'
  /** Whether it belongs to what the rest of the review shows. It then scrolls into view. */
  readonly active?: boolean
  /** Waits with that until the slide has its size. */
  readonly raceSafeScroll?: boolean
  /** Shown while the emphasis is on this box. */
  readonly activeBadge?: ReactNode
  readonly open: boolean
  /** Off in a review that can only be read. */
  readonly interactive?: boolean
  readonly onActivate?: (find: string) => void
  readonly onSelectEmphasis?: (proposalIndex: number, spotIndex: number | undefined) => void
  readonly onOpen: (boxKey: string) => void
  readonly onClose: () => void
}

const BOX_CLASS: Readonly<Record<OverlayTone, string>> = {
  success: 'border-success bg-success/10',
  warning: 'border-warning bg-warning/10',
  destructive: 'border-destructive bg-destructive/10',
  muted: 'border-edge bg-edge/10',
}
const BADGE_CLASS: Readonly<Record<OverlayTone, string>> = {
  success: TONE_CLASS.green,
  warning: TONE_CLASS.amber,
  destructive: TONE_CLASS.red,
  muted: TONE_CLASS.gray,
}
/** Neighbours can be closer than that. The boxes themselves lie above these areas, so each keeps its own presses. */
const PRESS_AREA =
  'before:absolute before:top-1/2 before:left-1/2 before:h-[max(100%,2.75rem)] before:w-[max(100%,2.75rem)] before:-translate-1/2'

export function overlayBoxKey(proposalIndex: number, ordinal: number): string {
  return `${proposalIndex}-${ordinal}`
}

/** A spot on its slide, with its state and its popover. It goes into a `SlideStage`. */
export function OverlayBox(props: OverlayBoxProps) {
  const { boxKey, proposalIndex, ordinal, spotIndex, state, boundingBox, verifiedProof, emphasis, activeBadge } = props
  const { active = false, raceSafeScroll = false, open, interactive = true } = props
  const { onActivate, onSelectEmphasis, onOpen, onClose, ...popover } = props
  const { proposal, spotCount = 1 } = popover
  const { avoidRefs, safeBoundsRef } = useReview()
  const boxRef = useRef<HTMLDivElement>(null)
  const buttonRef = useRef<HTMLButtonElement>(null)
  useScrollIntoView(boxRef, active, raceSafeScroll)

  const { label, icon, tone, isQuiet } = OVERLAY_STATE_META[state]
  const place = spotCount > 1 ? `, spot ${ordinal + 1} of ${spotCount}` : ''
  const name = `${proposal.find} — ${label}${place}`
  const look = (
    <>
      <span
        className={cx(
          'absolute inset-0 z-1 rounded-tick border-2 ring-1 ring-paper',
          BOX_CLASS[tone],
          isQuiet && 'border-dashed bg-transparent',
          emphasis === 'dimmed' && 'opacity-30',
          (open || emphasis === 'active') && 'shadow-float',
        )}
      />
      <SlideBadge
        icon={icon}
        corner="right"
        className={cx('ring-current', BADGE_CLASS[tone], emphasis === 'dimmed' && 'opacity-30')}
      />
      {emphasis === 'active' && activeBadge}
    </>
  )
  return (
    <div
      ref={boxRef}
      data-box={boxKey}
      data-overlay-state={state}
      style={slideRectStyle(boundingBox)}
      className="absolute"
    >
      {interactive ? (
        <button
          ref={buttonRef}
          type="button"
          aria-label={name}
          aria-haspopup="dialog"
          aria-expanded={open}
          aria-description={verifiedProof}
          data-tip={open ? undefined : (verifiedProof ?? label)} // It would cover the popover.
          onClick={() => {
            onActivate?.(proposal.find)
            onSelectEmphasis?.(proposalIndex, spotIndex)
            if (open) onClose()
            else onOpen(boxKey)
          }}
          className={cx('absolute inset-0 rounded-tick', PRESS_AREA)}
        >
          {look}
        </button>
      ) : (
        <div role="img" aria-label={name} data-tip={verifiedProof ?? label} className="absolute inset-0">
          {look}
        </div>
      )}
      {interactive && (
        <OverlayActionPopover {...popover} {...{ open, onClose, avoidRefs, safeBoundsRef }} anchorRef={buttonRef} />
      )}
    </div>
  )
}

function useScrollIntoView(boxRef: { readonly current: HTMLElement | null }, isActive: boolean, waitsForSize: boolean) {
  useEffect(() => {
    const box = boxRef.current
    if (!box || !isActive) return
    const scroll = () => void box.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    if (!waitsForSize || typeof ResizeObserver === 'undefined') return scroll()
    const observer = new ResizeObserver(() => {
      if (box.offsetWidth === 0 || box.offsetHeight === 0) return
      observer.disconnect()
      scroll()
    })
    observer.observe(box)
    return () => observer.disconnect()
  }, [boxRef, isActive, waitsForSize])
}
