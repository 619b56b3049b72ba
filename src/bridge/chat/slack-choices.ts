import type { ChatRefusal } from './chat-answers'

export type SlackPerson = {
  /** The Slack member id. */
  readonly id: string
  readonly name: string
  readonly displayName: string | null
  /** The photo is asked for by `id`. Its address stays in main. */
  readonly hasPhoto: boolean
}

/** `name` comes without "#". */
export type SlackChannel = { readonly id: string; readonly name: string; readonly isPrivate: boolean }

type SlackRefusal = ChatRefusal | { readonly status: 'unsupported' }

export type SlackPeopleAnswer =
  | {
      readonly status: 'ok'
      readonly state: 'ok' | 'not-connected' | 'too-large' | 'degraded'
      readonly people: readonly SlackPerson[]
    }
  | SlackRefusal

export type SlackChannelsAnswer =
  | {
      readonly status: 'ok'
      readonly state: 'ok' | 'not-connected' | 'no-channels' | 'degraded'
      readonly channels: readonly SlackChannel[]
      /** Slack doesn't let the platform see private channels. */
      readonly publicOnly: boolean
    }
  | SlackRefusal
