/*
 * Lays out the bar above a conversation and owns the dialog in which members are seen and added.
 * The lead, the members that were read and the viewer become rows, which feed the stack of faces,
 * the count and the panel alike. The roster is narrowed to the agents that can still join. The
 * title and the faces open the dialog on the members, the add button opens it for adding, and
 * adding people reads the lists again.
 */
import { useId, useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { AgentFace } from '../../shared/faces/agent-face'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { CHAT_COPY } from '../chat-copy'
import { ShowDraftButton } from '../draft/draft-panel'
import type { Draft } from '../draft/use-draft'
import { FaceStack } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import type { ChatSenders, HandOffPick } from '../store/open-chat'
import { useChatStore } from '../store/use-chat-store'
import { memberRows, type Viewer } from './member-rows'
import type { AgentsToAdd } from './members-add-picker'
import { MEMBERS_COPY } from './members-copy'
import { addDisabledReason, MembersPanel } from './members-panel'
import { type ChatMembers, useAddablePeople } from './use-chat-members'

type Props = ChatMembers & {
  readonly chatKey: string
  /**
   * Null while the chat has no thread; `add` then sends nothing.
   */
  readonly threadId: string | null
  readonly handoff: HandOffPick | null
  readonly title: string
  /** The name of its workspace, where that isn't the chosen one. */
  readonly elsewhere: string | null
  readonly senders: ChatSenders
  readonly viewer: Viewer
  readonly draft: Draft
  /** Without it there is no back button. */
  readonly onBack?: () => void
}

/** Above a conversation on the chat page. It is also the window's drag region. */
export function ChatHeader(props: Props) {
  const { chatKey, threadId, handoff, title, elsewhere, senders, viewer, members, reloadMembers, draft, onBack } = props
  const store = useChatStore()
  const roster = useAgentRoster()
  const { addable, readAddable } = useAddablePeople(threadId)
  // One value for both the dialog and its content: "add" opens the same panel, with `addAsked`
  // set.
  const [panel, setPanel] = useState<'closed' | 'members' | 'add'>('closed')
  // Ties the dialog to the heading inside the panel, which gets the same id.
  const titleId = useId()
  const sayAfterLeaving = useSayAfterLeaving()

  const { lead } = senders
  const rows = memberRows(lead, members, viewer, senders.agents)
  // For the small stack only, which cuts off after four: viewer, lead, joined agent, person
  // becomes lead, joined agent, viewer, person. The sort is stable and makes a copy, so the panel
  // keeps the order of `rows`.
  const agentsFirst = rows.toSorted((a, b) => Number(b.kind === 'agent') - Number(a.kind === 'agent'))
  // The lead needs a test of its own, because its row has the key "agent" without an id and the
  // search through the rows would miss it.
  const canJoin = ({ id, isManager }: ChatAgent) =>
    !isManager && id !== lead.id && !rows.some(({ key }) => key === `agent:${id}`)
  // The overrides must come after the spread roster. For a chat of another workspace the list is
  // empty but "ready", so that the panel can give the reason in `noneText` and doesn't depend on
  // the state of a roster that isn't used.
  const agents: AgentsToAdd = {
    ...roster,
    // The roster is that of the chosen workspace.
    ...(elsewhere ? { agents: [], status: 'ready' } : { agents: roster.agents.filter(canJoin) }),
    noneText: elsewhere ? CHAT_COPY.chooseFirst(elsewhere) : MEMBERS_COPY.noAgentsToAdd,
    picked: handoff,
    // Picking an agent doesn't go through `add`: it sets the handoff of this chat in the store,
    // under `chatKey`.
    pick: (pick) => store.setHandoff(chatKey, pick),
  }

  // Reads the people who can be added on each opening, as they may have changed since the last
  // one.
  function openPanel(content: 'members' | 'add') {
    readAddable()
    setPanel(content)
  }

  // The notices go two ways: back to the panel as the result, and each to `sayAfterLeaving` with
  // the chat's title, since away from this chat the text alone wouldn't say which one it is about.
  async function add(people: readonly ChatPerson[]) {
    const notices = threadId ? await store.addMembers(threadId, people) : []
    for (const notice of notices) sayAfterLeaving(withSubject(notice, title))
    // Both lists are read again even when there were notices, because some of the people may have
    // been added. Somebody who joined belongs in the first list and no longer in the second.
    reloadMembers()
    readAddable()
    return notices
  }

  // Spread into the title button and the faces button, so both act alike. They also count as
  // expanded while the panel is open for adding.
  const opensPanel = {
    'aria-haspopup': 'dialog',
    'aria-expanded': panel !== 'closed',
    onClick: () => openPanel('members'),
  } as const
  // The outer columns take equal shares, which keeps the title centred however many buttons stand
  // on the right, while there is room. The title's column may shrink to nothing, so a long one is
  // cut short.
  return (
    <div
      data-screen-header
      className="window-drag grid h-12 shrink-0 grid-cols-[1fr_minmax(0,auto)_1fr] items-center gap-2 border-border border-b pr-[max(0.75rem,var(--window-controls))] pl-3"
    >
      <div>
        {onBack && (
          <IconButton label={CHAT_COPY.back} onClick={onBack}>
            <ChatIcon name="back" />
          </IconButton>
        )}
        <h2 className="sr-only">{title}</h2>
      </div>
      <Button variant="quiet" size="bar" data-tip={CHAT_COPY.openAgent(title)} className="min-w-0" {...opensPanel}>
        <AgentFace face={lead} size={24} />
        <span dir="auto" className="truncate text-primary">
          {title}
        </span>
        {elsewhere && (
          <span dir="auto" className="truncate font-normal! text-secondary type-caption">
            {elsewhere}
          </span>
        )}
      </Button>
      <div className="flex items-center justify-end">
        <Button variant="quiet" size="bar" data-tip={MEMBERS_COPY.members} {...opensPanel}>
          <span className="sr-only">{MEMBERS_COPY.count(rows.length)}</span>
          <FaceStack rows={agentsFirst} size="sm" on="page" />
        </Button>
        <IconButton
          label={CHAT_COPY.searchAgents}
          disabledReason={addDisabledReason(addable, agents)}
          onClick={() => openPanel('add')}
        >
          <ChatIcon name="userPlus" />
        </IconButton>
        <ShowDraftButton draft={draft} />
      </div>
      <ModalDialog
        open={panel !== 'closed'}
        labelledBy={titleId}
        placement="right"
        closeOnBackdrop
        onRequestClose={() => setPanel('closed')}
      >
        <MembersPanel
          {...{ titleId, title, rows, members, reloadMembers, addable, readAddable, agents, add }}
          addAsked={panel === 'add'}
          onClose={() => setPanel('closed')}
        />
      </ModalDialog>
    </div>
  )
}
