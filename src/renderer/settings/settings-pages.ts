/*
 * Holds the settings pages as data: the menu's entries and each page's counterpart in the web app.
 * A page key ties them together. `SettingsPage` takes its title from the menu label, and looks up
 * the web page to offer once its content has reported that this is allowed.
 */
import type { SettingsIconName } from '../shared/icons/settings-icon'
import type { WebPageName } from '../shared/navigation/use-open-web-page'

/**
 * A new key needs an entry in `SETTINGS_WEB_PAGES` to compile, but nothing asks for one in the
 * menu.
 */
export type SettingsPageKey =
  | 'profile'
  | 'appearance'
  | 'notifications'
  | 'recording'
  | 'workspace'
  | 'team'
  | 'clients'
  | 'models'
  | 'billing'
  | 'usage'
  | 'desktop-app'

/**
 * Comparing `page` with null tells the two kinds apart, and only then can `web` be read.
 */
export type SettingsNavItem = { readonly label: string; readonly icon: SettingsIconName } & (
  | { readonly page: SettingsPageKey }
  /** Only in the web app. */
  | { readonly page: null; readonly web: WebPageName }
)

/** The settings menu in order: personal pages first, then the workspace's. */
export const SETTINGS_NAV: readonly SettingsNavItem[] = [
  { label: 'Profile', icon: 'user', page: 'profile' },
  { label: 'Appearance', icon: 'sun', page: 'appearance' },
  { label: 'Notifications', icon: 'bell', page: 'notifications' },
  { label: 'Recording', icon: 'mic', page: 'recording' },
  { label: 'Desktop app', icon: 'monitor', page: 'desktop-app' },
  { label: 'Workspace', icon: 'building', page: 'workspace' },
  { label: 'Team', icon: 'network', page: 'team' },
  { label: 'Clients', icon: 'folder', page: 'clients' },
  { label: 'Models', icon: 'sparkles', page: 'models' },
  { label: 'Billing', icon: 'note', page: 'billing' },
  { label: 'Usage', icon: 'dollar', page: 'usage' },
  { label: 'Integrations', icon: 'link', page: null, web: 'integrations' },
]

/** The matching page of the web app, which shows more and allows changes. */
export const SETTINGS_WEB_PAGES: Record<SettingsPageKey, WebPageName | null> = {
  profile: 'profile',
  appearance: null,
  notifications: null,
  recording: null,
  workspace: 'workspace',
  team: 'team',
  clients: 'clients',
  models: 'models',
  billing: 'billing',
  usage: 'usage',
  'desktop-app': null,
}

/**
 * 'desktop-app' gives "Desktop app". A key that is missing from the menu comes back as it is.
 */
export const settingsPageTitle = (page: SettingsPageKey) =>
  SETTINGS_NAV.find((item) => item.page === page)?.label ?? page
