import { WIDGET_FRAME_MARKER, WIDGET_HOST_MARKER } from './widget-messages'

/** Inline code runs, and nothing reaches the network. */
export const WIDGET_POLICY = [
  "default-src 'none'",
  "script-src 'unsafe-inline' 'unsafe-eval'",
  "style-src 'unsafe-inline'",
  'img-src data:',
  'font-src data:',
  'media-src data:',
  "form-action 'none'",
  "base-uri 'none'",
].join('; ')

/** Without same-origin rights, the frame's origin is opaque. */
export const WIDGET_SANDBOX = 'allow-scripts'

/** No content policy covers WebRTC. This runs first, since the widget's markup may hold scripts too. */
const REMOVE_WEBRTC = 'delete window.RTCPeerConnection; delete window.webkitRTCPeerConnection'

const READY_INTERVAL_MS = 100
const READY_ATTEMPTS = 30

type Widget = {
  readonly widgetId: string
  readonly html: string
  readonly css: string
  readonly js: string
  readonly state: unknown
  readonly data: unknown
}

/** A widget's page: its code behind the policy, and the frame's half of the protocol. */
export function composeWidgetSrcdoc(widget: Widget): string {
  return [
    '<!doctype html>',
    '<html>',
    '<head>',
    '<meta charset="utf-8">',
    `<meta http-equiv="Content-Security-Policy" content="${WIDGET_POLICY}">`,
    scriptElement(REMOVE_WEBRTC),
    '<style>html,body{margin:0;padding:0}</style>',
    `<style>${widget.css.replace(/<(?=\/style)/gi, '<\\')}</style>`,
    '</head>',
    '<body>',
    widget.html,
    scriptElement(bootstrap(widget)),
    scriptElement(widget.js),
    '</body>',
    '</html>',
  ].join('\n')
}

/** A closing tag would end the element early. After "<!--" and an opening tag, the real closing tag would not end it. */
function scriptElement(code: string): string {
  return `<script>${code.replace(/<(?=\/script)/gi, '<\\').replaceAll('<!--', '\\x3C!--')}</script>`
}

const inlineJson = (value: unknown) => JSON.stringify(value ?? null).replaceAll('<', '\\u003c')

/** As text rather than a function's source, which a bundler would rewrite. */
function bootstrap({ widgetId, state, data }: Widget): string {
  return `(() => {
  const widgetId = ${inlineJson(widgetId)}
  const post = (type, fields) => {
    try {
      parent.postMessage({ source: '${WIDGET_FRAME_MARKER}', type, widgetId, ...fields }, '*')
    } catch {}
  }
  addEventListener('error', (event) => post('error', { message: event.message || 'Script error' }))

  const measure = () =>
    post('height', { height: Math.max(document.documentElement?.scrollHeight ?? 0, document.body?.scrollHeight ?? 0) })
  if (window.ResizeObserver) new ResizeObserver(measure).observe(document.documentElement)
  addEventListener('load', measure)
  setTimeout(measure)

  const handlers = []
  const vemra = {
    state: ${inlineJson(state)},
    data: ${inlineJson(data)},
    saveState: (state) => post('state', { state }),
    onData: (handler) => void (typeof handler === 'function' && handlers.push(handler)),
  }
  window.vemra = vemra

  let readyLoop
  addEventListener('message', ({ source, data: message }) => {
    if (source !== parent || message?.source !== '${WIDGET_HOST_MARKER}' || message.widgetId !== widgetId) return
    if (message.type === 'ready-ack') clearInterval(readyLoop)
    if (message.type !== 'data') return
    vemra.data = message.payload
    for (const handler of handlers) {
      try {
        handler(message.payload)
      } catch (error) {
        setTimeout(() => { throw error })
      }
    }
  })

  const startReadyLoop = () => {
    let attempts = 0
    clearInterval(readyLoop)
    readyLoop = setInterval(() => (++attempts > ${READY_ATTEMPTS} ? clearInterval(readyLoop) : post('ready')), ${READY_INTERVAL_MS})
    post('ready')
  }
  addEventListener('load', startReadyLoop)
  startReadyLoop()
})()`
}
