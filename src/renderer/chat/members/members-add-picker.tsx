/*
 * Lets the user tick one agent and several people who should join a chat. The ticks are a draft:
 * until the form is submitted, nothing reaches the caller. Submitting hands over the agent first,
 * then waits for the people to be added, then closes the dialog. The busy flag lives in the outer
 * component because both the dialog shell and the form inside it need it. Agents and people have
 * separate statuses, so one list stays usable while the other loads or fails.
 */
import { useId, useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { Button } from '../../shared/controls/button'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { matches, searchKey } from '../../shared/search-text'
import { CHAT_COPY } from '../chat-copy'
import type { HandOffPick } from '../store/open-chat'
import { MEMBERS_COPY } from './members-copy'
import { ListState, PickerForm, PickerGroup, PickerNote, PickRow } from './picker-pieces'
import type { AddablePeople } from './use-chat-members'

/** The agents that can still join a chat. The picked one joins with the next message. */
export type AgentsToAdd = {
  readonly agents: readonly ChatAgent[]
  /** Shows where there are none. */
  readonly noneText: string
  /**
   * `agents` counts only at "ready"; at any other status the picker treats the list as empty.
   */
  readonly status: 'loading' | 'ready' | 'failed'
  readonly reload: () => void
  readonly picked: HandOffPick | null
  /**
   * Null clears the pick.
   */
  readonly pick: (pick: HandOffPick | null) => void
}

type Props = {
  readonly open: boolean
  readonly addable: AddablePeople
  readonly onRetryPeople: () => void
  readonly agents: AgentsToAdd
  /**
   * The dialog stays busy until this settles. A rejection leaves it open with the ticks intact.
   */
  readonly onAddPeople: (people: readonly ChatPerson[]) => Promise<void>
  readonly onClose: () => void
  readonly returnFocus: () => void
}

export function MembersAddPicker({ open, returnFocus, ...props }: Props) {
  const titleId = useId()
  const [busy, setBusy] = useState(false)

  // Goes to the body after the spread props, so it takes the place of the caller's `onAddPeople`.
  // The flag is cleared on failure too, and the rejection still travels on to `submit`.
  async function addPeople(people: readonly ChatPerson[]) {
    setBusy(true)
    await props.onAddPeople(people).finally(() => setBusy(false))
  }

  return (
    <ModalDialog
      open={open}
      busy={busy}
      labelledBy={titleId}
      placement="picker"
      closeOnBackdrop
      onRequestClose={props.onClose}
      returnFocus={returnFocus}
    >
      <PickerBody {...props} titleId={titleId} busy={busy} onAddPeople={addPeople} />
    </ModalDialog>
  )
}

type BodyProps = Omit<Props, 'open' | 'returnFocus'> & { readonly titleId: string; readonly busy: boolean }

function PickerBody({ titleId, busy, addable, onRetryPeople, agents, onAddPeople, onClose }: BodyProps) {
  const [search, setSearch] = useState('')
  // Has no setter on purpose of the comparison below: it keeps the pick as it was when the body
  // mounted, even if `agents.picked` changes later.
  const [startingId] = useState(agents.picked?.agentId)
  const [tickedId, setTickedId] = useState(startingId)
  // Whole records rather than ids, since `onAddPeople` takes the people themselves.
  const [chosen, setChosen] = useState<readonly ChatPerson[]>([])

  const key = searchKey(search)
  const listedAgents = agents.status === 'ready' ? agents.agents : []
  const listedPeople = addable.status === 'ready' ? addable.people : []
  const shownAgents = listedAgents.filter(({ name }) => matches(key, name))
  const shownPeople = listedPeople.filter((person) => personMatches(person, key))
  // Needs at least one listed entry. Where both lists are empty, their own loading, failed or none
  // texts speak instead of "no matches".
  const hasNoMatch = shownAgents.length + shownPeople.length === 0 && listedAgents.length + listedPeople.length > 0

  // Looks in the full list, not the shown one, so a search that hides the ticked agent doesn't
  // drop the tick.
  const ticked = listedAgents.find(({ id }) => id === tickedId)
  // Compares what both ids find in the same list. Starting from Survey, ticking Minutes gives two
  // different agents, and un-ticking gives undefined against Survey: both are changes. While the
  // agents load, or if the starting agent is no longer listed and nothing else is ticked, both
  // sides are undefined and the pick is left alone.
  const hasTickChanged = ticked !== listedAgents.find(({ id }) => id === startingId)
  // Un-ticking the starting agent counts as something to submit, although nothing is ticked then.
  // An unchanged tick isn't blocked either: Add then just closes the dialog.
  const isBlocked = !ticked && !hasTickChanged && chosen.length === 0
  // Compares by id, so a person stays ticked when the list is read again and holds new objects.
  const isChosen = ({ userId }: ChatPerson) => chosen.some((person) => person.userId === userId)

  async function submit() {
    // Enter on a tick box submits the form without going through the button, so the button's
    // disabled state isn't enough.
    if (isBlocked || busy) return
    // Comes before the wait, so the agent's pick stands even if adding the people fails.
    if (hasTickChanged) agents.pick(ticked ? { agentId: ticked.id, name: ticked.name } : null)
    // A rejection ends `submit` here, before `onClose`.
    if (chosen.length > 0) await onAddPeople(chosen)
    onClose()
  }

  const footer = (
    <>
      <Button variant="secondary" size="bar" disabled={busy} onClick={onClose}>
        {CHAT_COPY.cancel}
      </Button>
      <Button type="submit" size="bar" busy={busy} disabledReason={isBlocked ? MEMBERS_COPY.pickToAdd : null}>
        {busy ? MEMBERS_COPY.adding : MEMBERS_COPY.addButton}
      </Button>
    </>
  )
  // The agents group also stays when no agent is listed, to hold the loading, failed or none text;
  // it goes only when the search hides each listed agent. The people group stays at every status
  // but "ready", where it needs a match.
  return (
    <PickerForm {...{ titleId, search, footer }} title={CHAT_COPY.searchAgents} onSearch={setSearch} onSubmit={submit}>
      {(listedAgents.length === 0 || shownAgents.length > 0) && (
        <PickerGroup legend={CHAT_COPY.agents} disabled={busy}>
          <ListState
            status={agents.status}
            loading={CHAT_COPY.agentsLoading}
            failed={CHAT_COPY.agentsFailed}
            onRetry={agents.reload}
          />
          {shownAgents.map((agent) => (
            <PickRow
              key={agent.id}
              who={agent}
              checked={agent === ticked}
              onToggle={() => setTickedId(agent === ticked ? undefined : agent.id)}
            />
          ))}
          {agents.status === 'ready' && (
            <p className="px-2 py-1 text-muted type-caption">
              {shownAgents.length > 0 ? MEMBERS_COPY.addAgentHint : agents.noneText}
            </p>
          )}
        </PickerGroup>
      )}
      {(addable.status !== 'ready' || shownPeople.length > 0) && (
        <PickerGroup legend={CHAT_COPY.people} disabled={busy}>
          {addable.status === 'closed' && <PickerNote>{addable.reason}</PickerNote>}
          <ListState
            status={addable.status}
            loading={CHAT_COPY.peopleLoading}
            failed={CHAT_COPY.peopleFailed}
            onRetry={onRetryPeople}
          />
          {shownPeople.map((person) => (
            <PickRow
              key={person.userId}
              who={person}
              checked={isChosen(person)}
              onToggle={() =>
                setChosen(
                  isChosen(person) ? chosen.filter(({ userId }) => userId !== person.userId) : [...chosen, person],
                )
              }
            />
          ))}
        </PickerGroup>
      )}
      {hasNoMatch && <PickerNote>{CHAT_COPY.noMatches}</PickerNote>}
    </PickerForm>
  )
}

function personMatches({ displayName, email }: ChatPerson, key: string): boolean {
  // `email` can be null, and is then searched as empty text.
  return matches(key, displayName) || matches(key, email ?? '')
}
