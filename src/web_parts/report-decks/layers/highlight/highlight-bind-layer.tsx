/*
 * Lays a button over the box of each target and hands the pressed target to `onSelect`. The layer
 * holds no state: the caller passes the selected key, and each render compares it with the key of
 * each target. That result and `quiet` pick the look of the box and its badge, while `activation`
 * changes only the label that is read aloud.
 */
import { Crosshair } from 'lucide-react'
import { cx } from '../../../../renderer/shared/cx'
import { SlideBadge } from '../../slide-badge'
import { SLIDE_OVERLAY_GLOW as GLOW } from '../overlay-glow'
import { SlideButton } from '../slide-button'
import { HIGHLIGHT_COPY, type HighlightActivation } from './highlight-copy'
import { type HighlightTarget, highlightTargetKey } from './highlight-target'

interface HighlightOptions {
  readonly onSelect: (target: HighlightTarget) => void
  /** Nothing shows until the pointer or the focus is there. */
  readonly quiet?: boolean
  readonly activation?: HighlightActivation
}

type HighlightBindLayerProps = HighlightOptions & {
  readonly targets: readonly HighlightTarget[]
  /** The `highlightTargetKey` of the selected target. */
  readonly selectedKey?: string | null
}

/** A button over each value that can be taken into the review. */
export function HighlightBindLayer({ targets, selectedKey, ...options }: HighlightBindLayerProps) {
  return targets.map((target) => {
    // The key serves both React's list and the selection, so two targets with equal keys would
    // clash in the list and light up together.
    const key = highlightTargetKey(target)
    return <HighlightBindOverlay key={key} {...options} target={target} selected={key === selectedKey} />
  })
}

type HighlightBindOverlayProps = HighlightOptions & { readonly target: HighlightTarget; readonly selected: boolean }

function HighlightBindOverlay(props: HighlightBindOverlayProps) {
  const { target, selected, onSelect, quiet = false, activation = 'bind' } = props
  // A selected target stays visible in a quiet layer. Hiding works by opacity alone, so the button
  // can still be pressed and focused.
  const isHidden = quiet && !selected
  return (
    <SlideButton
      aria-label={HIGHLIGHT_COPY.overlayLabel(target.text, target.defaultDisposition, activation)}
      aria-pressed={selected}
      onClick={() => onSelect(target)}
      boundingBox={target.boundingBox}
      raised={selected}
      look={cx('transition-colors duration-80', lookOf(selected, quiet))}
      badge={
        <SlideBadge
          icon={Crosshair}
          corner="left"
          className={cx(
            'bg-dark text-on-dark ring-paper',
            isHidden &&
              'opacity-0 transition-opacity duration-80 group-hover:opacity-100 group-has-focus-visible:opacity-100',
          )}
        />
      }
    />
  )
}

/**
 * Selection is tested first and therefore wins over `quiet`. The quiet look keeps a transparent
 * border, so pointing at it changes colours but not the border's width.
 */
function lookOf(selected: boolean, quiet: boolean): string {
  if (selected) return cx(GLOW.activeBorder, GLOW.activeFill, GLOW.activeRing)
  if (quiet) {
    return 'border-2 border-dashed border-transparent group-hover:border-accent group-hover:bg-accent/5 group-has-focus-visible:border-accent'
  }
  return cx(GLOW.restBorder, GLOW.restFill, GLOW.halo, 'group-hover:bg-accent/25')
}
