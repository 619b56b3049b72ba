// What a widget's frame and its host say to each other. Every message has a `source` (one of the two markers), a `type`
// and the `widgetId`. The frame sends "ready", "height", "state" and "error"; the host sends "ready-ack" and "data".
import { z } from 'zod'

export const WIDGET_FRAME_MARKER = 'vemra-widget'
export const WIDGET_HOST_MARKER = 'vemra-widget-host'

const fromFrame = z.object({ source: z.literal(WIDGET_FRAME_MARKER), widgetId: z.string() })

export const WidgetBridgeMessageSchema = z.discriminatedUnion('type', [
  fromFrame.extend({ type: z.literal('ready') }),
  fromFrame.extend({ type: z.literal('height'), height: z.number() }),
  fromFrame.extend({ type: z.literal('state'), state: z.unknown().optional() }),
  fromFrame.extend({ type: z.literal('error'), message: z.string().optional().catch(undefined) }),
])

export function buildWidgetReadyAckMessage(widgetId: string) {
  return { source: WIDGET_HOST_MARKER, type: 'ready-ack', widgetId }
}

export function buildWidgetHostDataMessage(widgetId: string, payload: unknown) {
  return { source: WIDGET_HOST_MARKER, type: 'data', widgetId, payload }
}
