/**
 * Holds the strip's wording, spoken and visible; the places in its messages count from one, so
 * callers add one to a list index first.
 */
export const STRIP_COPY = {
  dragTitle: (label: string) => `${label}, drag to reorder`,
  dragToReorder: 'Drag to reorder',
  keyboardHelp: 'To move it up or down the list, press Alt+Up or Alt+Down.',
  moved: (label: string, place: number, count: number) => `${label} moved to ${place} of ${count}`,
  pickedUp: (label: string) => `Picked up ${label}.`,
  over: (label: string, place: number, count: number) => `${label} is over position ${place} of ${count}.`,
  notMoved: (label: string) => `${label} was not moved.`,
}
