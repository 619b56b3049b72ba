import type { CSSProperties } from 'react'
import { A2UI_GRID_COLUMNS } from '../../spec/catalogue/column-spans'
import type { A2uiComponent } from '../../spec/catalogue/component-schema'
import { spansOf } from './root-segments'

/**
 * A board's body is a container. Its cards stand under each other until that is 42 rem wide, and then on the grid. So
 * the layout follows the body, not the window.
 */
export const BOARD_BODY_CLASS = '@container min-w-0'
export const BOARD_GRID_CLASS = 'grid grid-cols-1 gap-3.5 @2xl:grid-cols-12'
/** Its cells forget their own widths. */
const EQUAL_COLUMNS_CLASS = 'grid grid-cols-1 gap-3.5 *:col-auto! @2xl:grid-flow-col @2xl:auto-cols-[minmax(0,1fr)]'
const TILE_ROW_CLASS = 'grid grid-cols-2 gap-3.5 @2xl:grid-cols-(--tiles)'
const CELL_CLASS = 'min-w-0 @2xl:col-(--span)'

/** A message in a chat is too narrow for two cards. */
export function a2uiRowIsSideBySide(wide: boolean): boolean {
  return wide
}

export function a2uiColumnClass(wide: boolean): string {
  return wide ? 'flex min-w-0 flex-col gap-3.5' : 'flex min-w-0 flex-col gap-2'
}

type Box = { readonly className: string; readonly style?: CSSProperties }

/** The cell of a card, `span` columns wide. */
export function a2uiCellLayout(span: number): Box {
  return { className: CELL_CLASS, style: variables({ '--span': `span ${span} / span ${span}` }) }
}

export function a2uiTileRowLayout(count: number): Box {
  return { className: TILE_ROW_CLASS, style: variables({ '--tiles': `repeat(${count}, minmax(0, 1fr))` }) }
}

/** The cards that are left of a row share its whole width. `null` for a row that is laid out as usual. */
export function a2uiRowWithHiddenLayout(
  children: readonly A2uiComponent[],
  wide: boolean,
  hidden: ReadonlySet<string>,
): Box | null {
  const visible = children.filter(({ id }) => !hidden.has(id))
  const fills = spansOf(visible) >= A2UI_GRID_COLUMNS
  if (!a2uiRowIsSideBySide(wide) || visible.length === children.length || fills) return null
  return { className: EQUAL_COLUMNS_CLASS }
}

/** React's type has no variables. */
function variables(values: Readonly<Record<`--${string}`, string>>): CSSProperties {
  return values as CSSProperties
}
