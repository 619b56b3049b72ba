/*
 * Holds a document's widgets in state and hands them, with the actions on them, to the editor
 * through a provider. The list is read once per slug, and whatever the actions make or change is
 * merged into the same state by id. Insertions and first generations are also counted while they
 * run, so that leaving early can be reported.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import type { WidgetView } from '../../bridge/cortex/cortex-widget'
import { CortexWidgetsProvider, type WidgetActions, type WidgetOutcome } from '../editor/dialect/cortex-widgets'
import { useToast } from '../kit/overlays/toasts'
import { createWidgetActions, warnOf } from './create-widget-actions'
import { WIDGET_LEFT_WHILE_MAKING_TOAST } from './widget-copy'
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

  // A ref, because the cleanup below needs the count at the moment of leaving, and a change to it
  // needs no render.
  const making = useRef(0)
  useEffect(
    () => () => {
      if (making.current > 0) showToast({ message: WIDGET_LEFT_WHILE_MAKING_TOAST, tone: 'error' })
    },
    [showToast],
  )

  const actions = useMemo((): WidgetActions => {
    const onWidget = (widget: WidgetView) => setWidgets((held) => withNewer(held, [widget]))
    const server = createWidgetActions({ slug, showToast, onWidget, onDocumentUpdated: setDocumentUpdatedAt })
    async function count(made: Promise<WidgetOutcome>) {
      making.current++
      // Counts down after a rejection too, or leaving later would report a widget that nobody is
      // waiting for.
      return made.finally(() => making.current--)
    }
    return {
      ...server,
      // These stand after the spread, so they replace the server's uncounted versions.
      insertPastedWidget: (...request) => count(server.insertPastedWidget(...request)),
      insertAgentRunWidget: (...request) => count(server.insertAgentRunWidget(...request)),
      generateWidget(request) {
        const made = server.generateWidget(request)
        return request.widgetId ? made : count(made) // One that is made anew has its place already, and is stored.
      },
      noteStateSaved: (widgetId: string) =>
        setWidgets((held) => held.map((widget) => (widget.id === widgetId ? { ...widget, hasState: true } : widget))),
    }
  }, [slug, showToast])

  return (
    <CortexWidgetsProvider {...{ slug, widgets, documentUpdatedAt }} {...actions}>
      {children}
    </CortexWidgetsProvider>
  )
}

/**
 * Merges by id. A newer entry takes the older one's place in the order, and unknown ones go to the
 * end: [A1, B1] with [A2, C1] gives [A2, B1, C1].
 */
function withNewer(widgets: readonly WidgetView[], newer: readonly WidgetView[]): WidgetView[] {
  return [...new Map([...widgets, ...newer].map((widget) => [widget.id, widget])).values()]
}
