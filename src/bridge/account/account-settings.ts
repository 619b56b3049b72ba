/*
 * Describes, as read-only types without any runtime check, what is known about a person, their
 * team and workspace, and its billing, usage and model. A null marks a value that may be missing,
 * so readers have to handle it. Unions with a `kind` or `status` carry figures or a payload only
 * in the variants that have them. Billing embeds the credit meter, and usage builds both of its
 * breakdowns from the same kind of line.
 */
import type { Refusal, ServiceAnswer } from '../service-answer'

/** For what only owners and admins may read. */
export type OwnersAnswer<Payload> = ServiceAnswer<Payload> | { readonly status: 'owners-and-admins-only' }

export type Profile = {
  readonly name: string | null
  readonly email: string
  readonly photo: string | null
  readonly role: string
  readonly timeZone: string
}

export type TeamMember = {
  readonly userId: string
  readonly name: string | null
  readonly email: string | null
  readonly role: string | null
  readonly photo: string | null
}

export type WorkspaceDetails = {
  readonly name: string
  readonly url: string | null
  readonly timeZone: string
  readonly weekStart: string | null
}

/** Credits of the current month. */
export type CreditMeter =
  | { readonly kind: 'metered'; readonly used: number; readonly total: number; readonly estimated: boolean }
  | { readonly kind: 'exempt'; readonly used: number; readonly estimated: boolean }
  | { readonly kind: 'unlimited' | 'unavailable' }

/**
 * Check `meter.kind` before reading credits: `used` exists for metered and exempt plans, `total`
 * for metered ones alone.
 */
export type Billing = {
  readonly planName: string
  readonly meter: CreditMeter
  readonly seats: number | null
  /** A calendar day. */
  readonly renewsOn: string | null
}

export type CreditLine = { readonly label: string; readonly detail: string | null; readonly credits: number }

export type Usage = {
  readonly from: string
  readonly to: string
  readonly includesEstimated: boolean
  readonly workspaceCredits: number
  /** "own": the person sees only their own share. */
  readonly scope: 'own' | 'workspace'
  readonly ownCredits: number | null
  readonly byPerson: readonly CreditLine[]
  readonly byAgent: readonly CreditLine[]
}

export type ModelSettings = {
  readonly defaultModel: string
  readonly isPlatformDefault: boolean
  readonly onOwnGateway: boolean
}

/** The photos that every screen shows, keyed by user id in lower case. */
export type PeopleFaces = { readonly own: string | null; readonly people: Readonly<Record<string, string>> }
export type FacesAnswer = { readonly status: 'ok'; readonly faces: PeopleFaces } | Refusal
