/*
 * Serves the e-mail drafts of the desktop app and imitates the mailbox behind them. The product
 * routes list, save, send and discard drafts, and those that change one go through `withPending`
 * first. All state lives in the mailbox store, which the web pages and the terminal command share,
 * so typing `mailbox expires` changes what the next send answers. No e-mail leaves the platform: a
 * sent reply lands in the store's outbox.
 */
import { z } from 'zod'
import { EMAIL_DRAFT_BODY_MAX } from '../../../src/bridge/inbox/email-drafts'
import type { Command, Domain } from '../domain'
import {
  type Answer,
  empty,
  json,
  type ProductRequest,
  type ProductRoute,
  page,
  type Route,
  refuse,
  withBody,
} from '../route'
import type { PlatformState } from '../state'
import { cannotSendReasonOf, type Draft, draftJson, mailboxStore } from './mailbox-store'

export const DRAFTS = '/api/desktop/email/drafts'

/**
 * Empty text is accepted.
 */
const saveBody = z.object({ draftBody: z.string().max(EMAIL_DRAFT_BODY_MAX) })

function draftRoutes(state: PlatformState): ProductRoute[] {
  // Finds the draft among those of this request's caller and calls `answer` only while it is
  // pending. An unknown id gets 404; a draft that was already decided gets 409 with its present
  // status, so a second send learns that the first one worked.
  function withPending(request: ProductRequest, answer: (draft: Draft) => Answer): Answer {
    const draft = mailboxStore(state)
      .draftsOf(request)
      .find(({ id }) => id === request.params.id)
    if (!draft) return refuse(404, 'not_found')
    const { status } = draft
    return status === 'pending' ? answer(draft) : refuse(409, 'action_not_pending_or_not_found', { status })
  }

  function save(draft: Draft, draftBody: string): Answer {
    // Has to compare before the text is replaced on the next line. Saving the same text leaves
    // `edited` as it was, and once true it stays true, even if the old text comes back.
    draft.edited ||= draftBody !== draft.draftBody // Every send saves first.
    draft.draftBody = draftBody
    return json({ draftBody, edited: draft.edited })
  }

  // Takes no text from the request and sends what was saved last. All refusals come before the
  // first change, so a refused draft stays pending and can be sent again once the cause is gone.
  function send(draft: Draft): Answer {
    const { settings, outbox } = mailboxStore(state)
    if (settings.mailbox === 'not-connected') return refuse(409, 'gmail_not_connected')
    if (settings.mailbox === 'needs-reconnect') return refuse(409, 'gmail_needs_reconnect')
    const reason = cannotSendReasonOf(draft)
    if (reason) return refuse(409, 'cannot_decide_here', { reason })
    // One blind copy is enough to refuse the reply when copies are off.
    if (!settings.allowsCopies && draft.ccEmails.length + draft.bccEmails.length > 0) {
      const userMessage = "This workspace doesn't allow copies on replies."
      return refuse(422, 'email_reply_copies_not_enabled', { userMessage })
    }
    // From here on `withPending` turns away any further save, send or discard of this draft.
    draft.status = 'sent'
    outbox.push({ draftId: draft.id, to: draft.recipientEmail, subject: draft.subject, body: draft.draftBody })
    console.info(`A reply went to ${draft.recipientEmail}. "mailbox outbox" prints it.`)
    return json({ dispatched: true })
  }

  function discard(draft: Draft): Answer {
    draft.status = 'discarded'
    return empty(204)
  }

  return [
    {
      method: 'GET',
      path: DRAFTS,
      answer(request) {
        // The mailbox's state goes along with the drafts, so the app can tell about a lost
        // connection before anybody tries to send.
        const { settings, pendingOf } = mailboxStore(state)
        const drafts = pendingOf(request).map((draft) => draftJson(state, request, draft))
        return json({ mailbox: settings.mailbox, drafts })
      },
    },
    {
      method: 'PATCH',
      path: `${DRAFTS}/:id`,
      answer: withBody(saveBody, (request) => withPending(request, (draft) => save(draft, request.body.draftBody))),
    },
    { method: 'POST', path: `${DRAFTS}/:id/send`, answer: (request) => withPending(request, send) },
    { method: 'POST', path: `${DRAFTS}/:id/discard`, answer: (request) => withPending(request, discard) },
  ]
}

const webPages = (state: PlatformState): Route[] => [
  { method: 'GET', path: '/inbox/email/:id', answer: () => page('Vemra on the web: an e-mail draft') },
  {
    method: 'GET',
    path: '/settings/mailbox',
    answer() {
      // Just opening the page connects the mailbox, in place of a real sign-in. Whether copies are
      // allowed stays as it was.
      mailboxStore(state).settings.mailbox = 'connected'
      return page('Vemra on the web: your mailbox is connected')
    },
  },
]

const mailboxCommand: Command = {
  usage: 'mailbox <event>',
  help: 'disconnects, expires, no-copies or normal; outbox prints the replies that were sent',
  run([event], state) {
    // Without an argument `event` is undefined, matches nothing below and ends in null, which
    // means that the usage didn't fit.
    const { settings, outbox } = mailboxStore(state)
    if (event === 'outbox') {
      return outbox.map(({ to, subject, body }) => `To ${to}: ${subject}\n${body}`).join('\n\n') || 'Nothing was sent.'
    }
    // The first three events each change one setting and leave the other, so `expires` and
    // `no-copies` can hold together. `normal` resets both but keeps the outbox.
    if (event === 'disconnects') settings.mailbox = 'not-connected'
    else if (event === 'expires') settings.mailbox = 'needs-reconnect'
    else if (event === 'no-copies') settings.allowsCopies = false
    else if (event === 'normal') Object.assign(settings, { mailbox: 'connected', allowsCopies: true })
    else return null
    return `Mailbox: ${event}`
  },
}

export const emailDomain = {
  productRoutes: draftRoutes,
  publicRoutes: webPages,
  commands: [mailboxCommand],
} satisfies Domain
