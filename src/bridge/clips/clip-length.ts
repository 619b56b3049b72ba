/*
 * Shows a clip's length as clock text, or a fixed phrase when `durationMs` is null.
 */
import { formatClock } from '../time/format-clock'
import type { Clip } from './clip'
import { CLIP_PANEL_COPY } from './clip-panel-copy'

export function clipLength({ durationMs }: Pick<Clip, 'durationMs'>): string {
  return durationMs === null ? CLIP_PANEL_COPY.lengthUnknown : formatClock(durationMs / 1000)
}
