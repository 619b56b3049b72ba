import { createContext, type ReactNode, useContext, useMemo } from 'react'
import type { AgentRunOption, WidgetCode, WidgetView } from '../../../bridge/cortex/cortex-widget'

/** `message` is a whole sentence to show. */
export type WidgetOutcome =
  { readonly ok: true; readonly widget?: WidgetView } | { readonly ok: false; readonly message: string }

/** Puts a new widget into the text, and gives whether its place was still there. */
export type PlaceWidget = (widgetId: string) => boolean

/** A surface offers only what it can do. */
export type WidgetActions = {
  /** Gives whether the widget is gone. */
  readonly removeWidget?: (widgetId: string) => Promise<boolean>
  /** The widget has stored something in its record. */
  readonly noteStateSaved?: (widgetId: string) => void
  readonly insertPastedWidget?: (html: string, placeWidget: PlaceWidget) => Promise<WidgetOutcome>
  readonly saveWidgetCode?: (widgetId: string, code: WidgetCode) => Promise<WidgetOutcome>
  readonly listAgentRunOptions?: () => Promise<readonly AgentRunOption[]>
  readonly insertAgentRunWidget?: (
    runId: string,
    placeWidget: PlaceWidget,
    options?: { readonly signal?: AbortSignal },
  ) => Promise<WidgetOutcome>
  /** With a `widgetId`, that widget is generated anew. */
  readonly generateWidget?: (request: {
    readonly prompt: string
    readonly widgetId?: string
    readonly signal?: AbortSignal
    readonly placeWidget?: PlaceWidget
  }) => Promise<WidgetOutcome>
}

type Surface = WidgetActions & {
  readonly slug: string
  /** When the document last changed, as far as the surface knows. */
  readonly documentUpdatedAt?: string | null
}

export type CortexWidgets = Surface & { readonly widgetsById: ReadonlyMap<string, WidgetView> }

type Props = Surface & { readonly widgets: readonly WidgetView[]; readonly children: ReactNode }

/** Lists the ids of a document's widgets, for a paste into an editor that shows none of them. */
export const DOCUMENT_WIDGETS_ATTRIBUTE = 'data-document-widgets'

const CortexWidgetsContext = createContext<CortexWidgets | null>(null)

/** Gives an editor's widget blocks their records and actions. */
export function CortexWidgetsProvider(props: Props) {
  const { slug, widgets, documentUpdatedAt, children } = props
  const {
    removeWidget,
    noteStateSaved,
    insertPastedWidget,
    saveWidgetCode,
    listAgentRunOptions,
    insertAgentRunWidget,
    generateWidget,
  } = props
  const widgetsById = useMemo(() => new Map(widgets.map((widget) => [widget.id, widget])), [widgets])
  const actions = useMemo(
    () => ({
      removeWidget,
      noteStateSaved,
      insertPastedWidget,
      saveWidgetCode,
      listAgentRunOptions,
      insertAgentRunWidget,
      generateWidget,
    }),
    [
      removeWidget,
      noteStateSaved,
      insertPastedWidget,
      saveWidgetCode,
      listAgentRunOptions,
      insertAgentRunWidget,
      generateWidget,
    ],
  )
  const value = useMemo(
    () => ({ slug, widgetsById, documentUpdatedAt, ...actions }),
    [slug, widgetsById, documentUpdatedAt, actions],
  )
  return (
    <CortexWidgetsContext value={value}>
      <div {...{ [DOCUMENT_WIDGETS_ATTRIBUTE]: [...widgetsById.keys()].join(' ') }} className="contents">
        {children}
      </div>
    </CortexWidgetsContext>
  )
}

/** Null on a surface without live widgets, where each shows as a placeholder. */
export function useCortexWidgets(): CortexWidgets | null {
  return useContext(CortexWidgetsContext)
}
