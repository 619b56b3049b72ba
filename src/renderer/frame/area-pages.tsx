import type { ComponentType } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import type { RecorderState } from '../../bridge/recorder/recorder-state'
import { CallsPage } from '../calls/calls-page'
import { ScreenHeader } from '../shared/controls/screen-header'
import { NotBuiltYet } from '../shared/layout/not-built-yet'
import type { KeptPages } from '../shared/reads/kept-pages'
import type { RemoteStateView } from '../shared/reads/use-remote-state'
import { type AreaId, areaOf } from './areas'

export type AreaPageProps = {
  readonly user: AuthUser
  readonly recorder: RemoteStateView<RecorderState>
  /** Goes up by one whenever the live call is asked for. */
  readonly liveCallAsks: number
  readonly onNavigate: (area: AreaId) => void
}

type AreaContent = {
  readonly Page: ComponentType<AreaPageProps>
  /** Reads ahead, through the kept pages, what the page will ask for. */
  readonly prefetch?: (kept: KeptPages, workspace: string, userId: string) => void
}

/** An area joins the window with its line here. Its page draws into the column with `AreaColumnContent`. */
export const AREA_PAGES: { readonly [Area in Exclude<AreaId, 'settings'>]?: AreaContent } = {
  calls: { Page: CallsPage },
}

export function AreaPage({ area, ...props }: AreaPageProps & { area: Exclude<AreaId, 'settings'> }) {
  const Page = AREA_PAGES[area]?.Page
  if (Page) return <Page {...props} />
  return (
    <>
      <ScreenHeader title={areaOf(area).label} />
      <div className="px-4 sm:px-8">
        <NotBuiltYet />
      </div>
    </>
  )
}
