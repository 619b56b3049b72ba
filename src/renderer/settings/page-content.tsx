/*
 * Turns a settings page key into the component to show. Each key maps to an import that sits
 * inside a function, so the page's module is asked for only when that function runs. The chosen
 * component gets the user and the recording flag, and pages with a single group are wrapped so
 * that their group title is hidden from view.
 */
import type { AuthUser } from '../../bridge/account/auth-state'
import { type LazyComponent, lazyComponent } from '../shared/layout/lazy-component'
import { OneGroupPage } from './page-pieces'
import type { SettingsPageKey } from './settings-pages'

export type PageProps = { readonly user: AuthUser; readonly recording: boolean }

const lazyPage = lazyComponent<PageProps>

/**
 * The mapped type asks for one entry per page key, so a new key doesn't compile until it has a
 * page here. Several keys may share a module: `profile` and `team` both come from people-settings.
 */
const PAGES: { readonly [Page in SettingsPageKey]: LazyComponent<PageProps> } = {
  profile: lazyPage(async () => (await import('./account/people-settings')).ProfileSettings),
  appearance: lazyPage(async () => (await import('./appearance-settings')).AppearanceSettings),
  notifications: lazyPage(async () => (await import('./notifications-settings')).NotificationsSettings),
  recording: lazyPage(async () => (await import('./recording/recording-settings')).RecordingPage),
  'desktop-app': lazyPage(async () => (await import('./desktop-app/desktop-app-settings')).DesktopAppSettings),
  workspace: lazyPage(async () => (await import('./account/workspace-settings')).WorkspaceSettings),
  team: lazyPage(async () => (await import('./account/people-settings')).TeamSettings),
  clients: lazyPage(async () => (await import('./account/workspace-settings')).ClientsSettings),
  models: lazyPage(async () => (await import('./account/workspace-settings')).ModelsSettings),
  billing: lazyPage(async () => (await import('./account/plan-settings')).BillingSettings),
  usage: lazyPage(async () => (await import('./account/plan-settings')).UsageSettings),
}

/** These pages have a single group, which the page title already names. */
const ONE_GROUP: readonly SettingsPageKey[] = ['profile', 'recording', 'clients']

export function PageContent({ page, ...props }: PageProps & { page: SettingsPageKey }) {
  const Page = PAGES[page]
  const content = <Page key={page} {...props} />
  return ONE_GROUP.includes(page) ? <OneGroupPage>{content}</OneGroupPage> : content
}
