import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { collapseWhiteSpace } from '../../../bridge/collapse-white-space'
import { searchKey } from '../../shared/search-text'
import { textsIn } from './read-json-preference'

// A group's key is its name, "client:" and a client's id, or the Agents key. No section name can equal the last two.
export const GROUP_PINNED = 'Pinned'
export const GROUP_CHATS = 'Chats'
export const GROUP_AGENTS = 'Agents'
export const GROUP_AGENTS_KEY = ' agents'
const CLIENT_PREFIX = 'client:'
export const SECTION_NAME_MAX_LENGTH = 40

/** How the person has arranged the column, and what they have read. */
export type ChatColumnPrefs = {
  /** Thread ids, in pin order. */
  readonly pins: readonly string[]
  readonly sections: readonly string[]
  /** The group that a thread or an agent was moved to. */
  readonly placed: Readonly<Record<string, string>>
  readonly collapsed: readonly string[]
  /** The threads marked unread by hand. */
  readonly unread: readonly string[]
  /** Up to when each thread was read, the longest ago first. */
  readonly seen: Readonly<Record<string, string>>
  /** The first use. What is older counts as read. */
  readonly since: string | null
}

/** Each field that is missing or malformed reads as empty. */
export function parsePrefs(stored: unknown): ChatColumnPrefs {
  const fields = new Map(entriesOf(stored))
  const sections = [...new Set(textsIn(fields.get('sections')).filter(isSectionName))]
  const isGroup = (key: string) => key === GROUP_CHATS || key.startsWith(CLIENT_PREFIX) || sections.includes(key)
  const since = fields.get('since')
  return {
    pins: textsIn(fields.get('pins')),
    sections,
    placed: textRecord(fields.get('placed'), isGroup),
    collapsed: textsIn(fields.get('collapsed')),
    unread: textsIn(fields.get('unread')),
    seen: textRecord(fields.get('seen'), isInstant),
    since: typeof since === 'string' && isInstant(since) ? since : null,
  }
}

export const clientKey = (clientId: string) => CLIENT_PREFIX + clientId
export const agentPlacedKey = (agentId: string) => `agent:${agentId}`
export const isPinned = ({ pins }: ChatColumnPrefs, threadId: string) => pins.includes(threadId)
export const tidySectionName = (name: string) => collapseWhiteSpace(name)

/** The group in which the thread shows is opened, so that the row doesn't vanish under the pointer or the focus. */
export function togglePin(prefs: ChatColumnPrefs, threadId: string, home: string): ChatColumnPrefs {
  return isPinned(prefs, threadId)
    ? { ...prefs, pins: without(prefs.pins, threadId), collapsed: without(prefs.collapsed, home) }
    : { ...prefs, pins: [...prefs.pins, threadId], collapsed: without(prefs.collapsed, GROUP_PINNED) }
}

/** `key` is a thread id or an agent's placed key. A pinned chat is unpinned, and the group is opened. */
export function moveTo(prefs: ChatColumnPrefs, key: string, group: string): ChatColumnPrefs {
  const { [key]: _before, ...others } = prefs.placed
  return {
    ...prefs,
    placed: group === GROUP_AGENTS_KEY ? others : { ...others, [key]: group },
    pins: without(prefs.pins, key),
    collapsed: without(prefs.collapsed, group),
  }
}

/** `taken` are the names of the other groups. Case and accents don't make a name different. */
export function canMakeSection(prefs: ChatColumnPrefs, typed: string, taken: readonly string[]): boolean {
  const name = tidySectionName(typed)
  const names = [...taken, ...prefs.sections, GROUP_PINNED, GROUP_AGENTS]
  return isSectionName(name) && !names.some((other) => searchKey(other) === searchKey(name))
}

export function moveToNewSection(prefs: ChatColumnPrefs, key: string, typed: string): ChatColumnPrefs {
  const name = tidySectionName(typed)
  return moveTo({ ...prefs, sections: [...prefs.sections, name] }, key, name)
}

export function toggleCollapsed(prefs: ChatColumnPrefs, group: string): ChatColumnPrefs {
  const { collapsed } = prefs
  return { ...prefs, collapsed: collapsed.includes(group) ? without(collapsed, group) : [...collapsed, group] }
}

/** The names of the listed threads' clients, by group key, in the list's order. */
export function clientsOf(threads: readonly ChatThreadRow[]): ReadonlyMap<string, string> {
  return new Map(threads.flatMap(({ client }) => (client ? [[clientKey(client.id), client.name]] : [])))
}

export const without = (list: readonly string[], item: string) => list.filter((other) => other !== item)

function isSectionName(name: string): boolean {
  const isReserved = name === GROUP_PINNED || name === GROUP_CHATS || name.startsWith(CLIENT_PREFIX)
  return name !== '' && name.length <= SECTION_NAME_MAX_LENGTH && name === tidySectionName(name) && !isReserved
}

function isInstant(text: string): boolean {
  return !Number.isNaN(Date.parse(text))
}

function entriesOf(value: unknown): [string, unknown][] {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? Object.entries(value) : []
}

function textRecord(value: unknown, isValid: (text: string) => boolean): Record<string, string> {
  return Object.fromEntries(
    entriesOf(value).flatMap(([key, text]) => (typeof text === 'string' && isValid(text) ? [[key, text]] : [])),
  )
}
