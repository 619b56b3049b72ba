export const CORNERS = ['top-left', 'top-right', 'bottom-left', 'bottom-right'] as const

export type Corner = (typeof CORNERS)[number]
export type Point = { readonly x: number; readonly y: number }
export type Size = { readonly width: number; readonly height: number }
export type Rect = Point & Size

/**
 * The part of a screen to record, measured from that screen's top left corner. While "picking" its window takes the
 * mouse; once "picked" a clip of it is being made, and the window only frames it.
 */
export type ClipAreaState =
  | { readonly status: 'none' }
  | { readonly status: 'picking' | 'picked'; readonly area: Rect | null; readonly screen: Size }

export function pickedArea(state: ClipAreaState): Rect | null {
  return state.status === 'none' ? null : state.area
}

export const isLeft = (corner: Corner) => corner.endsWith('left')
export const isTop = (corner: Corner) => corner.startsWith('top')
