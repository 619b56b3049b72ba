import type { DashboardBrand } from '../charts/board-theme-props'

/** The workspace's logo over a board that wears its brand. */
// Not built yet.
export function DashboardBrandBand(_props: { readonly brand: DashboardBrand }) {
  return null
}
