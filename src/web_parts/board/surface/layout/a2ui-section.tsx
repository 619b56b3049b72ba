/*
 * Draws a panel with a heading over its cards, and lends a place in that heading to one chart. The
 * context carries the element, the chart's id and a setter down to the cards; a card can draw into
 * the element and replace the title through the setter. The element exists only after the first
 * render, so its readers must cope with null. Without a chart's id there is no such place, and a
 * title that was set has no effect.
 */
import { createContext, type ReactNode, useContext, useId, useMemo, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { a2uiTextWrittenOnCaption } from '../../blocks/written-on'
import { connectorDisplayName, connectorIconPath } from '../../charts/presentation'
import { useShopifyCroPresentation } from '../../contract/card-surroundings'
import { a2uiColumnClass } from './grid-classes'
import type { SectionSourceMark } from './sections'

type SectionHeaderSlot = {
  /** Where a chart's tabs are moved to. */
  readonly element: HTMLElement | null
  /** The chart whose tabs those are. */
  readonly chartId: string | null
  /** Replaces the section's title while the tabs are there. */
  readonly setTitle: (title: SwitchTitle | null) => void
}

type SwitchTitle = {
  readonly text: string
  /** The system that the chart's figures come from. The section's mark isn't shown beside another one's title. */
  readonly connector: string | undefined
}

/**
 * Outside a section this default applies, so a card can call `setTitle` there without a check.
 */
const A2uiSectionHeaderSlotContext = createContext<SectionHeaderSlot>({ element: null, chartId: null, setTitle() {} })

export function useA2uiSectionHeaderSlot(): SectionHeaderSlot {
  return useContext(A2uiSectionHeaderSlotContext)
}

type A2uiSectionProps = {
  readonly title?: string | undefined
  readonly caption?: string | undefined
  readonly writtenAt?: string | undefined
  readonly wide: boolean
  readonly headerChartId?: string | null
  readonly sourceMark?: SectionSourceMark | null
  readonly children: ReactNode
}

/** A panel of cards under one heading. */
export function A2uiSection({
  title,
  caption,
  writtenAt,
  wide,
  headerChartId = null,
  sourceMark = null,
  children,
}: A2uiSectionProps) {
  const headingId = useId()
  const isCro = useShopifyCroPresentation()
  const [element, setElement] = useState<HTMLElement | null>(null)
  const [switchTitle, setTitle] = useState<SwitchTitle | null>(null)
  // React keeps the setter the same, so a new title doesn't change the slot. A card whose effect
  // depends on the slot can therefore set the title without starting a loop.
  const slot = useMemo(() => ({ element, chartId: headerChartId, setTitle }), [element, headerChartId])
  const chartTitle = headerChartId ? switchTitle : null
  // Only a missing text falls back to the section's own title. An empty one would win, and take
  // the `h3` and the label of the section with it.
  const shownTitle = chartTitle?.text ?? title
  // With the mark `shopify`, a chart's title from `klaviyo` hides the mark, and so does one
  // without a connector.
  const isMarked = sourceMark !== null && (chartTitle === null || chartTitle.connector === sourceMark)
  const written = a2uiTextWrittenOnCaption(writtenAt)
  const heading = (shownTitle || caption) && (
    <div className={cx('flex min-w-0 gap-x-1.5', sourceMark === 'klaviyo' ? 'flex-col' : 'flex-wrap items-baseline')}>
      {shownTitle && (
        <h3 id={headingId} className="flex min-w-0 items-center gap-1.5 type-heading">
          {isMarked && <SourceMark mark={sourceMark} />}
          <span className="wrap-anywhere min-w-0">{shownTitle}</span>
        </h3>
      )}
      {caption && <p className="text-muted type-caption">{caption}</p>}
    </div>
  )

  return (
    <section
      aria-labelledby={shownTitle ? headingId : undefined}
      className={cx(
        'grid min-w-0 content-start gap-3 rounded-card border border-border bg-surface px-4 pb-4',
        isCro ? 'pt-4' : 'pt-3.5',
      )}
    >
      {headerChartId ? (
        <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
          {heading}
          <div ref={setElement} className="ml-auto print:hidden" />
        </div>
      ) : (
        heading
      )}
      <A2uiSectionHeaderSlotContext value={slot}>
        <div className={isCro ? 'flex min-w-0 flex-col gap-2' : a2uiColumnClass(wide)}>{children}</div>
      </A2uiSectionHeaderSlotContext>
      {written && <p className="text-muted type-caption">{written}</p>}
    </section>
  )
}

/**
 * The empty `alt` makes the icon decoration for screen readers; its name is only in the tip.
 */
function SourceMark({ mark }: { readonly mark: SectionSourceMark }) {
  return (
    <img
      src={connectorIconPath(mark) ?? undefined}
      alt=""
      data-tip={connectorDisplayName(mark)}
      className="size-4 shrink-0"
    />
  )
}
