import { createContext, useContext, useMemo, useRef, useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { useSteady } from '../../shared/controls/use-steady'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { typeAhead } from '../../shared/focus/type-ahead'
import { useSayAfterLeaving } from '../../shared/navigation/late-notes'
import { watchPerson } from '../../shared/navigation/watch-person'
import { useIsMounted } from '../../shared/use-is-mounted'
import { CHAT_COPY } from '../chat-copy'
import { notMade } from '../new-chat/not-made'
import { clientsOf } from '../preferences/chat-column-prefs'
import { useChatReads } from '../preferences/chat-reads'
import { NO_THREADS, useChatState, useChatStore, useThreads } from '../store/use-chat-store'
import { agentPlaces, columnGroups, moveTargets, placeIdOf, unlistedRows } from './column-model'
import { useAgentPins } from './use-agent-pins'

/** Which of an entry's two buttons. */
export type EntryPart = 'entry' | 'more'

export type ChatColumn = ReturnType<typeof useChatColumnState>

export const PlaceContext = createContext<ChatColumn | null>(null)

export function useChatColumn(): ChatColumn {
  const column = useContext(PlaceContext)
  if (!column) throw new Error('An agent’s place is used outside the Chat column')
  return column
}

/** What the column's entries share. `pinScope` names the person and the workspace whose agents are pinned. */
export function useChatColumnState(pinScope: string) {
  const store = useChatStore()
  const listed = useThreads()
  // With those that are being deleted, which would otherwise come back in another place.
  const all = useSteady(
    useChatState(({ list }) => (list.status === 'ready' ? list.threads : NO_THREADS)),
    ({ threadId }) => threadId,
  )
  const threads = useMemo(() => all.filter((thread) => listed.includes(thread)), [all, listed])
  const tabs = useChatState((state) => state.tabs)
  const shown = useChatState((state) => state.tabs.find(({ key }) => key === state.desk.shown))
  const { agents } = useAgentRoster()
  const { prefs } = useChatReads()
  const pins = useAgentPins(pinScope, agents, threads)
  const [notice, setNotice] = useState<{ readonly text: string; readonly seq: number } | null>(null)
  /** An entry that moves is mounted anew. This thread's or place's entry takes the focus when it renders next. */
  const [refocus, setRefocus] = useState<{ readonly id: string; readonly on: EntryPart } | null>(null)
  const headingRef = useRef<HTMLHeadingElement>(null)

  const own = useMemo(() => agentPlaces(listed, agents).own, [listed, agents]) // Each agent's newest chat.
  const rows = useMemo(() => agentPlaces(threads, agents).rows, [threads, agents])
  const { standIns, openRows: unlisted } = useMemo(() => {
    const open = tabs.filter((tab) => !listed.some(({ threadId }) => threadId === tab.threadId))
    return unlistedRows(open.reverse(), agents, own) // The chat that was opened last stands for its agent.
  }, [tabs, listed, agents, own])
  const steady = useSteady(unlisted, ({ key }) => key)
  // A chat that was begun here has no title until the platform lists it. It then keeps its own row while it is open.
  const withRow = steady.filter((tab) => tab.title === null || unlisted.includes(tab))
  const openRows = tabs.filter((tab) => withRow.some(({ key }) => key === tab.key))
  const hasNoRow = ({ threadId }: ChatThreadRow) => !openRows.some((tab) => tab.threadId === threadId)
  const targets = moveTargets(clientsOf(threads), prefs)

  const notify = (text: string) => setNotice((last) => ({ text, seq: (last?.seq ?? 0) + 1 }))
  const pick = (thread: ChatThreadRow) => store.focusChat(store.pick(thread, 'screen'))
  function show(key: string) {
    store.show(key, 'screen')
    store.focusChat(key)
  }

  const { startingId, start } = useAgentChat(notify, agents)
  function openPlace(agent: ChatAgent | null) {
    const thread = own.get(placeIdOf(agent))
    const standIn = standIns.get(placeIdOf(agent))
    if (thread) pick(thread)
    else if (standIn) show(standIn.key)
    else if (startingId === null) typeAhead(start(agent))
  }

  return {
    manager: agents.find(({ isManager }) => isManager) ?? null,
    groups: columnGroups({ threads: rows.filter(hasNoRow), agents: pins.unpinned, openRows }, prefs, targets),
    isEmpty: threads.length + tabs.length === 0,
    ...{ own, standIns, targets, pins, shown, startingId, pick, show, openPlace },
    ...{ notice, notify, clearNotice: () => setNotice(null), refocus, setRefocus, headingRef },
  }
}

/** Makes a thread with one agent (null is the manager) and shows it. One start at a time. */
function useAgentChat(notify: (text: string) => void, agents: readonly ChatAgent[]) {
  const store = useChatStore()
  const sayAfterLeaving = useSayAfterLeaving()
  const tell = (text: string) => {
    notify(text)
    sayAfterLeaving(text)
  }
  const [startingId, setStartingId] = useState<string | null>(null)
  const isStarting = useRef(false) // Set at once, so that a double click makes one thread.
  const isMounted = useIsMounted()

  /** Resolves to whether the chat opens. */
  async function start(agent: ChatAgent | null) {
    if (isStarting.current) return false
    isStarting.current = true
    setStartingId(placeIdOf(agent))
    try {
      const hasGoneOn = watchPerson()
      // Before the list is there, an agent's chat would look like none.
      await store.listSettled()
      if (store.getState().list.status === 'failed') {
        store.reloadList()
        await store.listSettled()
      }
      if (!isMounted.current) return false // Or another workspace is chosen, which has other agents.
      const { list, hidden } = store.getState()
      const threads = list.status === 'ready' ? list.threads.filter(({ threadId }) => !hidden.includes(threadId)) : []
      const earlier = agentPlaces(threads, agents).own.get(placeIdOf(agent))
      if (earlier && !hasGoneOn()) store.focusChat(store.pick(earlier, 'screen'))
      const refusal = earlier ? null : await store.startWith(agent, hasGoneOn)
      if (refusal) tell(notMade(refusal))
      return !refusal
    } catch (error) {
      console.error('chat.agent_chat_failed', error)
      tell(CHAT_COPY.startFailed)
      return false
    } finally {
      isStarting.current = false
      setStartingId(null)
    }
  }

  return { startingId, start }
}
