/*
 * Draws the windows that can be recorded as a three-column grid of radio tiles, or shows loading
 * placeholders, a failure with a retry or a line of text when there are no tiles to draw. The
 * picked id belongs to the parent, which hears of a click through `onPick`. The grid itself
 * remembers only which tile has the focus, and derives from it the one tile that Tab can reach. A
 * key press goes from a tile to the grid, which works out the target index and focuses that tile.
 */
import { AppWindow, Check } from 'lucide-react'
import { type ComponentProps, type KeyboardEvent, useId, useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import { CLIP_PANEL_COPY as COPY } from '../../../bridge/clips/clip-panel-copy'
import type { ClipWindow } from '../../../bridge/clips/clip-recording'
import type { Setup } from '../../../bridge/clips/clip-setup'
import { cx } from '../../shared/cx'
import { choiceClass, ListFailed } from './panel-pieces'
import type { Retryable } from './use-clip-lists'

/**
 * The `grid-cols-3` classes below repeat this number. If the two differ, ArrowUp and ArrowDown no
 * longer stay in their column.
 */
const TILE_COLUMNS = 3
const PLACEHOLDERS = ['first', 'second', 'third']
/**
 * Distances in list order. The clamp in `tileMove` cuts the infinite ones to the first and the
 * last index.
 */
const TILE_STEPS: Readonly<Record<string, number>> = {
  ArrowRight: 1,
  ArrowLeft: -1,
  ArrowDown: TILE_COLUMNS,
  ArrowUp: -TILE_COLUMNS,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

type Picking = { pickedId: string; onPick: (windowId: string) => void }

export function WindowTiles({ windows, ...picking }: Picking & { windows: Retryable<Setup['windows']> }) {
  const headingId = useId()
  return (
    <section className="grid grid-cols-1 gap-1.5">
      <h2 id={headingId} className="text-notch-faint type-caption">
        {COPY.window}
      </h2>
      {windows.status === 'failed' && <ListFailed message={COPY.windowsFailed} onRetry={windows.retry} />}
      {windows.status === 'loading' && <LoadingTiles />}
      {windows.status === 'ready' &&
        (windows.items.length > 0 ? (
          <TileGrid windows={windows.items} labelledBy={headingId} {...picking} />
        ) : (
          <p className="text-notch-faint">{COPY.noWindows}</p>
        ))}
    </section>
  )
}

function LoadingTiles() {
  return (
    <>
      <p role="status" className="text-notch-faint type-caption">
        {COPY.loading}
      </p>
      <div aria-hidden className="grid grid-cols-3 gap-2 motion-safe:animate-pulse">
        {PLACEHOLDERS.map((key) => (
          <div key={key} className="grid gap-2">
            <div className="aspect-video rounded-control bg-notch-button" />
            <div className="h-3 w-2/3 rounded-full bg-notch-button" />
          </div>
        ))}
      </div>
    </>
  )
}

/** One tab stop. The arrows move the focus without picking. */
function TileGrid({
  windows,
  labelledBy,
  pickedId,
  onPick,
}: Picking & { windows: readonly ClipWindow[]; labelledBy: string }) {
  const [activeId, setActiveId] = useState<string | null>(null)
  const listed = (id: string | null) => windows.find((window) => window.id === id)
  // A focused window that has closed is no longer found, so the tab stop falls back to the picked
  // tile, then to the first. `WindowTiles` doesn't render this grid for an empty list, so there is
  // a first.
  const tabStop = listed(activeId) ?? listed(pickedId) ?? windows[0]

  function onKeyDown(event: KeyboardEvent<HTMLElement>, index: number) {
    const next = tileMove(event.key, index, windows.length)
    if (next === null) return
    // Also at an edge, where the focus stays put, the key must not scroll the grid.
    event.preventDefault()
    // The index fits because each tile is a single button, in the order of `windows`. A second
    // button inside a tile would shift it.
    event.currentTarget.parentElement?.querySelectorAll('button')[next]?.focus()
  }

  // React's `onBlur` bubbles, so it also runs when the focus goes from tile to tile, and the next
  // tile's `onFocus` then sets the id again. It stays null only once the focus has left the grid,
  // so that Tab comes back to the picked tile.
  return (
    <div
      role="radiogroup"
      aria-labelledby={labelledBy}
      onBlur={() => setActiveId(null)}
      className="grid max-h-60 grid-cols-3 gap-2 overflow-y-auto"
    >
      {windows.map((window, index) => (
        <WindowTile
          key={window.id}
          window={window}
          isPicked={window.id === pickedId}
          tabIndex={window === tabStop ? 0 : -1}
          onClick={() => onPick(window.id)}
          onFocus={() => setActiveId(window.id)}
          onKeyDown={(event) => onKeyDown(event, index)}
        />
      ))}
    </div>
  )
}

/**
 * With 5 windows, ArrowDown goes from index 1 to 4, and from 3 to 6, which is cut to 4. Null
 * leaves the key to the browser, so Enter and Space still click the tile.
 */
function tileMove(key: string, index: number, count: number): number | null {
  const step = TILE_STEPS[key]
  return step === undefined ? null : clamp(index + step, 0, count - 1)
}

/**
 * `rest` carries the tab index and the handlers of the grid. It is spread before `className`, so
 * it can't replace the tile's look.
 */
function WindowTile({
  window,
  isPicked,
  ...rest
}: ComponentProps<'button'> & { window: ClipWindow; isPicked: boolean }) {
  const { app, name, preview, icon } = window
  return (
    // biome-ignore lint/a11y/useSemanticElements: a native radio would be picked by the arrow keys
    <button
      type="button"
      role="radio"
      aria-checked={isPicked}
      aria-label={COPY.windowTile(app, name)}
      data-tip={name}
      {...rest}
      className={cx(choiceClass(isPicked), 'grid grid-cols-1 gap-1.5 p-1.5 -outline-offset-2')}
    >
      <span className="relative grid aspect-video place-items-center overflow-hidden rounded-control bg-notch">
        {preview ? (
          <img alt="" src={preview} className="absolute size-full object-contain" />
        ) : (
          <AppIcon icon={icon} size={32} />
        )}
        {isPicked && <PickedMark />}
      </span>
      <span className="flex items-center gap-1.5">
        <AppIcon icon={icon} size={16} />
        <span dir="auto" className="truncate type-caption">
          {name}
        </span>
      </span>
    </button>
  )
}

function AppIcon({ icon, size }: { icon: string | null; size: number }) {
  if (icon) return <img alt="" src={icon} width={size} height={size} className="shrink-0" />
  return <AppWindow aria-hidden size={size} strokeWidth={1.5} className="shrink-0 text-notch-faint" />
}

/**
 * Hidden from screen readers, as `aria-checked` on the tile already tells them.
 */
function PickedMark() {
  return (
    <span
      aria-hidden
      className="absolute top-1 right-1 grid size-4.5 place-items-center rounded-full bg-notch-text text-notch ring-1 ring-notch"
    >
      <Check size={12} strokeWidth={3} />
    </span>
  )
}
