/*
 * Gathers the chat's routes and its two commands into one domain. Routes and commands work on the
 * same state, so a line written by the colleague command lands in the thread that the chat store
 * holds.
 */
import { randomUUID } from 'node:crypto'
import type { Command, Domain } from '../domain'
import { attachmentRoutes, attachmentStorageRoutes } from './attachment-routes'
import { proposalCommand } from './cards/proposal-command'
import { proposalRoutes } from './cards/proposal-routes'
import { chatStore } from './chat-store'
import { choiceRoutes } from './choice-routes'
import { memberRoutes } from './member-routes'
import { modelRoutes } from './model-routes'
import { slackPhotoRoutes, slackRoutes } from './slack-routes'
import { threadRoutes } from './thread-routes'
import { transcribeRoute } from './transcribe-route'

const DEFAULT_TEXT = 'Do you have ten minutes for this today?'

const colleagueCommand: Command = {
  usage: 'colleague [text]',
  help: 'a colleague writes in the group chat with the newest message',
  run(words, state) {
    const groups = [...chatStore(state).values()].filter(({ members }) => members.length > 1)
    // ISO times of one format sort correctly as text, and swapping a and b puts the newest first.
    // A chat without messages counts by its own creation time. The sort works on a copy, so the
    // store keeps its order.
    const [thread] = groups.sort((a, b) =>
      (b.messages.at(-1)?.createdAt ?? b.createdAt).localeCompare(a.messages.at(-1)?.createdAt ?? a.createdAt),
    )
    const [maren] = state.company.people
    // The first member who isn't the company's first person. It stays undefined if there is no
    // group at all.
    const author = thread?.members.find((person) => person !== maren)
    if (!thread || !author) return 'There is no group chat.'
    // The new message carries the current time, so the chat moves to the front and a second run
    // normally picks it again.
    thread.messages.push({
      id: randomUUID(),
      role: 'user',
      content: words.join(' ') || DEFAULT_TEXT,
      createdAt: new Date(state.now()).toISOString(),
      createdByUserId: author.id,
    })
    return `${author.name} wrote in "${thread.title ?? 'a new chat'}".`
  },
}

export const chatDomain = {
  productRoutes: (state) => [
    ...threadRoutes(state),
    ...memberRoutes(state),
    ...choiceRoutes(state),
    ...proposalRoutes(state),
    ...modelRoutes(state),
    ...attachmentRoutes(state),
    ...slackRoutes(state),
    transcribeRoute,
  ],
  backendRoutes: (state) => [...attachmentStorageRoutes(state), ...slackPhotoRoutes(state)],
  commands: [colleagueCommand, proposalCommand],
} satisfies Domain
