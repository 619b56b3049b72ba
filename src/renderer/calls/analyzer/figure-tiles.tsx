/*
 * Draws an analyzer's key figures as a labelled list of tiles, two to a row and four once the
 * container is wide. A tile's suffix and detail are optional, and leave no empty element behind
 * when missing.
 */
import type { FigureTile } from '../../../bridge/calls/call-analyzer'
import { CALL_ANALYZER_COPY } from './call-analyzer-copy'

export const TILES_CLASS = 'grid grid-cols-2 gap-3 @lg:grid-cols-4'

export function FigureTiles({ tiles }: { readonly tiles: readonly FigureTile[] }) {
  // Without this, a screen reader would announce a labelled list that has nothing in it.
  if (tiles.length === 0) return null
  return (
    <ul aria-label={CALL_ANALYZER_COPY.figures} className={TILES_CLASS}>
      {tiles.map(({ id, label, value, suffix, detail }) => (
        <li key={id} className="rounded-card border border-border bg-surface p-3 @2xl:px-4">
          <p data-tip-cut className="truncate text-secondary type-caption">
            {label}
          </p>
          <p className="py-1 tabular-nums type-page wrap-anywhere">
            {value}
            {suffix && <span className="text-muted type-caption"> {suffix}</span>}
          </p>
          {detail && (
            <p data-tip-cut className="truncate text-muted type-caption">
              {detail}
            </p>
          )}
        </li>
      ))}
    </ul>
  )
}
