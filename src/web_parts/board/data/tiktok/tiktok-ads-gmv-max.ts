/*
 * Reads a payload into one of three outcomes: figures that fit the schema, a known failure state,
 * or null for data that is neither. The table of sentences also defines which failure states
 * exist, because both the state type and the runtime check are taken from its keys. A failure can
 * then be turned into its sentence and, for some states, into an action.
 */
import { z } from 'zod'
import { isRecord } from '../../contract/bound-answer'

/** The figures of TikTok Ads GMV Max for a range of days, each beside the range before. */

const SOURCE = 'tiktok_ads.gmv_max'

export const TIKTOK_ADS_INTEGRATIONS_PATH = '/settings/integrations'
export const TIKTOK_ADS_CONNECT_LABEL = 'Connect TikTok Ads'
export const TIKTOK_ADS_RECONNECT_LABEL = 'Reconnect TikTok Ads'
export const TIKTOK_ADS_PREVIOUS_UNREADABLE_LABEL = 'Previous period couldn’t be read'
export const TIKTOK_ADS_NO_VALUE = '—'

/**
 * Adding a key here makes that state readable as a failure. "ok" must stay out, since a malformed
 * success would otherwise be taken for a failure.
 */
export const TIKTOK_ADS_GMV_MAX_STATE_SENTENCES = {
  not_connected: 'TikTok Ads isn’t connected. Connect it in Settings → Integrations.',
  not_linked:
    'No client with a TikTok Ads advertiser and shop linked is behind these figures yet. Link one from the client’s page.',
  not_linked_to_client: 'This board can only show the TikTok Ads advertiser and shop linked to its own client.',
  needs_reconnect: 'The TikTok Ads sign-in has expired or was revoked.',
  store_not_readable: 'The linked advertiser can no longer read this TikTok Shop.',
  rate_limited: 'TikTok is limiting requests right now. Try again in a few minutes.',
  temporarily_unavailable: 'TikTok Ads could not be reached. Try again in a few minutes.',
  request_refused: 'TikTok turned this request down, and trying again will not change that.',
  not_allowed: 'You do not have access to this workspace’s TikTok Ads connection.',
  unreadable_response: 'TikTok sent figures that could not be read, so none are shown.',
  invalid_range: 'These dates are not a valid range. The start must be on or before the end.',
} as const
export type TikTokAdsGmvMaxState = keyof typeof TIKTOK_ADS_GMV_MAX_STATE_SENTENCES

/**
 * Money is in whole cents, so 12.5 fails the schema. `roi` must be present but may be null.
 */
const figures = z.object({
  costCents: z.int(),
  salesCents: z.int(),
  orders: z.int(),
  roi: z.number().nullable(),
})
const range = z.object({ start: z.string(), end: z.string() })
/**
 * The previous range can be unreadable while the current one still shows. That variant is strict,
 * so an unreadable range that carries further keys refuses the payload.
 */
const payloadSchema = z.object({
  source: z.literal(SOURCE),
  state: z.literal('ok'),
  currency: z.string(),
  timezone: z.string(),
  range,
  previousRange: range,
  current: figures,
  previous: z.union([figures.extend({ state: z.literal('ok') }), z.strictObject({ state: z.literal('unreadable') })]),
  advertiserName: z.string(),
  shopName: z.string(),
})
export type TikTokAdsGmvMaxPayload = Readonly<z.infer<typeof payloadSchema>>
export type TikTokAdsGmvMaxFailure = { readonly source: typeof SOURCE; readonly state: TikTokAdsGmvMaxState }

export function extractTikTokAdsGmvMaxBoardPayload(
  data: unknown,
): TikTokAdsGmvMaxPayload | TikTokAdsGmvMaxFailure | null {
  // Success is tried first. A payload with state "ok" and a broken figure fails here, and then
  // fails the state check too, so it ends as null.
  const read = payloadSchema.safeParse(data)
  if (read.success) return read.data
  return isRecord(data) && data.source === SOURCE && isFailureState(data.state)
    ? tiktokAdsGmvMaxBoardFailure(data.state)
    : null
}

/**
 * Builds a fresh object, so other keys of the payload don't travel with a failure.
 */
function tiktokAdsGmvMaxBoardFailure(state: TikTokAdsGmvMaxState): TikTokAdsGmvMaxFailure {
  return { source: SOURCE, state }
}

/** What somebody can do about a failure, in the settings for integrations. */
export function tiktokAdsGmvMaxStateAction(state: TikTokAdsGmvMaxState): 'connect' | 'reconnect' | null {
  // States that neither of these two lines names, such as `rate_limited` or
  // `not_linked_to_client`, have no action and give null.
  if (state === 'needs_reconnect') return 'reconnect'
  return state === 'not_connected' || state === 'not_linked' ? 'connect' : null
}

function isFailureState(state: unknown): state is TikTokAdsGmvMaxState {
  // An own-key check keeps inherited names such as "toString" from passing as states.
  return typeof state === 'string' && Object.hasOwn(TIKTOK_ADS_GMV_MAX_STATE_SENTENCES, state)
}
