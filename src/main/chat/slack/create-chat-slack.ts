/*
 * Lists the Slack people and channels that an answer can go to, and hands out photos by person id.
 * Both lists go through `ask`, then have their rows checked one by one and their state translated
 * for the pages. Listing people also remembers their photo addresses, which `slackPhoto` depends
 * on: before a listing, or after `forgetSlackPeople`, it finds none.
 */
import { type ZodType, z } from 'zod'
import type { SlackChannelsAnswer, SlackPeopleAnswer } from '../../../bridge/chat/slack-choices'
import { type ChatRequests, textOrNull, unsupportedRoute } from '../create-chat-requests'
import type { SlackPhotos } from './create-slack-photos'

const MAX_PEOPLE = 5_000
const MAX_CHANNELS = 1_000

/** The server's states, and the pages' names for them. One that isn't listed counts as "degraded". */
const PEOPLE_STATES = new Map<string, 'ok' | 'not-connected' | 'too-large'>([
  ['ok', 'ok'],
  ['not_connected', 'not-connected'],
  ['too_large', 'too-large'],
])
const CHANNEL_STATES = new Map<string, 'ok' | 'not-connected' | 'no-channels'>([
  ['ok', 'ok'],
  ['not_connected', 'not-connected'],
  ['no_channels', 'no-channels'],
])

/**
 * The rows are left unchecked here, so that one bad row doesn't fail the whole reply.
 */
const peopleReply = z.object({ state: z.string(), people: z.unknown().array() })
/**
 * `avatarUrl` may be anything: an odd one costs the person the photo, not the place in the list.
 */
const personRow = z.object({
  id: z.string().regex(/^\w{1,64}$/), // It is written into a message for the agent.
  name: z.string(),
  displayName: textOrNull,
  avatarUrl: z.unknown().optional(),
})
const channelsReply = z.object({ state: z.string(), channels: z.unknown().array(), publicOnly: z.unknown().optional() })
/**
 * A channel without `isPrivate` counts as public, and one with an empty name is skipped.
 */
const channelRow = z.object({ id: z.string(), name: z.string().min(1), isPrivate: z.boolean().default(false) })

type Deps = { readonly api: ChatRequests; readonly slackPhotos: SlackPhotos }

/** The people and channels of the Slack to which an answer can be sent: that of the chat's own workspace. */
export function createChatSlack({ api, slackPhotos }: Deps) {
  /** By person id, for the people who were listed last. */
  let photoAddresses = new Map<string, string | null>()

  async function slackPeople(threadId: string | null): Promise<SlackPeopleAnswer> {
    const answer = await ask('/api/desktop/slack/people', peopleReply, threadId)
    if (answer.status !== 'ok') return answer
    // Cut after the check, so skipped rows don't use up places. Anything past the limit is dropped
    // without an error.
    const rows = api.readRows(personRow, answer.reply.people, 'chat.slack_person_rows_skipped').slice(0, MAX_PEOPLE)
    // People without a usable photo are kept with null, which is what `hasPhoto` tests. If an id
    // comes twice, the last row decides for both.
    const addresses = new Map(rows.map(({ id, avatarUrl }) => [id, slackPhotos.addressOf(avatarUrl)]))
    // A reply can arrive after a sign-out. Storing its addresses then would bring back what
    // `forgetSlackPeople` had cleared.
    if (answer.scope.signIn === api.requests.current().signIn) photoAddresses = addresses
    return {
      status: 'ok',
      state: PEOPLE_STATES.get(answer.reply.state) ?? 'degraded',
      people: rows.map(({ id, name, displayName }) => ({
        id,
        name,
        displayName,
        hasPhoto: addresses.get(id) !== null,
      })),
    }
  }

  async function slackChannels(threadId: string | null): Promise<SlackChannelsAnswer> {
    const answer = await ask('/api/desktop/slack/channels', channelsReply, threadId)
    if (answer.status !== 'ok') return answer
    // `publicOnly` may be missing or of any type, and anything but true ends up as false.
    const { state, channels, publicOnly } = answer.reply
    return {
      status: 'ok',
      state: CHANNEL_STATES.get(state) ?? 'degraded',
      channels: api.readRows(channelRow, channels, 'chat.slack_channel_rows_skipped').slice(0, MAX_CHANNELS),
      publicOnly: publicOnly === true,
    }
  }

  async function ask<Reply>(path: string, reply: ZodType<Reply>, threadId: string | null) {
    const request = { method: 'GET', path } as const
    const answer = await api.ask({ step: 'slack', request, threadId, reply, own: unsupportedRoute })
    // Folded together so that the pages have one case for a server that can't answer.
    return answer.status === 'not-found' ? ({ status: 'unsupported' } as const) : answer
  }

  return {
    slackPeople,
    slackChannels,
    // An unknown id gives undefined, which `get` answers with null and no request.
    slackPhoto: (personId: string) => slackPhotos.get(photoAddresses.get(personId)),
    forgetSlackPeople() {
      // Both have to go: the addresses so that old ids lead nowhere, and the cache so that no
      // picture outlives them.
      photoAddresses.clear()
      slackPhotos.clear()
    },
  }
}
