import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import {
  buildWidgetHostDataMessage,
  buildWidgetReadyAckMessage,
  WidgetBridgeMessageSchema,
} from '../../../bridge/widgets/widget-messages'

const MIN_HEIGHT_PX = 80
const MAX_HEIGHT_PX = 1_200
/** By widget, and by its code. One that loads again keeps its height, or the text below would jump from under a press. */
const lastHeights = new Map<string, number>()
/** Browsers report it as an error when something that fits itself to its box resizes again. Nothing has failed. */
const RESIZE_NOTICE = 'ResizeObserver loop'
const OPAQUE_ORIGIN = 'null'
/** An opaque origin can't be named as a target. */
const ANY_ORIGIN = '*'

export const lastWidgetHeight = (key: string) => lastHeights.get(key) ?? MIN_HEIGHT_PX

type Options = {
  readonly onState?: (state: unknown) => void
  /** Names the widget and its code. With new code it begins low, since a frame never reports less than its own height. */
  readonly frameKey: string
}

/** The host's half of the protocol in `widget-messages.ts`. It hears only this frame, and only about this widget. */
export function useWidgetFrame(widgetId: string, iframeRef: RefObject<HTMLIFrameElement | null>, options: Options) {
  const [status, setStatus] = useState<'loading' | 'ready' | 'error'>('loading')
  const [height, setHeight] = useState(() => lastWidgetHeight(options.frameKey))
  const hasShakenHands = useRef(false)
  const onState = useEffectEvent((state: unknown) => options.onState?.(state))

  useEffect(() => {
    function onMessage({ origin, source, data }: MessageEvent) {
      const frame = iframeRef.current?.contentWindow
      if (origin !== OPAQUE_ORIGIN || !frame || source !== frame) return
      const message = WidgetBridgeMessageSchema.safeParse(data).data
      if (message?.widgetId !== widgetId) return

      switch (message.type) {
        case 'ready':
          hasShakenHands.current = true
          return frame.postMessage(buildWidgetReadyAckMessage(widgetId), ANY_ORIGIN)
        case 'height': {
          const reported = clamp(Math.round(message.height), MIN_HEIGHT_PX, MAX_HEIGHT_PX)
          lastHeights.set(widgetId, reported).set(options.frameKey, reported)
          setHeight(reported)
          return setStatus((before) => (before === 'error' ? before : 'ready'))
        }
        case 'state':
          return hasShakenHands.current && onState(message.state)
        case 'error':
          if (message.message?.startsWith(RESIZE_NOTICE)) return
          return setStatus('error')
      }
    }
    hasShakenHands.current = false
    window.addEventListener('message', onMessage)
    return () => window.removeEventListener('message', onMessage)
  }, [widgetId, iframeRef, options.frameKey])

  /** Gives whether the frame was there to take it. */
  function postData(payload: unknown): boolean {
    const frame = iframeRef.current?.contentWindow
    if (!frame || !hasShakenHands.current) return false
    frame.postMessage(buildWidgetHostDataMessage(widgetId, payload), ANY_ORIGIN)
    return true
  }

  return { status, height, postData }
}
