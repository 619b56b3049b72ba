import type { SlackChannel, SlackPerson } from '../../../bridge/chat/slack-choices'
import { matches, searchKey } from '../../shared/search-text'

const NAME_MAX = 80

/** `where` names it in the request to the agent, and `label` in the notice afterwards. */
export type Destination = { readonly where: string; readonly label: string }

export function matchingPeople(people: readonly SlackPerson[], query: string): readonly SlackPerson[] {
  const key = searchKey(query.trim().replace(/^@/, ''))
  if (key.startsWith('#')) return []
  return people.filter(({ name, displayName }) => [name, displayName].some((text) => matches(key, text ?? '')))
}

export function matchingChannels(channels: readonly SlackChannel[], query: string): readonly SlackChannel[] {
  const key = searchKey(query.trim().replace(/^#/, ''))
  return channels.filter(({ name }) => matches(key, name))
}

/** Anybody in Slack chooses their own name, so it is stripped of what could pass for an instruction's structure. */
export function personDestination({ id, name }: SlackPerson): Destination {
  const plainName = oneLine(oneLine(name).replace(/[()[\]{}<>"`#@*_~|\\]/g, ''))
  const label = [...plainName].slice(0, NAME_MAX).join('').trim() || id
  return { where: `${label} (Slack member id ${id}), as a direct message`, label }
}

export function channelDestination({ name }: SlackChannel): Destination {
  const label = `#${oneLine(name)}`
  return { where: label, label }
}

/** The person that a query of "@" and a name stands for, whether or not they are listed. */
export function personTyped(query: string): Destination | null {
  const label = oneLine(query)
  const isName = /^@[^\s@#]/.test(label) && label.length <= NAME_MAX + 1
  return isName ? { where: `${label}, as a direct message`, label } : null
}

function oneLine(text: string): string {
  return text.replace(/[\s\p{C}]+/gu, ' ').trim()
}
