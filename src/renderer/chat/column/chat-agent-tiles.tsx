/*
 * Shows the pinned agents as a grid of faces, or what stands in for it while there are no agents
 * or no pins. The roster tells whether the agents could be read; the column's state tells which
 * are pinned and which thread is an agent's own. A tile asks for a rename through its menu, and
 * the parent then opens a single field below the grid, so at most one agent is being renamed here.
 */
import { useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import { AgentFace } from '../../shared/faces/agent-face'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CHAT_COPY } from '../chat-copy'
import { CHAT_ROW_FACE, UnreadDot } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { firstName, spokenName } from '../faces/chat-names'
import { ListState } from '../members/picker-pieces'
import { useNeedsWorkspace } from '../store/use-chat-store'
import { ChatRowRename } from './chat-row-rename'
import { EntryMenu, useEntryMenu } from './menus/entry-menu'
import { useAgentItems } from './menus/use-menu-items'
import { useAgentPlace } from './use-agent-place'
import { useChatColumn } from './use-chat-column'

/**
 * Fits as many columns of at least 4.5rem as the width allows and stretches them to fill it. At a
 * 16 px root, 300 px hold four: 4 × 72 plus three gaps of 2 make 294.
 */
const GRID_CLASS = 'grid grid-cols-[repeat(auto-fill,minmax(4.5rem,1fr))] gap-0.5 pb-1'
const TILE_CLASS = 'flex flex-col items-center gap-1.5 px-1 pt-2.5 pb-1.5'
const PLACEHOLDER_TILES = [1, 2, 3]

/** The pinned agents, at the top of the column. */
export function ChatAgentTiles() {
  const { agents, status, reload } = useAgentRoster()
  const { pins, own } = useChatColumn()
  const [renamingId, setRenamingId] = useState<string | null>(null)
  // Looked up among the pins on each render, so unpinning the agent closes its field. An agent
  // without a thread of its own has no chat to rename and gets no field.
  const renaming = pins.pinned.find(({ id }) => id === renamingId)
  const renamedThread = renaming && own.get(renaming.id)

  const needsWorkspace = useNeedsWorkspace()
  if (agents.length === 0 && needsWorkspace) return null
  if (agents.length === 0 && status === 'loading') return <TilesSkeleton />
  if (agents.length === 0) {
    return <ListState status={status} loading="" failed={CHAT_COPY.agentsRowFailed} onRetry={reload} />
  }
  // The hint needs an agent that could be pinned; with none, nothing shows.
  if (pins.pinned.length === 0) {
    return (
      pins.unpinned.length > 0 && (
        <p className="flex items-center gap-2 p-2 text-muted type-caption">
          <ChatIcon name="pin" size={14} />
          {CHAT_COPY.pinHint}
        </p>
      )
    )
  }
  return (
    <>
      <ul aria-label={CHAT_COPY.yourAgents} className={GRID_CLASS}>
        {pins.pinned.map((agent) => (
          <AgentTile key={agent.id} agent={agent} onRename={() => setRenamingId(agent.id)} />
        ))}
      </ul>
      {renamedThread && (
        <ChatRowRename
          key={renaming.id}
          thread={renamedThread}
          entryId={renaming.id}
          mark={<AgentFace face={renaming} size={CHAT_ROW_FACE} />}
          onDone={() => setRenamingId(null)}
        />
      )}
    </>
  )
}

function AgentTile({ agent, onRename }: { readonly agent: ChatAgent; readonly onRename: () => void }) {
  const place = useAgentPlace(agent)
  const { named, unread, current } = place
  const menu = useEntryMenu(agent.id, useAgentItems(place, onRename))
  // The tile has room for the first name, so the tip and the text for screen readers carry the
  // full one, together with `named` where there is one.
  return (
    <li data-selected={current} className="list-row relative rounded-card">
      <button
        type="button"
        {...menu.entryProps}
        {...place.buttonProps}
        aria-current={current ? 'page' : undefined}
        data-tip={named ? `${agent.name}: ${named}` : agent.name}
        className={`${TILE_CLASS} w-full rounded-card -outline-offset-2 aria-busy:opacity-60`}
      >
        <span className="sr-only">{spokenName(agent.name, named, unread && CHAT_COPY.unreadShort)}</span>
        <span className="relative">
          <AgentFace face={agent} size={52} />
          {unread && <UnreadDot className="absolute -end-0.5 -top-0.5 ring-2 ring-side" />}
        </span>
        <span aria-hidden dir="auto" className="max-w-full truncate text-secondary type-caption">
          {firstName(agent.name)}
        </span>
      </button>
      <EntryMenu
        menu={menu}
        title={agent.name}
        face={<AgentFace face={agent} size={20} />}
        // At their full size for a finger, the tools would cover the face.
        className="absolute end-0 top-0 flex rounded-control bg-elevated shadow-card [&_button]:min-h-0! [&_button]:min-w-0!"
      />
    </li>
  )
}

/**
 * Uses the tiles' own grid and padding, so that little moves when the agents arrive. `size-13` is
 * 3.25rem, 52 px at a 16 px root, like the real face.
 */
function TilesSkeleton() {
  return (
    <div className={GRID_CLASS}>
      <SkeletonStatus>{CHAT_COPY.agentsLoading}</SkeletonStatus>
      {PLACEHOLDER_TILES.map((tile) => (
        <div key={tile} className={TILE_CLASS}>
          <Bone className="size-13" />
          <Bone className="my-0.75 h-2.75 w-10" />
        </div>
      ))}
    </div>
  )
}
