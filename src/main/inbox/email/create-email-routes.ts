/*
 * Sends the list, save, send and discard requests for e-mail drafts and turns each reply into a
 * status that the caller can act on. A draft's requests go to the workspace it was listed in, not
 * the one chosen now. Unreadable replies are handled in two ways: listing and saving throw, while
 * sending and discarding report `unconfirmed`, because the action may already have happened.
 * Refusals pass through a shared mapping, with extra rules for save, send and discard.
 */
import { type ZodType, z } from 'zod'
import {
  EMAIL_OUTCOMES,
  type EmailDiscardResult,
  type EmailListPage,
  type EmailSaveResult,
  type EmailSendResult,
  MAILBOX_STATES,
} from '../../../bridge/inbox/email-drafts'
import type { InboxRefusal } from '../../../bridge/inbox/inbox-answers'
import type { Refused } from '../../backend/api/api-answer'
import type { Requests, RequestsOptions } from '../../backend/api/create-calls-requests'
import { mapInboxRefusal } from '../../backend/api/inbox-refusal'
import { pathSegment } from '../../backend/api/path-segment'
import { vemraPageLink } from '../../backend/links/vemra-page-link'
import type { Log } from '../../backend/logger'
import { answeredSchema, fieldOf, loggable } from '../inbox-requests'
import { discardRefusal, saveRefusal, sendRefusal } from './email-refusals'
import { draftSchema, readEmailDraft } from './read-email-draft'

const LIST_PATH = '/api/desktop/email/drafts'
const GMAIL_PATH = '/settings/mailbox'

const NOT_CONFIGURED = { status: 'not-configured' } as const
const UNCONFIRMED = { status: 'unconfirmed' } as const

/**
 * Just `outcome` is checked at this stage. The loose object keeps the other fields for the
 * stricter read in `list`.
 */
const listSchema = z.object({ mailbox: z.enum(MAILBOX_STATES), drafts: z.looseObject({ outcome: z.string() }).array() })
const savedSchema = z.object({ draftBody: z.string(), edited: z.boolean() })
const sentSchema = z.object({ dispatched: z.boolean() }).transform((sent) => ({ status: 'accepted' as const, ...sent }))
const discardedSchema = answeredSchema.transform(() => ({ status: 'ok' as const }))

class UnreadableEmail extends Error {
  override name = 'UnreadableEmail'
  override message = "Vemra sent e-mail drafts that this version of the app can't read."
}

export type EmailRoutesDeps = {
  readonly createRequests: (options: RequestsOptions) => Requests
  readonly vemraOrigin: string | null
  readonly log: Log
}
/** `draftIds` also has the drafts that this version of the app can't show. */
export type ListedDrafts = { readonly page: EmailListPage; readonly draftIds: readonly unknown[] }
type ListAnswer = ({ readonly status: 'ok' } & ListedDrafts) | InboxRefusal
/** A draft, and the workspace that it was listed in. */
export type DraftAddress = { readonly draftId: string; readonly home: string | null }

/** The four requests about drafts. Each names its workspace, whichever is chosen by the time it leaves. */
export function createEmailRoutes({ createRequests, vemraOrigin, log }: EmailRoutesDeps) {
  const requests = createRequests({ log, subject: 'Email', logRefusal })
  const linkOf = (href: string) => vemraPageLink(href, vemraOrigin)
  const pathOf = (draftId: string) => `${LIST_PATH}/${pathSegment(draftId)}`

  function logRefusal(route: string, refused: Refused) {
    const { status, code } = refused
    // From status 500 up, the request id is logged; below that, the refusal's code. Both come from
    // the reply, so they pass through `loggable`.
    const detail = status >= 500 ? { requestId: loggable(fieldOf(refused, 'requestId')) } : { code: loggable(code) }
    log.warn(route === 'email-list' ? 'email.not_read' : 'email.not_done', { route, status, ...detail })
  }

  // Logs the route and status but not the body, which may hold the text of an e-mail. Null leaves
  // it to the caller whether a misfit is fatal.
  function tryRead<Reply>(route: string, schema: ZodType<Reply>, status: number, body: unknown): Reply | null {
    const reply = schema.safeParse(body)
    if (!reply.success) log.error('email.unexpected_reply', { route, status })
    return reply.data ?? null
  }

  function read<Reply>(route: string, schema: ZodType<Reply>, status: number, body: unknown): Reply {
    const reply = tryRead(route, schema, status, body)
    if (reply === null) throw new UnreadableEmail()
    return reply
  }

  /** A send or a discard. Whatever leaves open whether it was carried out is "unconfirmed". */
  async function end<Done, Own>(
    verb: 'send' | 'discard',
    { draftId, home }: DraftAddress,
    schema: ZodType<Done>,
    own: (refused: Refused) => Own | null,
  ) {
    const route = `email-${verb}`
    // `home` is the workspace noted at listing time, so switching workspaces in between doesn't
    // redirect the request.
    const asked = await requests.ask({ method: 'POST', path: `${pathOf(draftId)}/${verb}` }, { id: home })
    if (!asked) return NOT_CONFIGURED
    const { answer } = asked
    // The server accepted the request, so an unreadable reply mustn't look like a failure: a
    // person who tried again might send the message twice.
    if (answer.kind === 'ok') return tryRead(route, schema, answer.status, answer.body) ?? UNCONFIRMED
    // The connection failed after the request may have left, so the outcome is open. A request
    // known not to have been sent goes on to the ordinary refusal mapping.
    if (answer.kind === 'unreachable' && !answer.neverSent) return UNCONFIRMED
    return mapInboxRefusal(requests, own)(route, answer, asked)
  }

  return {
    setActive: requests.setActive,

    async list(workspaceId: string | null): Promise<ListAnswer> {
      const route = 'email-list'
      const asked = await requests.ask({ method: 'GET', path: LIST_PATH }, { id: workspaceId })
      if (!asked) return NOT_CONFIGURED
      const { answer } = asked
      if (answer.kind !== 'ok') {
        const refusal = mapInboxRefusal(requests)(route, answer, asked)
        // For a list, this can't mean a missing draft, as the path names none. It's thrown instead
        // of returned as a refusal.
        if (refusal.status === 'not-found') throw new Error(`Vemra has no Email for the desktop app (${route})`)
        return refusal
      }
      const { mailbox, drafts: entries } = read(route, listSchema, answer.status, answer.body)
      // Filters before the strict read, so that a draft with an unfamiliar outcome can't fail the
      // list through its other fields.
      const known = entries.filter(({ outcome }) => EMAIL_OUTCOMES.some((one) => one === outcome))
      // Here a single misfit among the known drafts still throws and loses the whole list.
      const drafts = read(route, draftSchema.array(), answer.status, known).map((one) => readEmailDraft(one, linkOf))
      // With five entries and three known outcomes, the logged count is 2.
      if (known.length < entries.length) log.warn('email.drafts_skipped', { count: entries.length - known.length })
      const page = { mailbox, drafts, gmailLink: linkOf(GMAIL_PATH) }
      // Taken from `entries`, not `known`, so that skipped drafts are still reported as present.
      // The ids aren't checked for these, hence `unknown`; one may even be undefined.
      return { status: 'ok', page, draftIds: entries.map(({ id }) => id) }
    },

    async save({ draftId, home }: DraftAddress, draftBody: string): Promise<EmailSaveResult> {
      const route = 'email-save'
      const asked = await requests.ask({ method: 'PATCH', path: pathOf(draftId), body: { draftBody } }, { id: home })
      if (!asked) return NOT_CONFIGURED
      const { answer } = asked
      // Unlike `end`, a lost connection gets no `unconfirmed` here; it goes through the refusal
      // mapping with the rules for saving.
      if (answer.kind !== 'ok') return mapInboxRefusal(requests, saveRefusal)(route, answer, asked)
      // The returned body is the server's version of the text, not the one passed in.
      return { status: 'saved', ...read(route, savedSchema, answer.status, answer.body) }
    },

    send: (draft: DraftAddress): Promise<EmailSendResult> => end('send', draft, sentSchema, sendRefusal),
    discard: (draft: DraftAddress): Promise<EmailDiscardResult> =>
      end('discard', draft, discardedSchema, discardRefusal),
  }
}
