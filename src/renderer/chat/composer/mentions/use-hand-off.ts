/*
 * Finds the mention at the caret, offers the people and agents that match it, and applies the one
 * picked. The text box reports its text through `typed`, caret moves through `suggest.onCaret` and
 * keys through `suggest.onKey`. `useMention` turns these into a mention, and a mention opens the
 * menu and starts the read of people. A pick changes the draft and then places the caret, so
 * `setDraft` and `edit` must get the same text.
 */
import { type KeyboardEvent, type RefObject, useId, useLayoutEffect, useState } from 'react'
import type { ChatAgent } from '../../../../bridge/chat/chat-agent'
import type { ChatPerson } from '../../../../bridge/chat/chat-thread'
import { useRead } from '../../../shared/reads/use-read'
import { searchKey } from '../../../shared/search-text'
import { useInboxScope } from '../../../shared/workspace/use-inbox-scope'
import type { HandOffPick } from '../../store/open-chat'
import { type DraftEdit, type Mention, mentionAt, withoutMention, withPersonMention } from '../draft-text'

export type MentionOption =
  | { readonly kind: 'person'; readonly name: string; readonly person: ChatPerson }
  | { readonly kind: 'agent'; readonly name: string; readonly agent: ChatAgent }

export type HandOffMenu = NonNullable<ReturnType<typeof useHandOff>['menu']>

type Options = {
  readonly draft: string
  readonly setDraft: (text: string) => void
  readonly boxRef: RefObject<HTMLTextAreaElement | null>
  /** In lower case. */
  readonly viewerId: string
  /** Those that may receive a hand-off. */
  readonly agents: readonly ChatAgent[]
  readonly rosterStatus: 'loading' | 'ready' | 'failed'
  readonly onPick: (pick: HandOffPick) => void
}

/** The menu that "@" opens. A picked person is written into the draft; a picked agent gets the next message. */
export function useHandOff({ draft, setDraft, boxRef, viewerId, agents, rosterStatus, onPick }: Options) {
  const listId = useId()
  const { mention, read, edit, dismiss } = useMention(draft, boxRef)
  const people = useMentionPeople(mention !== null, viewerId)
  const mentionKey = mention && `${mention.start} ${mention.query}`
  const [moved, setMoved] = useState({ mentionKey, index: 0 })
  // Another mention or a longer query puts the highlight back on the first row. Setting state
  // during the render avoids showing the old position first, and the comparison keeps it from
  // looping.
  if (moved.mentionKey !== mentionKey) setMoved({ mentionKey, index: 0 })

  const options = mention ? matchingOptions(people.people, agents, mention.query) : []
  // The list can shrink under the same query, for instance when the agents change, so the index is
  // held to the last row. An empty list gives -1, and `active` is then undefined.
  const activeIndex = Math.min(moved.index, options.length - 1)
  const active = options[activeIndex]
  const optionId = (index: number) => `${listId}-${index}`

  function pick(option: MentionOption) {
    if (!mention) return
    // A person's name stays in the text. An agent's mention is cut out, since the agent is passed
    // on through `onPick`.
    const changed =
      option.kind === 'person' ? withPersonMention(draft, mention, option.name) : withoutMention(draft, mention)
    setDraft(changed.text)
    edit(changed)
    if (option.kind === 'agent') onPick({ agentId: option.agent.id, name: option.name })
  }

  function onKey({ key, shiftKey, nativeEvent }: KeyboardEvent): boolean {
    // While an input method composes a character, Enter and the arrows belong to it.
    if (!mention || nativeEvent.isComposing) return false
    // Wraps at both ends. The length is added because % keeps a minus sign: with 3 options, up
    // from 0 gives (0 - 1 + 3) % 3 = 2.
    const moveBy = (step: number) =>
      setMoved({ mentionKey, index: (activeIndex + step + options.length) % options.length })
    // Comes before the check for an active option, as the menu can be open with nothing but a note
    // in it.
    if (key === 'Escape') dismiss()
    else if (!active) return false
    else if (key === 'ArrowDown') moveBy(1)
    else if (key === 'ArrowUp') moveBy(-1)
    else if ((key === 'Enter' || key === 'Tab') && !shiftKey) pick(active)
    else return false
    // Tells the caller that the menu has used the key. False leaves it to the text box.
    return true
  }

  return {
    typed: read,
    suggest: {
      open: active ? { listId, activeId: optionId(activeIndex) } : null,
      onKey,
      // A caret move changes no text, so the mention has to be looked up again from the box.
      onCaret: () => read(boxRef.current?.value ?? draft),
    },
    menu: mention && {
      ...{ listId, optionId, options, activeIndex, pick, rosterStatus },
      none: agents.length === 0,
      peopleStatus: people.status,
      retryPeople: people.reload,
    },
  }
}

/** The mention at the caret, unless Escape has dismissed it. */
function useMention(draft: string, boxRef: Options['boxRef']) {
  // The mention counts only for the exact text it was read from. A different draft makes it stale.
  const [reading, setReading] = useState<{ readonly text: string; readonly mention: Mention | null } | null>(null)
  const [dismissedStart, setDismissedStart] = useState<number | null>(null)
  // A new object for each pick, so the effect below runs even when the caret lands at the same
  // position as last time.
  const [edited, setEdited] = useState<DraftEdit | null>(null)

  // After a change from outside the box, the caret is taken to be at the end.
  const mention = reading?.text === draft ? reading.mention : mentionAt(draft, draft.length)
  // Typing on in the dismissed mention keeps the menu closed. Once the caret's mention is gone or
  // starts elsewhere, the dismissal is forgotten.
  if (dismissedStart !== null && mention?.start !== dismissedStart) setDismissedStart(null)

  // As soon as the box has the new text, so that the next key already lands at the caret.
  useLayoutEffect(() => {
    if (!edited) return
    boxRef.current?.focus()
    boxRef.current?.setSelectionRange(edited.caret, edited.caret)
  }, [edited, boxRef])

  return {
    mention: mention?.start === dismissedStart ? null : mention,
    read(text: string) {
      const found = mentionAt(text, boxRef.current?.selectionStart ?? text.length)
      // `mentionAt` makes a new object at each call, so the two are compared by content. An
      // unchanged reading sets no state.
      const isSame = reading?.text === text && JSON.stringify(found) === JSON.stringify(reading.mention)
      if (!isSame) setReading({ text, mention: found })
    },
    edit(change: DraftEdit) {
      // With no mention in the reading, the pick closes the menu.
      setReading({ text: change.text, mention: null })
      setEdited(change)
    },
    dismiss: () => setDismissedStart(mention?.start ?? null),
  }
}

type PeopleRead = { readonly status: 'ready'; readonly people: readonly ChatPerson[] } | { readonly status: 'failed' }

/** The viewer's colleagues. They are read when they are first wanted. */
function useMentionPeople(wanted: boolean, viewerId: string) {
  // Stays true after the menu closes, so the key of the read doesn't fall back to null between
  // mentions.
  const [wasWanted, setWasWanted] = useState(wanted)
  if (wanted && !wasWanted) setWasWanted(true)
  const { workspace } = useInboxScope(viewerId)
  const { state, retry } = useRead<PeopleRead>({
    key: wasWanted ? `${viewerId} ${workspace}` : null,
    async read() {
      const answer = await vemra.chat.listPeople()
      if (answer.status === 'ok') {
        return { status: 'ready', people: answer.people.filter(({ userId }) => userId !== viewerId) }
      }
      console.warn('chat.mention_people_refused', answer.status)
      return { status: 'failed' }
    },
    rejected: { status: 'failed' },
    logName: 'chat.mention_people_failed',
  })
  return { status: state.status, people: state.status === 'ready' ? state.people : [], reload: retry }
}

/** Those with a word in their name that starts with the query, people first. */
function matchingOptions(people: readonly ChatPerson[], agents: readonly ChatAgent[], query: string): MentionOption[] {
  // People come first here and in the drawn groups, so the arrow keys go down the menu as it
  // looks.
  const options: MentionOption[] = [
    ...people.map((person) => ({ kind: 'person' as const, name: person.displayName, person })),
    ...agents.map((agent) => ({ kind: 'agent' as const, name: agent.name, agent })),
  ]
  // The space in front of both sides ties a match to the start of a word: " no" is in " anna noor"
  // but not in " arno".
  const key = ` ${searchKey(query)}`
  return options.filter(({ name }) => ` ${searchKey(name)}`.includes(key))
}
