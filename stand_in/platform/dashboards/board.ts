import type { DashboardDetail } from '../../../src/bridge/dashboards/dashboards'
import type { Person } from '../company/people'
import type { Caller } from '../route'
import type { PlatformState } from '../state'

/** One dashboard, exported as `BOARD` by a file in `boards`. */
export type Board = {
  readonly name: string
  /** Whose dashboard it is, at Tidewell. */
  readonly owner: Person
  readonly sharedWith: 'everybody' | readonly Person[]
  /** The web app can copy it for a client. */
  readonly copyForClient?: boolean
  /** It only shows what a dashboard can do, so it's listed after the company's own. */
  readonly isSpecimen?: boolean
  readonly pages: readonly [BoardPage, ...BoardPage[]]
}

export type BoardPage = {
  readonly name: string
  /** The app can't draw this page. Without this mark, the journeys fail when they see it replaced. */
  readonly fallback?: boolean
  /** This page's part of the answer, worked out for the caller at every read. */
  readonly read: (state: PlatformState, caller: Caller) => PageContent | Promise<PageContent>
}

/** What is left out is empty. `kind` is "layout" unless given. */
export type PageContent = Partial<Pick<DashboardDetail, 'kind' | 'rows' | 'draw' | 'fixedCards' | 'promoTracker'>>
