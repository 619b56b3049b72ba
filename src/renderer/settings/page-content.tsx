import type { AuthUser } from '../../bridge/account/auth-state'
import type { LazyComponent } from '../shared/layout/lazy-component'
import { NotBuiltYet } from '../shared/layout/not-built-yet'
import { TitlesShown } from './section'
import type { SettingsPageKey } from './settings-pages'

export type PageProps = { readonly user: AuthUser; readonly recording: boolean }

/** One line per page: `profile: lazyComponent(async () => (await import('./profile/profile-page')).ProfilePage)`. */
const PAGES: { readonly [Page in SettingsPageKey]?: LazyComponent<PageProps> } = {}

/** These pages have a single group, which the page title already names. */
const ONE_GROUP: readonly SettingsPageKey[] = ['profile', 'recording', 'clients']

export function PageContent({ page, ...props }: PageProps & { page: SettingsPageKey }) {
  const Page = PAGES[page] ?? NotBuiltYet
  return (
    <TitlesShown value={!ONE_GROUP.includes(page)}>
      <Page key={page} {...props} />
    </TitlesShown>
  )
}
