// What the head, the rows and the lines between them must agree on to form one table.
import type { CSSProperties } from 'react'
import type { ListColumn } from '../../controls/list-columns'

export const HEAD_HEIGHT_PX = 36
const END_TRACK_PX = 56
const INDENT_PX = 20
const INDENT_STEPS_MAX = 4

/** The scroll box. It is a size container, so `cqw` is a share of what is visible of the table. */
export const LIST_BOX_CLASS =
  '@container relative min-h-0 flex-1 scroll-pt-9 overflow-auto overscroll-contain border-border border-t outline-hidden [--title-width:clamp(20rem,42cqw,30rem)] [overflow-anchor:none]'

/** A row of cells, under a parent that has `gridStyle`. */
export const GRID_CLASS = 'grid grid-cols-(--list-grid)'

/** The first cell stays at the left edge. It covers the cells that scroll under it, so it repeats the row's tint. */
export const TITLE_CELL_CLASS =
  'sticky left-0 z-1 flex min-w-0 items-center bg-page bg-[linear-gradient(var(--row-tint,transparent)_0_0)] pr-1 pl-8 shadow-[1px_0_var(--divider)] any-pointer-coarse:pl-11'

/** A control in a cell. The margin keeps it clear of the fixed first cell when the focus scrolls to it. */
export const CELL_CONTROL_CLASS = 'scroll-ml-(--title-width) -outline-offset-2'

/** A line without cells. It stays in view when the table scrolls sideways. `cqw` includes the vertical scroll bar. */
export const LINE_CLASS =
  'sticky left-0 flex h-full w-[100cqw] max-w-full items-center gap-2 pr-4 pl-8 sm:pr-8 any-pointer-coarse:pl-11'

/** The square in which a row's or a head's caret stands. */
export const CARET_CLASS = 'grid size-6 shrink-0 place-items-center rounded-control text-secondary'

export function gridStyle(columns: readonly ListColumn[]): CSSProperties & Record<'--list-grid', string> {
  const tracks = [...columns.map(({ width }) => width), END_TRACK_PX]
  return {
    '--list-grid': `minmax(var(--title-width), 1fr) ${tracks.map((width) => `${width}px`).join(' ')}`,
    minWidth: `calc(var(--title-width) + ${tracks.reduce((sum, width) => sum + width)}px)`,
  }
}

export const indentOf = (depth: number) => Math.min(depth, INDENT_STEPS_MAX) * INDENT_PX
