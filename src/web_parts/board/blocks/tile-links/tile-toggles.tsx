import { createContext, useContext } from 'react'

export type A2uiTileToggles = {
  /** `null` for a figure without a tick box. `refusal` says why it can't be ticked now. */
  readonly stateOf: (tileId: string) => { readonly checked: boolean; readonly refusal: string | null } | null
  readonly toggle: (tileId: string) => void
  /** The charts that a figure's tick box shows. */
  readonly linkedCharts: ReadonlySet<string>
}

const TileToggles = createContext<A2uiTileToggles | null>(null)

export const A2uiTileToggleProvider = TileToggles.Provider

export function useA2uiTileToggles(): A2uiTileToggles | null {
  return useContext(TileToggles)
}
