/*
 * Answers the desktop app's questions about the signed-in person, their team, and the workspace's
 * settings, billing, models and usage. The routes combine the company's people and agents with
 * fixed account data, looked up by workspace name. Roles shape the answers: guests get a reduced
 * team list, workspace settings, billing and models are refused to anyone but owners and admins,
 * and usage narrows to the person's own share. Dates are days in UTC, reckoned from the platform's
 * clock.
 */
import type { Company, Role } from '../company/create-company'
import type { Person } from '../company/people'
import type { Domain } from '../domain'
import { json, type ProductRoute, refuse } from '../route'
import type { PlatformState } from '../state'
import { photoAddress } from '../storage/picture-routes'
import { WORKSPACE_ACCOUNTS, type WorkspaceAccount } from './workspace-accounts'

const LISTED_ROWS = 6

export const accountDomain = { productRoutes: accountRoutes } satisfies Domain

function accountRoutes({ company, backendUrl, now }: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: '/api/desktop/me',
      answer: ({ person, role }) =>
        json({
          name: person.name,
          email: person.email,
          avatarUrl: photoAddress(backendUrl, person),
          role,
          timezone: person.timeZone,
        }),
    },
    {
      method: 'GET',
      path: '/api/desktop/team',
      answer({ workspace, role: viewerRole }) {
        const isGuest = viewerRole === 'guest' // Guests see faces and names only.
        const members = company.people.flatMap((person) => {
          const membership = company.membershipsOf(person).find((found) => found.workspace === workspace)
          // An empty array makes `flatMap` leave out people who don't belong to this workspace.
          if (!membership) return []
          const { id: userId, name, email, job } = person
          const avatarUrl = photoAddress(backendUrl, person)
          return { userId, name, email: isGuest ? null : email, role: isGuest ? null : membership.role, job, avatarUrl }
        })
        return json({ members })
      },
    },
    adminsOnly('/api/desktop/workspace', ({ url, timeZone, weekStart }, name) => ({
      name,
      url,
      timezone: timeZone,
      weekStart,
    })),
    adminsOnly('/api/desktop/billing', ({ plan, monthlyCredits, seats, spent }) => {
      // Adds up everyone's credits and those of scheduled work, across all agents.
      const used = sum([...spent.values()].flat())
      // A workspace without a monthly limit is exempt and has no renewal day. Otherwise it renews
      // on the first of next month.
      return {
        plan: { name: plan },
        usage:
          monthlyCredits === null
            ? { kind: 'exempt', used, estimated: false }
            : { kind: 'metered', used, total: monthlyCredits, estimated: true },
        seats,
        renewsOn: monthlyCredits === null ? null : dayOf(startOfMonth(now(), 1)),
      }
    }),
    adminsOnly('/api/desktop/models', ({ model }) => model),
    {
      method: 'GET',
      path: '/api/desktop/usage',
      answer: ({ workspace, person, role }) =>
        json({
          from: dayOf(startOfMonth(now(), 0)),
          to: dayOf(now()),
          ...usageOf(accountOf(workspace.name), company.agents, isAdmin(role) ? null : person),
        }),
    },
  ]
}

/**
 * The role is checked before the account is looked up, so other members get a 403 and `toBody`
 * never runs for them.
 */
function adminsOnly(path: string, toBody: (account: WorkspaceAccount, workspaceName: string) => object): ProductRoute {
  return {
    method: 'GET',
    path,
    answer: ({ role, workspace: { name } }) =>
      isAdmin(role) ? json(toBody(accountOf(name), name)) : refuse(403, 'admin_only'),
  }
}

function isAdmin(role: Role) {
  return role === 'owner' || role === 'admin'
}

/**
 * Throws for a workspace without an entry, so callers needn't handle a missing account.
 */
function accountOf(workspaceName: string): WorkspaceAccount {
  const account = WORKSPACE_ACCOUNTS[workspaceName]
  if (!account) throw new Error(`${workspaceName} has no account`)
  return account
}

/** With a viewer, their own share alone is broken down. */
function usageOf({ spent }: WorkspaceAccount, agents: Company['agents'], viewer: Person | null) {
  // Compares by identity, so the viewer must be the very object that is the key in `spent`. For a
  // viewer, scheduled work drops out too, and with it the `unassigned` entry.
  const shown = [...spent].filter(([spender]) => !viewer || spender === viewer)
  const people = shown.flatMap(([spender, credits]) =>
    spender === 'schedule' ? [] : { label: spender.name, detail: spender.job, credits: sum(credits) },
  )
  const scheduled = shown.find(([spender]) => spender === 'schedule')
  // An agent's position in the company's list is its index in every credits array, so the two
  // orders must match. A missing entry counts as 0.
  const work = agents.map(({ name, purpose }, agent) => ({
    label: name,
    detail: purpose,
    credits: sum(shown.map(([, credits]) => credits[agent] ?? 0)),
  }))
  // `workspaceCredits` covers the whole workspace even for a viewer. `ownCredits` is null without
  // a viewer, and 0 for one who spent nothing.
  return {
    includesEstimated: true,
    workspaceCredits: sum([...spent.values()].flat()),
    scope: viewer ? 'own' : 'workspace',
    ownCredits: viewer && sum(spent.get(viewer) ?? []),
    byPerson: {
      ...tab(people),
      ...(scheduled && { unassigned: { label: 'On a schedule', credits: sum(scheduled[1]) } }),
    },
    byAgent: tab(work),
  }
}

/**
 * Drops lines without credits, lists the largest first and folds the others into one total. For an
 * admin of Tidewell Acoustics, twelve people spent credits: six are listed, from 411 down to 269,
 * and the rest is a count of 6 with 682 credits.
 */
function tab(lines: readonly { label: string; detail: string | null; credits: number }[]) {
  const sorted = lines.filter(({ credits }) => credits > 0).sort((a, b) => b.credits - a.credits)
  const rest = sorted.slice(LISTED_ROWS)
  return {
    rows: sorted.slice(0, LISTED_ROWS),
    ...(rest.length > 0 && { rest: { count: rest.length, credits: sum(rest.map(({ credits }) => credits)) } }),
  }
}

function sum(amounts: readonly number[]) {
  return amounts.reduce((total, amount) => total + amount, 0)
}

function startOfMonth(at: number, monthsAhead: number) {
  const date = new Date(at)
  // `Date.UTC` carries month 12 over into January of the next year, so a date in December needs no
  // special case.
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + monthsAhead, 1)
}

function dayOf(at: number) {
  return new Date(at).toISOString().slice(0, 10)
}
