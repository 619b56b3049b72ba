import type { KeptPages } from '../shared/reads/kept-pages'
import { preloadBoardRenderer } from './loaded-board'
import { prefetchDashboards } from './use-dashboards'

/** The list, and the code that draws a board, which is the longer wait. */
export const prefetchDashboardsArea = (kept: KeptPages, workspace: string) =>
  Promise.all([prefetchDashboards(kept, workspace), preloadBoardRenderer()])
