/*
 * Turns a connector type or a report slug into the name and the icon a reader sees. A key is first
 * sought in the connector table; failing that, the slug table translates it to a connector type,
 * which is sought in the same connector table. The name lookup then tries the sources without a
 * connector and ends with the key itself, while the icon lookup ends with null. The tables are
 * constant and the lookups keep no state, so they can be called in any order.
 */
import { ownEntry } from '../contract/surface-spec'

export interface ConnectorPresentation {
  readonly name: string
  readonly iconPath: string
}

/**
 * The file name is passed in full because the key doesn't settle it: `google_ads` uses
 * `googleads.svg`, `google_sheets` uses `google_sheets.svg`, and a few icons are png. A test
 * compares these paths with the icon folder, so a new entry needs its own file there.
 */
const icon = (name: string, file: string): ConnectorPresentation => ({ name, iconPath: `./connector-icons/${file}` })

/** How each connector is called and drawn. Types come from payloads: look them up with `presentationForKey`. */
export const CONNECTOR_PRESENTATION: Readonly<Record<string, ConnectorPresentation>> = {
  ahrefs: icon('Ahrefs', 'ahrefs.svg'),
  airtable: icon('Airtable', 'airtable.svg'),
  apify: icon('Apify', 'apify.svg'),
  apollo: icon('Apollo', 'apollo.svg'),
  asana: icon('Asana', 'asana.svg'),
  attentive: icon('Attentive', 'attentive.png'),
  attio: icon('Attio', 'attio.svg'),
  calendly: icon('Calendly', 'calendly.svg'),
  clickup: icon('ClickUp', 'clickup.svg'),
  custom_mcp: icon('Custom MCP', 'custom-mcp.svg'),
  customerio: icon('Customer.io', 'customerio.svg'),
  deel: icon('Deel', 'deel.svg'),
  dropbox: icon('Dropbox', 'dropbox.svg'),
  facebook: icon('Facebook', 'facebook.svg'),
  fathom: icon('Fathom', 'fathom.svg'),
  figma: icon('Figma', 'figma.svg'),
  frameio: icon('Frame.io', 'frameio.svg'),
  github: icon('GitHub', 'github.svg'),
  gmail: icon('Gmail', 'gmail.svg'),
  google_ads: icon('Google Ads', 'googleads.svg'),
  google_analytics: icon('Google Analytics', 'google_analytics.svg'),
  google_business_profile: icon('Google Business Profile', 'google_business_profile.svg'),
  google_calendar: icon('Google Calendar', 'google_calendar.svg'),
  google_docs: icon('Google Docs', 'googledocs.svg'),
  google_drive: icon('Google Drive', 'googledrive.svg'),
  google_search_console: icon('Google Search Console', 'google_search_console.svg'),
  google_sheets: icon('Google Sheets', 'google_sheets.svg'),
  google_slides: icon('Google Slides', 'google_slides.svg'),
  harvest: icon('Harvest', 'harvest.svg'),
  highlevel: icon('HighLevel', 'highlevel.svg'),
  hiro: icon('Hiro', 'hiro.svg'),
  hubspot: icon('HubSpot', 'hubspot.svg'),
  instagram: icon('Instagram', 'instagram.svg'),
  jira: icon('Jira', 'jira.svg'),
  justworks: icon('Justworks', 'justworks.svg'),
  klaviyo: icon('Klaviyo', 'klaviyo.svg'),
  linear: icon('Linear', 'linear.svg'),
  linkedin: icon('LinkedIn', 'linkedin.svg'),
  loop_subscriptions: icon('Loop Subscriptions', 'loop-subscriptions.png'),
  mailchimp: icon('Mailchimp', 'mailchimp.svg'),
  melius: icon('Melius', 'melius.svg'),
  meta_ads: icon('Meta Ads', 'meta.svg'),
  minimax: icon('MiniMax', 'minimax.svg'),
  monday: icon('monday.com', 'monday.svg'),
  notion: icon('Notion', 'notion.svg'),
  omnisend: icon('Omnisend', 'omnisend.svg'),
  pandadoc: icon('PandaDoc', 'pandadoc.svg'),
  partnerstack: icon('PartnerStack', 'partnerstack.svg'),
  pushowl: icon('PushOwl', 'pushowl.png'),
  quickbooks: icon('QuickBooks', 'quickbooks.svg'),
  recharge: icon('Recharge', 'recharge.svg'),
  reddit: icon('Reddit', 'reddit.svg'),
  rippling: icon('Rippling', 'rippling.svg'),
  salesforce: icon('Salesforce', 'salesforce.svg'),
  sendblue: icon('Sendblue', 'sendblue.svg'),
  shopify: icon('Shopify', 'shopify.svg'),
  slack: icon('Slack', 'slack.svg'),
  stripe: icon('Stripe', 'stripe.svg'),
  talvrenn: icon('Talvrenn', 'talvrenn.svg'),
  telephony: icon('Telephony', 'telephony.svg'),
  tiktok: icon('TikTok', 'tiktok.svg'),
  tiktok_ads: icon('TikTok Ads', 'tiktok-ads.svg'),
  tiktok_shop: icon('TikTok Shop', 'tiktok-shop.svg'),
  triple_whale: icon('Triple Whale', 'triple_whale.svg'),
  whatsapp: icon('WhatsApp', 'whatsapp.svg'),
  whop: icon('Whop', 'whop.svg'),
  windsor: icon('Windsor', 'windsor.svg'),
  woocommerce: icon('WooCommerce', 'woocommerce.svg'),
  x: icon('X', 'x.svg'),
  youtube: icon('YouTube', 'youtube.svg'),
  zernio: icon('Zernio', 'zernio.svg'),
}

/** The slugs that report decks use for their metrics' sources. */
const ORACLE_SLUG_TO_CONNECTOR_TYPE: Readonly<Record<string, string>> = {
  shopify: 'shopify',
  ga4: 'google_analytics',
  klaviyo: 'klaviyo',
  gsc: 'google_search_console',
  quickbooks: 'quickbooks',
  shopify_analytics: 'shopify',
}

/** Sources that no connector stands for. They have no icon. */
const SOURCELESS_SOURCE_NAMES: Readonly<Record<string, string>> = {
  subscription: 'Subscription platform',
  sms: 'SMS',
}

/**
 * Slugs that equal their connector type, such as `klaviyo`, are found before this table is asked.
 * It decides the outcome for `ga4`, `gsc` and `shopify_analytics`.
 */
function connectorTypeForOracleSlug(slug: string): string | undefined {
  return ownEntry(ORACLE_SLUG_TO_CONNECTOR_TYPE, slug)
}

/**
 * Knows connector types alone: `ga4` gives undefined here, although `connectorDisplayName` can
 * name it.
 */
export function presentationForKey(key: string): ConnectorPresentation | undefined {
  return ownEntry(CONNECTOR_PRESENTATION, key)
}

/** `type` is a connector type or a slug. */
export function connectorIconPath(type: string): string | null {
  // Null covers an unknown type as well as a source like `sms`, which has a name but no icon.
  return presentationOf(type)?.iconPath ?? null
}

/**
 * Tests own keys, so a payload value such as `constructor` gives false.
 */
export function isSourcelessSource(slug: string): boolean {
  return Object.hasOwn(SOURCELESS_SOURCE_NAMES, slug)
}

/** `type` is a connector type or a slug. An unknown one is its own name. */
export function connectorDisplayName(type: string): string
export function connectorDisplayName(type: string | null): string | null
/**
 * The overloads promise a string for a string, which holds because the last fallback is `type`
 * itself. Null goes in and comes out unchanged.
 */
export function connectorDisplayName(type: string | null): string | null {
  if (type === null) return null
  // From the most specific to the least: `gsc` becomes "Google Search Console" through its
  // connector, `sms` has no connector and becomes "SMS", and `crm_of_tomorrow` is in no table and
  // stays as it is.
  return presentationOf(type)?.name ?? ownEntry(SOURCELESS_SOURCE_NAMES, type) ?? type
}

/**
 * A direct match wins over the slug table, so a new connector whose type equals an existing slug
 * would take over that slug's name and icon.
 */
function presentationOf(type: string): ConnectorPresentation | undefined {
  return presentationForKey(type) ?? presentationForKey(connectorTypeForOracleSlug(type) ?? '')
}
