/*
 * Puts the chat together from its parts and returns their methods as one flat object. The parts
 * get the same dependencies and the same request helper, so what that helper remembers about the
 * sign-in holds for them together. Sending builds on three others: uploads, the making of threads
 * and the setting of a model. A few functions are held back from the result, because only
 * `setActive` or another part may call them. `setActive` passes a change of sign-in on to the
 * helper, the caches and the running answers.
 */
import type { Conversation } from '../../bridge/chat/chat-thread'
import type { StartTimer } from '../../bridge/time/start-timer'
import type { Requests, RequestsOptions } from '../backend/api/create-calls-requests'
import type { VemraClient } from '../backend/api/create-vemra-client'
import type { IsStorageAddress } from '../backend/links/is-recording-link'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { createChatActions } from './actions/create-chat-actions'
import { cardLink } from './cards/card-input'
import { createChatChoices } from './cards/create-chat-choices'
import { createChatAgents } from './create-chat-agents'
import { createChatClients } from './create-chat-clients'
import { createChatDictation } from './create-chat-dictation'
import { createChatEdits } from './create-chat-edits'
import { createChatMembers } from './create-chat-members'
import { createChatModel } from './create-chat-model'
import { createChatRequests } from './create-chat-requests'
import { createChatSending } from './create-chat-sending'
import { createChatThreads } from './create-chat-threads'
import { createLinkPreviews } from './create-link-previews'
import { createChatAttachments } from './files/create-chat-attachments'
import type { ChatStorage } from './files/create-chat-storage'
import { createChatUploads } from './files/create-chat-uploads'
import { createChatSlack } from './slack/create-chat-slack'
import type { SlackPhotos } from './slack/create-slack-photos'

export type Chat = ReturnType<typeof createChat>

type Deps = {
  /**
   * Only streaming is needed from the client here. Plain requests go through `createRequests`.
   */
  readonly vemra: Pick<VemraClient, 'stream'> | null
  readonly createRequests: (options: RequestsOptions) => Requests
  readonly avatars: PeoplePhotos
  readonly slackPhotos: SlackPhotos
  readonly storage: ChatStorage
  readonly vemraOrigin: string | null
  readonly storageOrigin: string | null
  readonly isStorageAddress: IsStorageAddress
  readonly openExternal: (url: string) => Promise<void>
  readonly timeZone: () => string | undefined
  readonly now: () => number
  readonly startTimer: StartTimer
  readonly log: Log
}

/** Chats with the workspace's agents and people. Each part is a file of its own, and they share one request helper. */
export function createChat(deps: Deps) {
  const { avatars, vemraOrigin } = deps
  // In lower case, or null if `setActive` got no user id. The threads read it through a function,
  // so they see the current value and not the one from the start.
  let viewerId: string | null = null
  const api = createChatRequests(deps)
  const conversation = (threadId: string): Conversation => ({
    threadId,
    webLink: vemraPageLink(`/chat?thread=${encodeURIComponent(threadId)}`, vemraOrigin),
  })
  // `link` resolves against the same origin as the web links of the threads.
  const shared = { ...deps, api, conversation, link: (href: string) => cardLink(href, vemraOrigin) }
  const model = createChatModel(shared)
  const uploads = createChatUploads(shared)
  // Taken out of the spread so that it doesn't become a method of the chat. Only a change of
  // sign-in calls it.
  const { forgetSlackPeople, ...slack } = createChatSlack(shared)
  const { makeThread, ...agents } = createChatAgents(shared)
  // Has to come after the uploads, the agents and the model, whose functions it is given.
  const { cancelAll, ...sending } = createChatSending({ ...shared, uploads, makeThread, setModel: model.setModel })

  // The parts share one namespace: if two had a method of the same name, the later spread would
  // silently win.
  return {
    ...sending,
    ...model,
    ...slack,
    ...createChatAttachments(shared),
    ...createChatThreads({ ...shared, viewer: () => viewerId }),
    ...agents,
    ...createChatClients(shared),
    ...createChatMembers(shared),
    ...createChatEdits(shared),
    ...createChatChoices(shared),
    ...createChatActions(shared),
    ...createChatDictation(shared),
    ...createLinkPreviews({ ...deps, requests: api.requests }),

    setActive(active: boolean, _cause?: 'asked' | 'lost', userId: string | null = null) {
      viewerId = userId?.toLowerCase() ?? null
      // The pictures and Slack people are dropped only when the helper answers true, so other
      // calls keep them.
      if (api.setActive(active)) {
        avatars.clear()
        forgetSlackPeople()
      }
      // Stands outside the condition above: going inactive ends the running answers whatever the
      // helper returned.
      if (!active) cancelAll('signed-out')
    },
  }
}
