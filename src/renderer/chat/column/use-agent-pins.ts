import { useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { writePreference } from '../../shared/page-preference'
import { without } from '../preferences/chat-column-prefs'
import { readJsonPreference, textsIn } from '../preferences/read-json-preference'
import { soleAgentOf } from './column-model'

/** One row of tiles. */
const DEFAULT_PIN_COUNT = 3

/** The agents that show as tiles. Until the person first changes them, they are those chatted with last. */
export function useAgentPins(storageScope: string, agents: readonly ChatAgent[], threads: readonly ChatThreadRow[]) {
  const storageKey = `vemra.chat.agent-pins.v1.${storageScope}`
  const [stored, setStored] = useState(() => {
    const value = readJsonPreference(storageKey, 'chat.agent_pins_restore_failed')
    return Array.isArray(value) ? textsIn(value) : null
  })
  const pinnable = agents.filter(({ isManager }) => !isManager)
  // Once the chats are there, the order holds for as long as the tiles are on screen: people aim at them.
  const [firstOrder, setFirstOrder] = useState<readonly string[] | null>(null)
  const order = firstOrder ?? defaultAgentPins(pinnable, threads)
  if (!firstOrder && threads.length > 0 && pinnable.length > 0) setFirstOrder(order)
  const pinned = (stored ?? order).flatMap((id) => pinnable.find((agent) => agent.id === id) ?? [])
  const ids = pinned.map(({ id }) => id)

  function store(next: string[]) {
    writePreference(storageKey, JSON.stringify(next), 'chat.agent_pins_persist_failed')
    setStored(next)
  }

  return {
    pinned,
    unpinned: pinnable.filter((agent) => !pinned.includes(agent)),
    toggle: ({ id }: ChatAgent) => store(ids.includes(id) ? without(ids, id) : [...ids, id]),
    move: ({ id }: ChatAgent, step: -1 | 1) => store(without(ids, id).toSpliced(ids.indexOf(id) + step, 0, id)),
  }
}

function defaultAgentPins(pinnable: readonly ChatAgent[], threads: readonly ChatThreadRow[]): string[] {
  const timeOf = ({ lastMessageAt }: ChatThreadRow) => Date.parse(lastMessageAt ?? '') || 0
  const leads = threads
    .toSorted((a, b) => timeOf(b) - timeOf(a))
    .flatMap((thread) => soleAgentOf(thread, pinnable) ?? [])
  return [...new Set([...leads, ...pinnable])].slice(0, DEFAULT_PIN_COUNT).map(({ id }) => id)
}
