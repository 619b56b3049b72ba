import type { RefObject } from 'react'
import { SetFilterChip } from '../../shared/controls/chips'
import { AskBox } from '../../shared/conversation/ask-box'
import { CONVERSATION_COPY } from '../../shared/conversation/conversation-copy'
import { CHAT_COPY, HAND_OFF_COPY } from '../chat-copy'
import { ChatFace } from '../faces/chat-faces'
import { activeTurn, type HandOffPick, type OpenChat } from '../store/open-chat'
import { useChatStore } from '../store/use-chat-store'

type Props = {
  readonly chatKey: string
  readonly chat: OpenChat
  readonly boxRef: RefObject<HTMLTextAreaElement | null>
}

/** The message box of a chat. What it holds lives in the store, and so follows the chat between page and window. */
export function ChatComposer({ chatKey, chat, boxRef }: Props) {
  const store = useChatStore()
  const { draft, handoff } = chat
  const running = activeTurn(chat)

  function removeHandoff() {
    store.setHandoff(chatKey, null)
    boxRef.current?.focus()
  }

  return (
    <div className="flex flex-col gap-2">
      {handoff && <HandOffChip pick={handoff} onRemove={removeHandoff} />}
      <AskBox
        look="product"
        textareaRef={boxRef}
        label={CHAT_COPY.messageLabel}
        placeholder={handoff ? HAND_OFF_COPY.placeholder(handoff.name) : CHAT_COPY.message}
        value={draft}
        onChange={(text) => store.setDraft(chatKey, text)}
        onSend={(text) => store.send(chatKey, text)}
        sendLabel={CHAT_COPY.send}
        sendBlocked={running !== undefined}
        stop={
          running
            ? {
                label: running.stopping ? CONVERSATION_COPY.stoppingLabel : CHAT_COPY.stop,
                title: running.stopping ? CHAT_COPY.stopping : CHAT_COPY.stop,
                stopping: running.stopping,
                onStop: () => store.stop(chatKey),
              }
            : null
        }
      />
    </div>
  )
}

function HandOffChip({ pick: { agentId, name }, onRemove }: { pick: HandOffPick; onRemove: () => void }) {
  return (
    <div className="flex">
      <SetFilterChip
        icon={<ChatFace chat={{ agentId, agentName: name }} size={16} />}
        removeLabel={HAND_OFF_COPY.remove(name)}
        onRemove={onRemove}
      >
        {HAND_OFF_COPY.chip(name)}
      </SetFilterChip>
    </div>
  )
}
