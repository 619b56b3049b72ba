/*
 * Gathers all domains of the platform in one list and derives the start options from it, once as
 * values and once as a type. Adding a domain to the list is therefore enough for its options to
 * get their help and to be accepted by the type.
 */
import { accountDomain } from './account/account-routes'
import { actionsDomain } from './actions/actions-domain'
import { agentsDomain } from './agents/agents-domain'
import { callsDomain } from './calls/calls-domain'
import { chatDomain } from './chat/chat-domain'
import { clipsDomain } from './clips/clips-domain'
import { cortexDomain } from './cortex/cortex-domain'
import { dashboardsDomain } from './dashboards/dashboards-domain'
import type { Domain } from './domain'
import { emailDomain } from './email/email-domain'
import { inboxDomain } from './inbox/inbox-domain'
import { meetingsDomain } from './meetings/meetings-domain'
import { pageLinksDomain } from './page_links/page-link-routes'
import { panesDomain } from './panes/panes-domain'
import { recorderDomain } from './recorder/recorder-domain'
import { signInDomain } from './sign_in/sign-in-routes'
import { storageDomain } from './storage/picture-routes'
import { tasksDomain } from './tasks/tasks-domain'
import { webAppDomain } from './web_app/web-page-routes'
import { widgetsDomain } from './widgets/widget-routes'

// biome-ignore format: one line per domain, in alphabetical order, keeps merges simple
const LISTED = [
  accountDomain,
  actionsDomain,
  agentsDomain,
  callsDomain,
  chatDomain,
  clipsDomain,
  cortexDomain,
  dashboardsDomain,
  emailDomain,
  inboxDomain,
  pageLinksDomain,
  meetingsDomain,
  panesDomain,
  recorderDomain,
  signInDomain,
  storageDomain,
  tasksDomain,
  webAppDomain,
  widgetsDomain,
] as const

/**
 * The same list under the wider type, for code that loops over domains. `LISTED` keeps the exact
 * types, as `Domain` alone would turn the option names into plain strings.
 */
export const DOMAINS: readonly Domain[] = LISTED

/** The help of every start option, by its name. */
export const START_OPTIONS = Object.fromEntries(DOMAINS.flatMap(({ options = {} }) => Object.entries(options)))

/**
 * Each option is an optional number, named after a key in some domain's `options`.
 */
export type StartOptions = { readonly [Name in OptionName<(typeof LISTED)[number]>]?: number }

/**
 * The condition is applied to each domain of the union in turn: one with `options: { calls: '…' }`
 * gives `'calls'`, and one without options gives nothing.
 */
type OptionName<Listed> = Listed extends { options: infer Options } ? keyof Options : never
