/*
 * Turns a dashboard widget into its view by its kind. Trends, categories, tables and unavailable
 * parts sit in a shared titled card; a metric has a tile of its own, and texts and headings stand
 * without a card. The link to the web is passed on to tables and unavailable parts, the two that
 * offer it.
 */
import { useId } from 'react'
import type { DashboardWidget } from '../../../bridge/dashboards/dashboards'
import { cx } from '../../shared/cx'
import { SummaryMarkdown } from '../../shared/markdown/summary-markdown'
import { DASHBOARDS_COPY } from '../dashboards-copy'
import { OpenOnWebLink } from '../messages'
import { BoardTable } from './board-table'
import { CategoryChart } from './category-chart'
import { TrendChart } from './trend-chart'
import { CARD_CLASS, Card, Empty } from './widget-parts'

/**
 * Picks the union's member for a kind, so that a component can take its fields as props.
 */
type OfKind<Kind> = Extract<DashboardWidget, { kind: Kind }>
type WidgetProps = { readonly widget: DashboardWidget; readonly webLink: string | null }

/** One widget of a simple page. The platform has formatted every text in it. */
export function Widget({ widget, webLink }: WidgetProps) {
  switch (widget.kind) {
    case 'metric':
      return <MetricTile {...widget} />
    case 'trend':
      // The chart is mounted with at least one point; otherwise the widget's own empty text shows,
      // or the general one. The notes lie outside that choice and show in both cases.
      return (
        <Card title={widget.title}>
          {widget.points.length > 0 ? (
            <TrendChart widget={widget} />
          ) : (
            <Empty>{widget.empty ?? DASHBOARDS_COPY.noData}</Empty>
          )}
          {widget.notes.map((note, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: notes may repeat, and never move.
            <p key={index} className="text-muted type-caption">
              {note}
            </p>
          ))}
        </Card>
      )
    case 'categories':
      return (
        <Card title={widget.title}>
          {widget.items.length > 0 ? (
            <CategoryChart {...widget} />
          ) : (
            <Empty>{widget.empty ?? DASHBOARDS_COPY.noData}</Empty>
          )}
        </Card>
      )
    case 'table':
      return (
        <Card title={widget.title}>
          <BoardTable {...widget} webLink={webLink} />
        </Card>
      )
    case 'text':
      return <SummaryMarkdown>{widget.text}</SummaryMarkdown>
    case 'heading':
      return (
        <div className="self-end pt-3">
          <h2 className="wrap-anywhere type-title">{widget.title}</h2>
          {widget.caption !== null && <p className="text-muted type-caption">{widget.caption}</p>}
        </div>
      )
    case 'unavailable':
      return <UnavailablePart {...widget} webLink={webLink} />
  }
}

/**
 * Uses the card's frame but not Card itself, as its title is smaller and the figure is the larger
 * text. The id names the article by its title.
 */
function MetricTile({ title, figure, note }: OfKind<'metric'>) {
  const id = useId()
  return (
    <article aria-labelledby={id} className={cx(CARD_CLASS, 'gap-1')}>
      <h2 id={id} className="wrap-anywhere text-secondary type-strong">
        {title}
      </h2>
      <p data-tip-cut className="truncate text-2xl tabular-nums leading-9">
        {figure}
      </p>
      {note !== null && <p className="text-muted type-caption">{note}</p>}
    </article>
  )
}

/**
 * A part may come without a title, and the card needs one for its name. Any reason other than a
 * failure gets the text about the web.
 */
function UnavailablePart({ title, reason, webLink }: OfKind<'unavailable'> & { webLink: string | null }) {
  return (
    <Card title={title ?? DASHBOARDS_COPY.untitledPart}>
      <p className="text-secondary">{reason === 'failed' ? DASHBOARDS_COPY.partFailed : DASHBOARDS_COPY.partOnWeb}</p>
      <div>
        <OpenOnWebLink href={webLink} />
      </div>
    </Card>
  )
}
