import type { WidgetCode } from '../../../bridge/cortex/cortex-widget'

const keys = new WeakMap<WidgetCode, string>()

/** Tells one version of a widget's code from the next. It is the code's djb2 hash, in base 36. */
export function widgetCodeKey(widget: WidgetCode): string {
  const key = keys.get(widget) ?? djb2(`${widget.html} ${widget.css} ${widget.js}`).toString(36)
  keys.set(widget, key)
  return key
}

function djb2(text: string): number {
  let hash = 5381
  for (let at = 0; at < text.length; at++) hash = (hash * 33 + text.charCodeAt(at)) | 0
  return hash >>> 0
}
