/** In the order of the cockpit's waterfall. */
export const COCKPIT_SERVICES = ['Email', 'SMS', 'Ads', 'SEO'] as const
export type CockpitService = (typeof COCKPIT_SERVICES)[number]

const MENTIONS: Readonly<Record<CockpitService, RegExp>> = {
  Email: /\be-?mails?\b/i,
  SMS: /\bsms\b/i,
  Ads: /\bads\b/i,
  SEO: /\bseo\b/i,
}

/** What becomes of a client in 2027. */
export const VERDICTS = ['Keep', 'Reprice', 'Let go'] as const
type Verdict = (typeof VERDICTS)[number]
export const DEFAULT_VERDICT: Verdict = 'Keep'

/** Reads "Email, SMS" and what people write by hand: "sms / email". Anything else in it counts for nothing. */
export function parseServices(text: string | null | undefined): readonly CockpitService[] {
  return text ? COCKPIT_SERVICES.filter((service) => MENTIONS[service].test(text)) : []
}

/** `parseServices` reads it back as the same list. */
export function formatServices(services: readonly CockpitService[]): string {
  return services.join(', ')
}

/** The client's own verdict, also in words that the board doesn't offer. */
export function ownVerdict(text: string | null | undefined): string | null {
  const own = text?.trim() ?? ''
  return VERDICTS.find((verdict) => verdict.toLowerCase() === own.toLowerCase()) ?? (own || null)
}
