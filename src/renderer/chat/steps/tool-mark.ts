/**
 * Derives from a tool's name alone where its step went. `toolMark` tries the web tools, then the
 * table of prefixes, then the plain connector names, and the first match wins. `toolMarksOf` does
 * this for a list of names and keeps the different marks.
 */
const WEB_TOOLS = ['web_search', 'search_web', 'fetch_url', 'web_fetch']
const WEB_PREFIXES = ['firecrawl_']

/** Tried in this order. */
const PREFIXES = [
  ['google_ads_', 'googleads.svg'],
  ['google_analytics_', 'google_analytics.svg'],
  ['google_search_console_', 'google_search_console.svg'],
  ['google_business_profile_', 'google_business_profile.svg'],
  ['google_calendar_', 'google_calendar.svg'],
  ['google_sheets_', 'google_sheets.svg'],
  ['google_slides_', 'google_slides.svg'],
  ['googlecalendar_', 'google_calendar.svg'],
  ['googlesheets_', 'google_sheets.svg'],
  ['googleslides_', 'google_slides.svg'],
  ['googledocs_', 'googledocs.svg'],
  ['googledrive_', 'googledrive.svg'],
  ['googleads_', 'googleads.svg'],
  ['gcal_', 'google_calendar.svg'],
  ['gsc_', 'google_search_console.svg'],
  ['gbp_', 'google_business_profile.svg'],
  ['drive_', 'googledrive.svg'],
  ['docs_', 'googledocs.svg'],
  ['sheets_', 'google_sheets.svg'],
  ['slides_', 'google_slides.svg'],
  ['meta_ads_', 'meta.svg'],
  ['tiktok_ads_', 'tiktok-ads.svg'],
  ['tiktok_shop_', 'tiktok-shop.svg'],
  ['loop_subscriptions_', 'loop-subscriptions.png'],
  ['triple_whale_', 'triple_whale.svg'],
] as const

/** Connectors whose tools begin with their name, which also names their picture. */
// biome-ignore format: a list of words
const APPS = new Set([
  'ahrefs', 'airtable', 'apify', 'apollo', 'asana', 'attio', 'calendly', 'clickup', 'customerio',
  'deel', 'dropbox', 'facebook', 'fathom', 'figma', 'frameio', 'github', 'gmail', 'harvest',
  'highlevel', 'hiro', 'hubspot', 'instagram', 'jira', 'justworks', 'klaviyo', 'linear', 'linkedin',
  'mailchimp', 'melius', 'meta', 'monday', 'notion', 'omnisend', 'pandadoc', 'partnerstack', 'quickbooks',
  'recharge', 'reddit', 'rippling', 'salesforce', 'sendblue', 'shopify', 'slack', 'stripe', 'talvrenn',
  'tiktok', 'whatsapp', 'whop', 'windsor', 'woocommerce', 'x', 'youtube', 'zernio',
])
const PNG_APPS = new Set(['pushowl', 'attentive'])

/**
 * Not a file name, so compare a mark with it before building a picture's path.
 */
export const WEB_MARK = 'web'

/** Where a step went: `WEB_MARK`, the file name of a connector's picture, or null when it isn't known. */
export function toolMark(toolName: string): string | null {
  const name = toolName.trim().toLowerCase()
  // A web prefix also matches when nothing follows it, unlike the prefixes below.
  if (WEB_TOOLS.includes(name) || WEB_PREFIXES.some((prefix) => name.startsWith(prefix))) return WEB_MARK
  // Has to come before the connector names: 'tiktok_ads_report' would otherwise be cut to 'tiktok'
  // and get that picture.
  const prefixed = PREFIXES.find(([prefix]) => name.startsWith(prefix) && name !== prefix)
  if (prefixed) return prefixed[1]
  // Takes what stands before the first underscore, if something follows it. 'slack_post' gives
  // 'slack', while 'slack' and 'slack_' give an empty string, which is in neither set.
  const app = /^([^_]+)_./.exec(name)?.[1] ?? ''
  if (APPS.has(app)) return `${app}.svg`
  return PNG_APPS.has(app) ? `${app}.png` : null
}

/** The first `max` different marks. */
export function toolMarksOf(toolNames: readonly string[], max: number): string[] {
  // Unknown names become empty arrays and vanish. Repeats go before the cut, so `max` counts
  // different marks, in the order of first use.
  return [...new Set(toolNames.flatMap((name) => toolMark(name) ?? []))].slice(0, max)
}
