/*
 * Serves a document's widget as an HTML page for a frame. The shared lookup finds the document for
 * the caller first, and the page is composed only if the widget belongs to it.
 */
import { composeWidgetSrcdoc } from '../../../../src/bridge/widgets/compose-widget-srcdoc'
import { file, type ProductRoute, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { CALCULATOR } from '../seed/method-documents'
import { documentRead } from './file-routes'

type StoredWidget = Parameters<typeof composeWidgetSrcdoc>[0] & { readonly slug: string }

/** By widget id. */
const widgetStore = defineStore(() => new Map<string, StoredWidget>([[CALCULATOR.widgetId, CALCULATOR]]))

export function widgetFrameRoutes(state: PlatformState): ProductRoute[] {
  return [
    documentRead(state, 'widgets/:widgetId/frame', ({ slug }, { params }) => {
      const widget = widgetStore(state).get(params.widgetId ?? '')
      // An unknown widget yields undefined, which equals no slug, so it gets the same 404 as
      // another document's widget.
      if (widget?.slug !== slug) return refuse(404, 'not_found')
      return file(Buffer.from(composeWidgetSrcdoc(widget)), 'text/html; charset=utf-8')
    }),
  ]
}
