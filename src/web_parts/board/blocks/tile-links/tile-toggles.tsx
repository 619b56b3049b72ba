import { createContext, useContext } from 'react'
import type { TileToggleRefusal } from './linked-tiles'

export type TileToggleState = { readonly checked: boolean; readonly refusal: TileToggleRefusal | null }

export type A2uiTileToggles = {
  /** Nothing for a figure without a tick box. */
  readonly stateOf: (tileId: string) => TileToggleState | undefined
  readonly toggle: (tileId: string) => void
  /** The charts that a figure's tick box shows. */
  readonly linkedCharts: ReadonlySet<string>
}

const TileToggles = createContext<A2uiTileToggles | null>(null)

export const A2uiTileToggleProvider = TileToggles.Provider

export function useA2uiTileToggles(): A2uiTileToggles | null {
  return useContext(TileToggles)
}
