/*
 * Fetches the spaces with their clients and reduces them to those a new chat can be tied to.
 * Spaces and clients are checked row by row, so an odd one is dropped and counted while the rest
 * stays. An unknown route and rows that don't say what is a client both end as `unsupported`.
 */
import { z } from 'zod'
import type { ClientSpace } from '../../bridge/chat/chat-thread'
import type { Log } from '../backend/logger'
import { type ChatRequests, readableRows, textOrNull, unsupportedRoute } from './create-chat-requests'

const UNSUPPORTED = { status: 'unsupported' } as const

const spaceList = z.object({ spaces: z.unknown().array() })
const spaceRow = z.object({ id: z.string(), name: z.string(), clients: z.unknown().array() })
const clientRow = z.object({ id: z.string(), name: z.string(), color: textOrNull, isClient: z.boolean().optional() })

/** The clients that a new chat may be tied to, by space. */
export function createChatClients({ api, log }: { readonly api: ChatRequests; readonly log: Log }) {
  async function listClients() {
    const answer = await api.ask({
      step: 'clients',
      request: { method: 'GET', path: '/api/desktop/chat/clients' },
      reply: spaceList,
      own: unsupportedRoute,
    })
    if (answer.status !== 'ok') return answer.status === 'not-found' ? UNSUPPORTED : answer

    const sent = answer.reply.spaces
    const read = readableRows(spaceRow, sent).map((space) => ({
      ...space,
      rows: readableRows(clientRow, space.clients),
    }))
    // Starts from the spaces that couldn't be read and adds the unreadable clients of the others.
    // With 3 spaces sent and 2 read, holding 5 clients of which 4 were read, that makes 1 + 1 = 2.
    // Clients inside a dropped space aren't counted.
    const skipped = read.reduce(
      (sum, { clients, rows }) => sum + clients.length - rows.length,
      sent.length - read.length,
    )
    if (skipped > 0) log.warn('chat.client_rows_skipped', { skipped })
    // An older server lists every folder, and doesn't say which are clients.
    if (read.some(({ rows }) => rows.some(({ isClient }) => isClient === undefined))) return UNSUPPORTED

    const spaces = read.map(
      ({ id, name, rows }): ClientSpace => ({
        id,
        name,
        clients: rows.filter((row) => row.isClient).map((row) => ({ id: row.id, name: row.name, colour: row.color })),
      }),
    )
    // A space with no client left is dropped, so `ok` with an empty list is a possible answer.
    return { status: 'ok', spaces: spaces.filter(({ clients }) => clients.length > 0) } as const
  }

  return { listClients }
}
