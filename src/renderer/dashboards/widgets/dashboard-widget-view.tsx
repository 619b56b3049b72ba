/*
 * Shows a widget as a plain box with its title, or its text when it has no title, and for a metric
 * the figure below.
 */
import type { DashboardWidget } from '../../../bridge/dashboards/dashboards'

// Not built yet.
export function DashboardWidgetView({ widget }: { widget: DashboardWidget; webLink: string | null }) {
  const title = 'title' in widget ? widget.title : widget.text
  return (
    <section className="grid content-start gap-2 rounded-card border border-border bg-surface p-4">
      <p className="text-secondary">{title}</p>
      {widget.kind === 'metric' && <p className="type-page">{widget.figure}</p>}
    </section>
  )
}
