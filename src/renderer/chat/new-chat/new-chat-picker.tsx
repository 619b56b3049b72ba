/*
 * Draws the dialog that starts a new chat: searchable agents and people, chips for those picked,
 * and a project button in the footer. `useNewChat` holds the picks, both reads, the project and
 * the start itself; the form adds the search text and decides which groups to show. A successful
 * start is reported through `onStart`, while a refusal appears as the form's error. The form also
 * reports upwards whether a start is running, because the dialog around it has to know.
 */
import { type MouseEvent, useEffect, useId, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { SetFilterChip } from '../../shared/controls/chips'
import { FormError } from '../../shared/fields/form-error'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { matches, searchKey } from '../../shared/search-text'
import { CHAT_COPY } from '../chat-copy'
import { firstName } from '../faces/chat-names'
import { ListState, PickerForm, PickerGroup, PickerNote, PickFace, PickRow, pickName } from '../members/picker-pieces'
import type { StartedChat } from '../store/chat-desk'
import { NewChatProject } from './new-chat-project'
import { type NewChat, pickId, useNewChat } from './use-new-chat'

type Props = {
  readonly open: boolean
  readonly viewerId: string
  /** Close the dialog here. */
  readonly onStart: (started: StartedChat) => void
  readonly onClose: () => void
  readonly returnFocus: (opener: HTMLElement | null) => void
}

/** Starts a chat with agents and people, perhaps in a project. Every opening reads them afresh. */
export function NewChatPicker({ open, returnFocus, ...props }: Props) {
  const titleId = useId()
  // Set by the form's effect. If the form goes away in the middle of a start, the flag can stay
  // true, so the dialog heeds it only while `open`.
  const [busy, setBusy] = useState(false)
  return (
    <ModalDialog
      open={open}
      busy={open && busy}
      labelledBy={titleId}
      placement="picker"
      closeOnBackdrop
      onRequestClose={props.onClose}
      returnFocus={returnFocus}
    >
      <NewChatForm {...props} titleId={titleId} onBusy={setBusy} />
    </ModalDialog>
  )
}

type FormProps = Omit<Props, 'open' | 'returnFocus'> & {
  readonly titleId: string
  readonly onBusy: (busy: boolean) => void
}

function NewChatForm({ titleId, viewerId, onStart, onClose, onBusy }: FormProps) {
  const chat = useNewChat(viewerId, onStart)
  const { picks, starting } = chat
  const [search, setSearch] = useState('')
  // An effect, because a child may not set its parent's state while rendering. `setBusy` keeps its
  // identity, so this runs at mount and when `starting` changes.
  useEffect(() => onBusy(starting), [onBusy, starting])

  const [agents, people] = [chat.agents.state, chat.people.state]
  const key = searchKey(search)
  // The search narrows only what is shown. Picks live in `useNewChat`, so a picked agent that the
  // search hides stays picked.
  const shownAgents = agents.status === 'ready' ? agents.agents.filter(({ name }) => matches(key, name)) : []
  const shownPeople =
    people.status === 'ready' ? people.people.filter(({ displayName }) => matches(key, displayName)) : []
  // A group whose read isn't ready stays, whatever the search says, since it has its loading or
  // failure to show. Once ready it needs a match.
  const showsAgents = agents.status !== 'ready' || shownAgents.length > 0
  const showsPeople = people.status !== 'ready' || shownPeople.length > 0

  // Start is off without a pick. There is no Cancel here, because the form gets `onClose` and
  // draws a close button instead.
  const footer = (
    <>
      <NewChatProject chat={chat} />
      <Button
        type="submit"
        size="bar"
        busy={starting}
        disabledReason={picks.length === 0 ? CHAT_COPY.pickSomeone : null}
      >
        {starting ? CHAT_COPY.starting : CHAT_COPY.startChat}
      </Button>
    </>
  )
  // Refused agents put their message in place of the agents group. If the people failed as well,
  // their group is left out, so that the refusal stands alone. "No matches" needs both reads to be
  // ready with nothing to show. The close button checks `starting` itself, so it does nothing
  // while a chat is being created.
  return (
    <PickerForm
      {...{ titleId, search, footer }}
      title={CHAT_COPY.newChat}
      chips={picks.length > 0 && <PickedChips chat={chat} />}
      error={chat.startError}
      onSearch={setSearch}
      onSubmit={chat.start}
      onClose={() => !starting && onClose()}
    >
      {agents.status === 'refused' && (
        <div className="px-2 py-1.5">
          <FormError>{agents.message}</FormError>
        </div>
      )}
      {showsAgents && agents.status !== 'refused' && (
        <PickerGroup legend={CHAT_COPY.agents} disabled={starting}>
          <ListState
            status={agents.status}
            loading={CHAT_COPY.agentsLoading}
            failed={CHAT_COPY.agentsFailed}
            onRetry={chat.agents.retry}
          />
          {shownAgents.map((agent) => (
            <PickRow
              key={agent.id}
              who={agent}
              checked={chat.isPicked(agent)}
              blockedWhy={chat.agentBlocked(agent) ? CHAT_COPY.oneAgentOnly : null}
              onToggle={() => chat.toggle(agent)}
            />
          ))}
        </PickerGroup>
      )}
      {showsPeople && !(agents.status === 'refused' && people.status === 'failed') && (
        <PickerGroup legend={CHAT_COPY.people} disabled={starting}>
          <ListState
            status={people.status}
            loading={CHAT_COPY.peopleLoading}
            failed={CHAT_COPY.peopleFailed}
            onRetry={chat.people.retry}
          />
          {shownPeople.map((person) => (
            <PickRow
              key={person.userId}
              who={person}
              checked={chat.isPicked(person)}
              onToggle={() => chat.toggle(person)}
            />
          ))}
        </PickerGroup>
      )}
      {!showsAgents && !showsPeople && <PickerNote>{CHAT_COPY.noMatches}</PickerNote>}
    </PickerForm>
  )
}

/**
 * Chips follow the order of `picks`. Toggling someone who is picked takes them out again, so the
 * chip's remove button shares `toggle` with the rows.
 */
function PickedChips({ chat: { picks, toggle } }: { readonly chat: NewChat }) {
  /** A removed chip would take the focus with it. */
  const focusSearch = ({ currentTarget }: MouseEvent) => currentTarget.closest('form')?.querySelector('input')?.focus()
  // The capture handler runs before the chip's own click handler, so the focus has moved to the
  // search field, the form's first input, while the chip is still there.
  return (
    <ul
      aria-label={CHAT_COPY.picked}
      onClickCapture={focusSearch}
      className="flex max-h-24 flex-wrap gap-1.5 overflow-y-auto"
    >
      {picks.map((pick) => (
        <li key={pickId(pick)} className="flex">
          <SetFilterChip
            icon={<PickFace who={pick} size={16} />}
            removeLabel={CHAT_COPY.remove(pickName(pick))}
            onRemove={() => toggle(pick)}
          >
            {firstName(pickName(pick))}
          </SetFilterChip>
        </li>
      ))}
    </ul>
  )
}
