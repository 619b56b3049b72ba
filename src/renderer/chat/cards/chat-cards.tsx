import { createContext, type ReactNode, useContext, useMemo } from 'react'
import type { CardAnswer } from '../../../bridge/chat/chat-answers'
import { activeTurn, type OpenChat } from '../store/open-chat'
import { useChatStore } from '../store/use-chat-store'
import { cardAnswersSent } from './card-answers-sent'
import { ASK_CARD_COPY } from './card-copy'

/** What the agents' cards know of the chat around them. */
type ChatCards = Pick<OpenChat, 'threadId' | 'webLink'> & {
  /** Null in a floating window. */
  readonly viewerId: string | null
  /** By tool call id. */
  readonly answers: ReadonlyMap<string, string>
  readonly running: boolean
  /** Why no card can be answered now. */
  readonly lockReason: string | null
  /** Both say whether the message was taken. */
  readonly answer: (text: string, answer: CardAnswer) => boolean
  readonly send: (text: string) => boolean
}

const CardsContext = createContext<ChatCards>({
  threadId: null,
  webLink: null,
  viewerId: null,
  answers: new Map(),
  running: false,
  lockReason: ASK_CARD_COPY.noChat,
  answer: () => false,
  send: () => false,
})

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
  const running = activeTurn(chat) !== undefined

  // Only a turn that starts or ends can answer a card. Its pieces leave the value, and so all cards, alone.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `running` and `saved` change whenever a turn does that.
  const cards = useMemo((): ChatCards => {
    const whileRunning = running ? ASK_CARD_COPY.turnRunning : null
    return {
      ...{ threadId, webLink, viewerId, running },
      answers: cardAnswersSent(chat),
      lockReason: threadId ? whileRunning : ASK_CARD_COPY.noChat,
      answer: (text, answer) => store.answerCard(chatKey, text, answer),
      send: (text) => store.send(chatKey, text, { keepDraft: true }),
    }
  }, [store, chatKey, threadId, webLink, viewerId, running, saved])
  return <CardsContext value={cards}>{children}</CardsContext>
}
