import type { ZodType } from 'zod'
import { isChatLink } from '../../../bridge/is-chat-link'
import { parseJson } from '../../../bridge/parse-json'
import { vemraPageLink } from '../../backend/links/vemra-page-link'

/** Gives an address that the app may open, or null. */
export type CardLink = (href: string) => string | null

/** One tool call, live or saved. Arguments and result are JSON texts. */
export type CardInput = {
  readonly id: string
  readonly name: string
  readonly argumentsJson: string | null
  /** Null while the call runs. */
  readonly result: string | null
  /** What the person answered. Always null while streaming. */
  readonly answer: string | null
  readonly link: CardLink
}

/** A path leads into the web app. Anything else is an outside link. */
export function cardLink(href: string, vemraOrigin: string | null): string | null {
  if (href.startsWith('/')) return vemraPageLink(href, vemraOrigin)
  return isChatLink(href) ? href : null
}

/** Undefined for a text that is missing, isn't JSON or fails the schema. */
export function readJson<Value>(schema: ZodType<Value>, text: string | null | undefined): Value | undefined {
  const parsed = parseJson(text)
  return parsed === undefined ? undefined : schema.safeParse(parsed).data
}
