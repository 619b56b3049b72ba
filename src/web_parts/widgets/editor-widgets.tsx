import { type ReactNode, useEffect, useMemo, useState } from 'react'
import type { WidgetView } from '../../bridge/cortex/cortex-widget'
import { CortexWidgetsProvider } from '../editor/dialect/cortex-widgets'
import { useToast } from '../kit/overlays/toasts'
import { createWidgetActions, warnOf } from './create-widget-actions'
import { readWidgets } from './widget-requests'

/** Gives the editor inside it a document's widgets, and every action on them. Another document needs another `key`. */
export function EditorWidgets({ slug, children }: { readonly slug: string; readonly children: ReactNode }) {
  const { showToast } = useToast()
  const [widgets, setWidgets] = useState<readonly WidgetView[]>([])
  const [documentUpdatedAt, setDocumentUpdatedAt] = useState<string | null>(null)

  useEffect(() => {
    let isCurrent = true
    readWidgets(slug).then(
      // What was made or changed while the list was on its way is newer than the list.
      (read) => isCurrent && setWidgets((held) => withNewer(read, held)),
      (error) => warnOf('cortex.widgets_read_failed', error),
    )
    return () => {
      isCurrent = false
    }
  }, [slug])

  const actions = useMemo(() => {
    const onWidget = (widget: WidgetView) => setWidgets((held) => withNewer(held, [widget]))
    return createWidgetActions({ slug, showToast, onWidget, onDocumentUpdated: setDocumentUpdatedAt })
  }, [slug, showToast])

  return (
    <CortexWidgetsProvider {...{ slug, widgets, documentUpdatedAt }} {...actions}>
      {children}
    </CortexWidgetsProvider>
  )
}

function withNewer(widgets: readonly WidgetView[], newer: readonly WidgetView[]): WidgetView[] {
  return [...new Map([...widgets, ...newer].map((widget) => [widget.id, widget])).values()]
}
