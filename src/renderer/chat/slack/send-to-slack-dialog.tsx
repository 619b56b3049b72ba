/*
 * Lets a person choose where in Slack an answer should go, by searching the people and channels or
 * by typing a name. The dialog keeps the query, the picked person and whether the last try was
 * refused, while `Destinations` reads and filters the lists and reports back through its
 * callbacks. Each way of sending ends in `send`, which hands a destination to the caller. The
 * dialog doesn't close itself after a send: that is up to the caller, and a refusal leaves it open
 * with an error.
 */
import { type KeyboardEvent, useEffect, useId, useState } from 'react'
import type { SlackPerson } from '../../../bridge/chat/slack-choices'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { TextField } from '../../shared/fields/text-field'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { spokenText } from '../actions/spoken-text'
import { PickerNote } from '../members/picker-pieces'
import { SLACK_COPY } from './slack-copy'
import {
  channelDestination,
  type Destination,
  matchingChannels,
  matchingPeople,
  personDestination,
  personTyped,
} from './slack-destinations'
import { SLACK_ROW_CLASS, SlackChannels, SlackPeople } from './slack-groups'
import { useSlackChannels, useSlackPeople } from './slack-reads'

type Props = {
  /** The answer, as markdown. */
  readonly text: string
  readonly onClose: () => void
  /** Says whether the chat took the request. */
  readonly onSend: (destination: Destination) => boolean
}

/** Render it only while it is open: every opening starts afresh. */
export function SendToSlackDialog({ text, onClose, onSend }: Props) {
  // One prefix for the title, text and hint, so that the aria references stay unique on the page.
  const id = useId()
  const [query, setQuery] = useState('')
  // Held here and not in the list, so the pick and its send button stay when the search no longer
  // shows that person.
  const [picked, setPicked] = useState<SlackPerson | null>(null)
  const [isRefused, setRefused] = useState(false)
  const typed = personTyped(query)
  // Set after every try, so a request that is taken also clears an earlier refusal.
  const send = (destination: Destination) => setRefused(!onSend(destination))

  function sendOnEnter({ key, nativeEvent }: KeyboardEvent) {
    // While an input method is composing, Enter confirms the characters and must not send a
    // half-written name.
    if (key !== 'Enter' || nativeEvent.isComposing || !typed) return
    nativeEvent.preventDefault() // Or the key would go on to press the button that gets the focus back.
    // Enter goes to the typed name even when a listed person is picked. The pick has its own
    // button.
    send(typed)
  }

  return (
    <ModalDialog open labelledBy={`${id}-title`} describedBy={`${id}-text`} closeOnBackdrop onRequestClose={onClose}>
      {/* A fixed height: the dialog doesn't jump while the search narrows the lists. */}
      <div className="flex h-[min(44rem,100dvh-2.25rem)] min-h-112 flex-col">
        <div className="flex flex-col gap-2 px-5 pt-5 pb-1">
          <h2 id={`${id}-title`} className="type-title">
            {SLACK_COPY.title}
          </h2>
          <p id={`${id}-text`} className="text-secondary">
            {SLACK_COPY.text}
          </p>
          <blockquote className="my-1 rounded-card border border-border bg-subtle px-3 py-2 text-secondary">
            <p dir="auto" className="wrap-anywhere line-clamp-3 whitespace-pre-line">
              {spokenText(text)}
            </p>
          </blockquote>
          <TextField
            type="search"
            data-autofocus
            autoComplete="off"
            label={SLACK_COPY.search}
            aria-describedby={`${id}-hint`}
            value={query}
            onChange={({ target }) => {
              setQuery(target.value)
              // The error is about the last try, so it goes as soon as the query is edited.
              setRefused(false)
            }}
            onKeyDown={sendOnEnter}
          />
          <p id={`${id}-hint`} className="text-muted type-caption">
            {SLACK_COPY.searchHint}
          </p>
        </div>
        <div className="relative min-h-0 flex-1 overflow-y-auto px-3 pt-1 pb-2">
          <Destinations {...{ query, typed, picked }} onPick={setPicked} onSend={send} />
        </div>
        <div className="flex flex-col gap-3 border-border border-t px-5 py-3">
          {isRefused && <FormError>{SLACK_COPY.notSent}</FormError>}
          <div className="flex justify-end gap-2">
            <Button variant="secondary" size="bar" onClick={onClose}>
              {SLACK_COPY.cancel}
            </Button>
            {picked && (
              <Button size="bar" className="max-w-2/3" onClick={() => send(personDestination(picked))}>
                <span className="truncate">{SLACK_COPY.toPerson(picked.name)}</span>
              </Button>
            )}
          </div>
        </div>
      </div>
    </ModalDialog>
  )
}

type DestinationsProps = {
  readonly query: string
  readonly typed: Destination | null
  readonly picked: SlackPerson | null
  readonly onPick: (person: SlackPerson) => void
  readonly onSend: (destination: Destination) => void
}

/** A channel, or a typed name, sends at once. A listed person is only picked. */
function Destinations({ query, typed, picked, onPick, onSend }: DestinationsProps) {
  const { state: peopleRead, retry: retryPeople } = useSlackPeople()
  const { read: channelRead, readSlackChannels } = useSlackChannels()
  // Runs at each opening, since the dialog is mounted afresh, and so asks for the channels even if
  // some are already held. `void` keeps the result from being returned to React as a cleanup.
  useEffect(() => void readSlackChannels(), [readSlackChannels])

  // An unfinished or failed read counts as an empty list here. The read itself is still passed
  // down, so its state isn't lost.
  const people = peopleRead.status === 'ok' ? peopleRead.people : []
  const channels = channelRead.status === 'ok' ? channelRead.channels : []
  const foundPeople = matchingPeople(people, query)
  const foundChannels = matchingChannels(channels, query)
  // A typed destination has a row of its own, so it counts as something found.
  const isNothingFound = !typed && foundPeople.length + foundChannels.length === 0
  // Says "no match" only if there was something to search. With 3 people, no channels and a query
  // that fits nobody, the note shows; with both lists empty it doesn't, because the search isn't
  // the cause.
  const hasNoMatch = isNothingFound && peopleRead.status !== 'loading' && people.length + channels.length > 0

  return (
    <>
      {typed && (
        <button type="button" onClick={() => onSend(typed)} className={SLACK_ROW_CLASS}>
          <span className="truncate">{SLACK_COPY.toPerson(typed.label)}</span>
        </button>
      )}
      <SlackPeople read={peopleRead} found={foundPeople} picked={picked} onPick={onPick} onRetry={retryPeople} />
      {!query.trim().startsWith('@') && (
        <SlackChannels
          read={channelRead}
          found={foundChannels}
          onPick={(channel) => onSend(channelDestination(channel))}
          onRetry={readSlackChannels}
        />
      )}
      {hasNoMatch && <PickerNote>{SLACK_COPY.noMatch}</PickerNote>}
    </>
  )
}
