/*
 * Shows who is in a chat, with a button that opens the add picker and a card for the agent that
 * joins next. Members, addable people and agents arrive as props; the panel itself keeps just
 * whether the picker is open and the notices from the last adding. People ticked in the picker go
 * to `add`, and what it resolves to is shown as an alert under the list. The agent's pick bypasses
 * that path: it goes straight through `agents.pick` and comes back as `agents.picked`.
 */
import { useId, useRef, useState } from 'react'
import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { CloseButton } from '../../shared/controls/close-button'
import { IconButton } from '../../shared/controls/icon-button'
import { AgentFace } from '../../shared/faces/agent-face'
import { CHAT_COPY } from '../chat-copy'
import { FaceStack, MemberFace, type MemberRow } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { type AgentsToAdd, MembersAddPicker } from './members-add-picker'
import { MEMBERS_COPY } from './members-copy'
import { ListState, PickerNote } from './picker-pieces'
import type { AddablePeople, ChatMembers } from './use-chat-members'

/**
 * Takes `members` and `reloadMembers` from the hook's result, so the two can be spread in
 * together.
 */
type Props = ChatMembers & {
  readonly titleId: string
  readonly title: string
  readonly rows: readonly MemberRow[]
  readonly addable: AddablePeople
  /**
   * Used here just as the picker's retry. The first read has to be started by whoever renders the
   * panel.
   */
  readonly readAddable: () => void
  readonly agents: AgentsToAdd
  /** Opens with the add dialog on top. */
  readonly addAsked: boolean
  /** Resolves to a notice for each person who wasn't added. */
  readonly add: (people: readonly ChatPerson[]) => Promise<readonly string[]>
  readonly onClose: () => void
}

/** The content of the panel at the right edge that lists who is in a chat. */
export function MembersPanel(props: Props) {
  const { titleId, title, rows, members, addable, agents } = props
  // `addAsked` counts at mount only; a later change of the prop neither opens nor closes the
  // picker.
  const [isAdding, setAdding] = useState(props.addAsked)
  // Set before the picker closes, because the picker awaits `onAddPeople`. An empty result clears
  // them.
  const [notices, setNotices] = useState<readonly string[]>([])
  // Takes the focus when the picker closes and when the picked agent is removed.
  const addButtonRef = useRef<HTMLButtonElement>(null)
  const headingId = useId()

  return (
    <>
      <div className="flex justify-end p-3">
        <CloseButton onClose={props.onClose} />
      </div>
      <div className="flex flex-col items-center gap-3 px-5 pb-6">
        <FaceStack rows={rows} size="lg" />
        <h2 id={titleId} dir="auto" className="wrap-anywhere text-center type-title">
          {title}
        </h2>
      </div>
      <section aria-labelledby={headingId} className="px-3 pb-5">
        <div className="flex items-center justify-between ps-2">
          <h3 id={headingId} className="text-muted type-label">
            {MEMBERS_COPY.members} <span className="ms-1 tabular-nums">{rows.length}</span>
          </h3>
          <IconButton
            ref={addButtonRef}
            label={CHAT_COPY.searchAgents}
            disabledReason={addDisabledReason(addable, agents)}
            onClick={() => {
              // Notices belong to the previous attempt, so they go before a new one starts.
              setNotices([])
              setAdding(true)
            }}
          >
            <ChatIcon name="plus" />
          </IconButton>
        </div>
        <ul aria-busy={members.status === 'loading'}>
          {rows.map((row) => (
            <li key={row.key} className="flex min-h-11 items-center gap-3 px-2">
              <MemberFace row={row} size="md" />
              <span dir="auto" data-tip-cut className="grow truncate text-left type-strong">
                {row.name}
              </span>
              <span className="text-muted type-caption">{MEMBERS_COPY[row.kind]}</span>
            </li>
          ))}
        </ul>
        <ListState
          status={members.status}
          loading={MEMBERS_COPY.loading}
          failed={MEMBERS_COPY.failed}
          onRetry={props.reloadMembers}
        />
        {members.status === 'ready' && members.people.length === 0 && <PickerNote>{MEMBERS_COPY.empty}</PickerNote>}
        <PickedAgent adding={agents} onRemoved={() => addButtonRef.current?.focus()} />
        <div role="alert" className="px-2 pt-2 text-destructive">
          {notices.map((notice) => (
            <p key={notice}>{notice}</p>
          ))}
        </div>
      </section>
      <MembersAddPicker
        open={isAdding}
        addable={addable}
        agents={agents}
        onRetryPeople={props.readAddable}
        onAddPeople={async (people) => setNotices(await props.add(people))}
        onClose={() => setAdding(false)}
        returnFocus={() => addButtonRef.current?.focus()}
      />
    </>
  )
}

/** Adding is off only when neither a person nor an agent can be added. */
export function addDisabledReason(addable: AddablePeople, { status, agents, noneText }: AgentsToAdd): string | null {
  // An empty agent list proves nothing until its status is "ready". Loading or failed lists leave
  // the button on, so the picker can show their state and offer a retry. With everybody added and
  // no agents left, the reason reads "There is nobody left to add. No other agent can join."
  const isOff = addable.status === 'closed' && status === 'ready' && agents.length === 0
  return isOff ? `${addable.reason} ${noneText}` : null
}

type PickedAgentProps = { readonly adding: AgentsToAdd; readonly onRemoved: () => void }

function PickedAgent({ adding: { picked, agents, pick }, onRemoved }: PickedAgentProps) {
  if (!picked) return null
  // The picked agent may be missing from the list, for instance while it loads. The card then has
  // no picture, but keeps its name, which comes from the pick itself.
  const picture = agents.find(({ id }) => id === picked.agentId)?.picture ?? null
  return (
    <div className="mt-2 flex items-center gap-3 rounded-card bg-subtle py-2 ps-3 pe-1">
      <AgentFace face={{ name: picked.name, picture }} size={24} />
      <div className="min-w-0 grow">
        <p className="truncate type-strong">{picked.name}</p>
        <p role="status" className="text-secondary type-caption">
          {MEMBERS_COPY.joinsNext}
        </p>
      </div>
      <IconButton
        label={CHAT_COPY.remove(picked.name)}
        onClick={() => {
          // Clearing the pick takes this card away together with the button that was just pressed.
          // `onRemoved` therefore moves the focus to the add button, or it would be lost.
          pick(null)
          onRemoved()
        }}
      >
        <ChatIcon name="close" />
      </IconButton>
    </div>
  )
}
