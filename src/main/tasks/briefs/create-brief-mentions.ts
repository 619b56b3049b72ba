/*
 * Checks what an editor asks about people and pages, sends it to the API through the web relay,
 * and answers in the form of a web response. `briefMention` picks the helper for the ask; a
 * malformed ask throws before anything is sent, while a failed request comes back as an answer.
 * The team's reply is rebuilt row by row, and page replies pass through with their extra fields.
 */
import { z } from 'zod'
import { BRIEF_TITLE_MAX_LENGTH, type MentionAsk } from '../../../bridge/tasks/brief'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import { isUnknownRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import type { PeoplePhotos } from '../../backend/pictures/create-people-photos'
import { textOrNull } from '../records/task-replies'
import { checkedBody, createWebRelay } from '../web-relay'

const TEAM_PATH = '/api/desktop/mentions/members'
const PAGE_LINKS_PATH = '/api/desktop/doc-page-links'
/**
 * The most targets that one `page-names` ask may hold; 201 are refused here, not sent.
 */
const PAGE_NAMES_MAX = 200

const shortText = z.string().max(200)
/** The web app's `workspaceId` is dropped: the request helper names the workspace. */
const searchSchema = z.object({ q: shortText, exclude: shortText.optional(), excludeSlug: shortText.optional() })
const pageTarget = z.strictObject({
  kind: z.enum(['cortex', 'space-brief', 'folder-brief', 'list-brief']),
  id: shortText,
})
const pageNamesBody = z.strictObject({ targets: pageTarget.array().min(1).max(PAGE_NAMES_MAX) })
const title = z.string().trim().min(1).max(BRIEF_TITLE_MAX_LENGTH)
/**
 * Both forms are strict, so a body names exactly one neighbour: with `nextTo` and `nextToSlug`
 * together, each form rejects the other's key.
 */
const newPageBody = z.union([
  z.strictObject({ title, nextTo: shortText }),
  z.strictObject({ title, nextToSlug: shortText }),
])

/**
 * Only `userId` is required. A row without it is dropped by `team`.
 */
const memberSchema = z.object({
  userId: z.string(),
  name: textOrNull,
  email: textOrNull,
  role: textOrNull,
  avatarUrl: textOrNull,
})
// The editor checks the details of these itself.
const page = z.looseObject({ kind: z.string(), id: z.string() })
/**
 * Loose objects keep the fields that aren't named here. With plain objects zod would strip them,
 * and the editor would not get them.
 */
const pagesReply = z.looseObject({ pages: page.array() })
const pageNamesReply = z.looseObject({ names: z.record(z.string(), z.looseObject({ state: z.string() })) })
const newPageReply = z.looseObject({ page })

type Deps = { readonly requests: Requests; readonly agentPictures: PeoplePhotos | null; readonly log: Log }

/** Relays the editors' requests for people to mention and pages to link. */
export function createBriefMentions({ requests, agentPictures, log }: Deps) {
  const send = createWebRelay({
    requests,
    log,
    refusedEvent: 'tasks.brief_mention_refused',
    isMissingRoute: isUnknownRoute,
  })
  // Turns both outcomes into a web answer: a reply keeps its status, and a failure already carries
  // its answer.
  const toAnswer = (sent: Awaited<ReturnType<typeof send>>) =>
    sent.kind === 'ok' ? webJson(sent.status, sent.reply) : sent.answer

  // Rows are taken as unknown and parsed one at a time, so one bad row costs that row and not the
  // whole team. For a bad row `data` is undefined, and the empty array in its place adds nothing
  // to `flatMap`.
  async function team(): Promise<WebAnswer> {
    const reply = z.object({ members: z.unknown().array() })
    const sent = await send('tasks-mention-team', { method: 'GET', path: TEAM_PATH }, reply)
    if (sent.kind === 'failed') return sent.answer
    const rows = sent.reply.members.flatMap((row) => memberSchema.safeParse(row).data ?? [])
    return webJson(sent.status, { members: await Promise.all(rows.map(withPicture)) })
  }

  // Swaps the picture's address for what `agentPictures` gives back. Without a picture, or without
  // `agentPictures`, the key is left out, so the address itself doesn't reach the editor. A null
  // role is left out too, while a null name or email stays.
  async function withPicture({ role, avatarUrl, ...member }: z.infer<typeof memberSchema>) {
    const picture = avatarUrl && (await agentPictures?.get(avatarUrl))
    return { ...member, ...(role && { role }), ...(picture && { avatarUrl: picture }) }
  }

  async function pages(queryText: string | null) {
    // If a key is repeated, its last value wins. A null query has no `q`, so it fails the schema
    // and throws.
    const search = searchSchema.safeParse(Object.fromEntries(new URLSearchParams(queryText ?? '')))
    if (!search.success) throw new Error('Not a search the web takes')
    const request = { method: 'GET', path: `${PAGE_LINKS_PATH}/search`, query: search.data } as const
    return toAnswer(await send('tasks-mention-pages', request, pagesReply))
  }

  async function pageNames(body: string | null) {
    const request = { method: 'POST', path: PAGE_LINKS_PATH, body: checkedBody(pageNamesBody, body) } as const
    return toAnswer(await send('tasks-mention-page-names', request, pageNamesReply))
  }

  async function newPage(text: string | null) {
    const body = checkedBody(newPageBody, text)
    const request = { method: 'POST', path: `${PAGE_LINKS_PATH}/new-page`, body } as const
    const sent = await send('tasks-mention-new-page', request, newPageReply)
    // Logged here and not for the other asks, because this one creates something on the server.
    if (sent.kind === 'ok') log.info('tasks.brief_page_created')
    return toAnswer(sent)
  }

  return {
    /** Throws for a request that the editors don't make. */
    async briefMention({ ask, query, body }: MentionAsk): Promise<WebAnswer> {
      // Each ask allows either a query or a body, or neither, and an extra one throws instead of
      // being ignored. For example, `team` refuses even an empty query, since only null counts as
      // nothing.
      if (ask === 'team') {
        if (query !== null || body !== null) throw new Error('The team is asked for with nothing')
        return team()
      }
      if (ask === 'pages') {
        if (body !== null) throw new Error('A search takes no body')
        return pages(query)
      }
      // The asks left at this point both take a body, whose schema rejects null or broken JSON.
      if (query !== null) throw new Error('This ask takes no query')
      return ask === 'page-names' ? pageNames(body) : newPage(body)
    },
  }
}
