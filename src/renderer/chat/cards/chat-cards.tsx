import { createContext, type ReactNode, useCallback, useContext, useMemo } from 'react'
import type { CardAnswer } from '../../../bridge/chat/card-answer'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { withAddedText } from '../composer/draft-text'
import type { KeptCards } from '../store/create-kept-cards'
import { activeTurn, type OpenChat } from '../store/open-chat'
import { useChatStore, useElsewhere } from '../store/use-chat-store'
import { cardAnswersSent } from './card-answers-sent'
import { ASK_CARD_COPY } from './card-copy'

/** What the agents' cards know of the chat around them. */
export type ChatCards = Pick<OpenChat, 'threadId' | 'webLink'> & {
  /** The name of the chat's workspace, where that isn't the chosen one. */
  readonly elsewhere: string | null
  readonly viewerId: string | null
  /** By tool call id. */
  readonly answers: ReadonlyMap<string, string>
  readonly running: boolean
  /** Why no card can be answered now. */
  readonly lockReason: string | null
  /** What outlives a card's remount. See `useKeptForCard`. */
  readonly kept: KeptCards
  /** Both say whether the message was taken. */
  readonly answer: (text: string, answer: CardAnswer) => boolean
  readonly send: (text: string) => boolean
  /** Puts a text into the message box, with the focus if that has just been lost. */
  readonly addToMessage: (text: string) => void
  /** Keeps the live answers mounted until the returned function is called. */
  readonly holdTurns: () => () => void
}

/** Outside any conversation, nothing can be answered. */
export const NO_CHAT: ChatCards = {
  threadId: null,
  webLink: null,
  viewerId: null,
  answers: new Map(),
  running: false,
  lockReason: ASK_CARD_COPY.noChat,
  kept: new Map(),
  answer: () => false,
  send: () => false,
  addToMessage: () => {},
  holdTurns: () => () => {},
  elsewhere: null,
}

export const CardsContext = createContext(NO_CHAT)
export const useChatCards = () => useContext(CardsContext)

type Props = {
  readonly chatKey: string
  readonly chat: OpenChat
  readonly viewerId: string | null
  readonly children: ReactNode
}

export function ChatCardsProvider({ chatKey, chat, viewerId, children }: Props) {
  const store = useChatStore()
  const { threadId, webLink, saved } = chat
  const elsewhere = useElsewhere(chat)
  const kept = store.keptForCards(threadId)
  const holdTurns = useCallback(() => store.holdTurns(chatKey), [store, chatKey])
  const addToMessage = useCallback(
    (text: string) => {
      store.changeDraft(chatKey, (draft) => withAddedText(draft, text))
      if (keyboardStillIn()) store.focusChat(chatKey)
    },
    [store, chatKey],
  )
  const running = activeTurn(chat) !== undefined

  // Only a turn that starts or ends can answer a card. Its pieces leave the value, and so all cards, alone.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `running` and `saved` change whenever a turn does that.
  const cards = useMemo((): ChatCards => {
    const whileRunning = running ? ASK_CARD_COPY.turnRunning : null
    return {
      ...{ threadId, webLink, elsewhere, viewerId, running, kept, holdTurns, addToMessage },
      answers: cardAnswersSent(chat),
      lockReason: threadId ? whileRunning : ASK_CARD_COPY.noChat,
      answer(text, answer) {
        const isTaken = store.answerCard(chatKey, text, answer)
        if (isTaken) store.focusChat(chatKey) // The card's own controls are about to go.
        return isTaken
      },
      send: (text) => store.send(chatKey, text, { keepDraft: true }),
    }
  }, [store, chatKey, threadId, webLink, elsewhere, viewerId, running, kept, holdTurns, addToMessage, saved])
  return <CardsContext value={cards}>{children}</CardsContext>
}
