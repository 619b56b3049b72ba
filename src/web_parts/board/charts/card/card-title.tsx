/*
 * Draws a card's name in one of three shapes: bare text for screen readers, a plain line, or a
 * line with source marks beside it. Three surroundings decide which: whether the title is hidden,
 * which footnotes have been gathered, and what the source context holds. Footnotes turn the name
 * into a button with a tooltip, so a hidden title still draws something when it has footnotes or
 * marks.
 */
import { Info } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { useCardTitleHidden, useFootnoteLines, useShopifyCroPresentation } from '../../contract/card-surroundings'
import { CardSourceMarks, useCardSources } from './card-sources'

const CHART_FOOTNOTES_TOOLTIP_JOINER = '\n'

/** A card's name, with its footnotes and the marks of where its figures come from. */
export function CardTitle({ children }: { readonly children: ReactNode }) {
  const hidden = useCardTitleHidden()
  const lines = useFootnoteLines()
  const isCro = useShopifyCroPresentation()
  const sources = useCardSources()
  // The heading above the card has the other marks.
  const { connectors, derived } = hidden === 'heading-marks' ? { connectors: [], derived: null } : sources
  // Asks `sources` for the file, not the pair above, so its mark stays even when the heading has
  // taken over the others.
  const hasMarks = connectors.length > 0 || derived !== null || sources.fileOrigin !== null
  const name = hidden ? <span className="sr-only">{children}</span> : children
  // Returned without the wrapper, whose bottom margin would leave a gap under an invisible title.
  if (hidden && !hasMarks && lines.length === 0) return name

  const look = cx('mb-2 text-muted type-heading', isCro && 'font-semibold')
  const title = lines.length > 0 ? <ChartTitleFootnotes lines={lines}>{name}</ChartTitleFootnotes> : name
  if (!hasMarks) return <div className={cx(look, 'min-w-0 wrap-anywhere')}>{title}</div>
  // With footnotes the button cuts its own text, and a hidden name has nothing to cut.
  const isPlainText = !hidden && lines.length === 0
  return (
    <div className={cx(look, 'flex min-w-0 items-center gap-1.5')}>
      <div className={cx('min-w-0', isPlainText && 'truncate')} data-tip-cut={isPlainText ? '' : undefined}>
        {title}
      </div>
      <CardSourceMarks connectors={connectors} derived={derived} />
    </div>
  )
}

interface ChartTitleFootnotesProps {
  readonly lines: readonly string[]
  readonly children: ReactNode
}

/** A title that lists the footnotes of its chart on hover, on focus and on a tap. */
function ChartTitleFootnotes({ lines, children }: ChartTitleFootnotesProps) {
  return (
    <Tooltip label={lines.join(CHART_FOOTNOTES_TOOLTIP_JOINER)} tapToOpen>
      <button
        type="button"
        className="relative flex max-w-full items-center gap-1 rounded-tick text-left after:absolute after:-inset-x-1 after:-inset-y-1.5 pointer-coarse:after:-inset-y-3"
      >
        <span className="truncate" data-tip-cut={typeof children === 'string' ? children : undefined}>
          {children}
        </span>
        <Info aria-hidden size={12} strokeWidth={1.5} className="shrink-0" />
      </button>
    </Tooltip>
  )
}
