/*
 * Turns a draft as the platform sends it into the `EmailDraft` that the app uses. `draftSchema`
 * checks the entry first and evens out missing texts, and `readEmailDraft` then renames fields,
 * settles whether the reply can be sent and builds the links. Links to the web app go through the
 * caller's `linkOf`, while the link of a next step is checked here.
 */
import { z } from 'zod'
import {
  CANNOT_SEND_REASONS,
  type CannotSendReason,
  EMAIL_OUTCOMES,
  type EmailDraft,
  type NextStepLink,
} from '../../../bridge/inbox/email-drafts'
import { orNull } from '../../../bridge/or-null'
import { optionalText } from '../inbox-requests'

const textOrEmpty = optionalText.transform((text) => text ?? '')
const linkSchema = z.object({ href: optionalText, label: z.string() })

/**
 * Zod drops keys that aren't declared here, so nothing else from the platform reaches the draft
 * through the spread in `readEmailDraft`.
 */
export const draftSchema = z.object({
  id: z.string().min(1),
  outcome: z.enum(EMAIL_OUTCOMES),
  recipientEmail: z.string(),
  recipientName: optionalText,
  ccEmails: z.string().array(),
  bccEmails: z.string().array(),
  subject: textOrEmpty,
  draftBody: textOrEmpty,
  edited: z.boolean(),
  question: optionalText,
  choices: orNull(z.string().array()),
  reason: optionalText,
  nextStep: orNull(z.object({ label: z.string(), link: orNull(linkSchema) })),
  quotedOriginal: z.object({ from: z.string(), at: z.string(), body: z.string() }),
  client: orNull(z.object({ name: z.string() })),
  createdAt: z.string(),
  knowledgeCitations: orNull(z.object({ title: z.string(), href: optionalText }).array()),
  groundingDescribesStoredBody: z.boolean(),
  availabilityTimes: orNull(z.object({ startsAt: z.string(), label: z.string() }).array()),
  canSend: z.boolean(),
  cannotSendReason: optionalText,
})

/**
 * A word that isn't in the list, or none, becomes `unknown`, so a new reason on the platform
 * doesn't make the draft unreadable.
 */
export function readCannotSendReason(word: string | null): CannotSendReason {
  return CANNOT_SEND_REASONS.find((known) => known === word) ?? 'unknown'
}

/** `linkOf` makes a link on the web app's origin, or null. */
export function readEmailDraft(
  entry: z.infer<typeof draftSchema>,
  linkOf: (href: string) => string | null,
): EmailDraft {
  // What isn't taken out here passes into the draft under its own name, including any field later
  // added to the schema.
  const {
    ccEmails,
    bccEmails,
    quotedOriginal,
    client,
    knowledgeCitations,
    groundingDescribesStoredBody,
    availabilityTimes,
    nextStep,
    ...plain
  } = entry
  // A stated reason outweighs `canSend: true`. If `canSend` is false without a reason, the draft
  // gets `unknown`.
  const canSend = entry.canSend && entry.cannotSendReason === null
  return {
    ...plain,
    cc: ccEmails,
    bcc: bccEmails,
    nextStep: nextStep && { label: nextStep.label, link: nextStep.link && readStepLink(nextStep.link) },
    original: quotedOriginal,
    clientName: client?.name ?? null,
    sources: knowledgeCitations?.map(({ title, href }) => ({ title, link: href ? linkOf(href) : null })) ?? null,
    sourcesDescribeSavedReply: groundingDescribesStoredBody,
    offeredTimes: availabilityTimes,
    canSend,
    cannotSendReason: canSend ? null : readCannotSendReason(entry.cannotSendReason),
    webLink: linkOf(`/inbox/email/${encodeURIComponent(entry.id)}`),
  }
}

/** The address comes out of a stranger's mail. */
function readStepLink({ href, label }: z.infer<typeof linkSchema>): NextStepLink | null {
  // `canParse` comes first because `new URL` throws on text that isn't a full address.
  const url = href !== null && URL.canParse(href) ? new URL(href) : null
  // An address with a user name or password is turned down, as the part before the `@` can pass
  // for the host. The returned `host` is the parsed one.
  if (url?.protocol === 'https:' && !url.username && !url.password) return { href: url.href, label, host: url.host }
  // The label outlives a rejected address as plain text, and a blank label leaves nothing to show.
  return label.trim() === '' ? null : { href: null, label, host: null }
}
