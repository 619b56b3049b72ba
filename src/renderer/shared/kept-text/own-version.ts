import { missingWidgets } from '../../../bridge/markdown/widget-envelopes'

const removedHere = new Set<string>()

/** Call it before the request: the answer may come after that of a save. */
export function noteWidgetRemoval(widgetId: string): void {
  removedHere.add(widgetId)
}

/**
 * Whether a save of `next` over `stored` replaces nobody's change, if this window sent or opened `own`. Removing a widget
 * changes the stored text by itself, which is no conflict, unless the save would bring back a colleague's removed widget.
 */
export function isOwnVersion(stored: string, own: string, next: string): boolean {
  const missing = missingWidgets(stored, own)
  return missing !== null && [...missing].every((widgetId) => removedHere.has(widgetId) || !next.includes(widgetId))
}
