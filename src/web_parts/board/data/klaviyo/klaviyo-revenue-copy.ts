/**
 * Keeps the sentences about Klaviyo revenue and maps each client status to the one that explains
 * missing figures. A raw status goes through isKlaviyoRevenueStatus first, and
 * klaviyoRevenueStatusMessage then looks it up. The status list drives both the type and the
 * runtime check.
 */
export const KLAVIYO_SOURCE_LABEL = 'Klaviyo'

const KLAVIYO_REVENUE_BUSY = 'Klaviyo is busy right now. Try again in a minute.'
const KLAVIYO_REVENUE_UNAVAILABLE = 'Klaviyo couldn’t be read right now.'
const KLAVIYO_REVENUE_UNSUPPORTED = 'This Klaviyo account doesn’t report revenue by campaign and flow.'
export const KLAVIYO_REVENUE_NO_DATA = 'Klaviyo reported no revenue for these dates.'
export const KLAVIYO_REVENUE_NO_ACCESS = 'You don’t have access to this client’s Klaviyo account.'

/** How the server words a missing share of owned revenue. */
export const OWNED_PCT_UNAVAILABLE_COPY = {
  no_store: 'There is no store to compare the Klaviyo revenue with.',
  some_clients_no_store: 'Some clients have no store, so there is no share over all of them. See it by client.',
  no_sales: 'The store sold nothing in these dates, so there is no share.',
  different_currencies: 'Klaviyo and the store report in different currencies, so there is no share.',
} as const

const KLAVIYO_REVENUE_STATUSES = [
  'ok',
  'busy',
  'unavailable',
  'unsupported',
  'no_permission',
  'empty',
  'no_access',
] as const
export type KlaviyoRevenueStatus = (typeof KLAVIYO_REVENUE_STATUSES)[number]

/**
 * The Record type stops compilation when a status has no entry. The null of "ok" lets a caller go
 * on with ?? to a more specific note.
 */
const STATUS_MESSAGES: Readonly<Record<KlaviyoRevenueStatus, string | null>> = {
  ok: null,
  busy: KLAVIYO_REVENUE_BUSY,
  unavailable: KLAVIYO_REVENUE_UNAVAILABLE,
  unsupported: KLAVIYO_REVENUE_UNSUPPORTED,
  no_permission: missingPermissionMessage(KLAVIYO_SOURCE_LABEL),
  empty: KLAVIYO_REVENUE_NO_DATA,
  no_access: KLAVIYO_REVENUE_NO_ACCESS,
}

/**
 * The match is exact, so "OK" or a missing status fails.
 */
export function isKlaviyoRevenueStatus(value: unknown): value is KlaviyoRevenueStatus {
  return KLAVIYO_REVENUE_STATUSES.some((status) => status === value)
}

/** Why a client has no figures. Nothing for one that has them. */
export function klaviyoRevenueStatusMessage(status: KlaviyoRevenueStatus): string | null {
  // The type already rules this out, but a cast value can get here. The lookup would then give
  // undefined, which a caller's ?? treats like "ok", and the gap would go unnoticed.
  if (!isKlaviyoRevenueStatus(status)) throw new Error(`klaviyo.revenue: no sentence for status "${String(status)}"`)
  return STATUS_MESSAGES[status]
}

function missingPermissionMessage(connectorName: string): string {
  return `The ${connectorName} connection lacks a permission that these figures need. Connect it again to grant it.`
}
