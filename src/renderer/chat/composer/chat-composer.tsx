/*
 * Joins everything that can go into a chat's next message: typed text, dictated text, files,
 * document links, a hand-off and the model. Draft, files, hand-off and model are read from `chat`
 * and changed through the store by `chatKey`, while the open dialog and the last announcement are
 * local. Additions that arrive later, such as dictation or a picked document, change the latest
 * draft instead of the one this render saw. After most side trips the focus returns to the text
 * box through `boxRef`.
 */
import { type MouseEvent, type RefObject, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { ATTACHMENT_ACCEPT } from '../../../bridge/chat/attachments'
import { AskBox } from '../../shared/conversation/ask-box'
import { CONVERSATION_COPY } from '../../shared/conversation/conversation-copy'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { FileInput } from '../../shared/fields/file-input'
import { useKeptDraft } from '../../shared/unsent/use-kept-draft'
import { CHAT_COPY } from '../chat-copy'
import { StagedFiles } from '../files/local-file'
import { activeTurn, type ChatTurn, type OpenChat } from '../store/open-chat'
import { useChatStore, useElsewhere } from '../store/use-chat-store'
import { ADD_COPY } from './add/add-copy'
import { ComposerAddMenu } from './add/composer-add-menu'
import type { DocumentPick } from './add/cortex-documents'
import { CortexPickDialog } from './add/cortex-pick-dialog'
import { type DictationState, useDictation } from './dictation/use-dictation'
import { DictationLine, VoiceTools } from './dictation/voice-tools'
import { withAddedText, withCortexDocument } from './draft-text'
import { HAND_OFF_COPY } from './mentions/hand-off-copy'
import { HandOffChip, HandOffList } from './mentions/hand-off-list'
import { useHandOff } from './mentions/use-hand-off'
import { ModelPicker } from './model/model-picker'
import { useChatModel } from './model/use-chat-model'
import { useFileIntake } from './use-file-intake'

type Props = {
  readonly chatKey: string
  readonly chat: OpenChat
  readonly viewerId: string
  readonly boxRef: RefObject<HTMLTextAreaElement | null>
}

/** The message box of a chat. What it holds lives in the store, and so follows the chat between page and window. */
export function ChatComposer({ chatKey, chat, viewerId, boxRef }: Props) {
  const store = useChatStore()
  const { threadId, draft, files, handoff, draftModel } = chat
  const elsewhere = useElsewhere(chat)
  const running = activeTurn(chat)
  const roster = useAgentRoster()
  const fileInputRef = useRef<HTMLInputElement>(null)
  const [isPickOpen, setPickOpen] = useState(false)
  const [added, setAdded] = useState('')

  // Text that was kept fills an empty draft only; whatever the draft already holds wins.
  useKeptDraft(threadId, draft, (left) => store.changeDraft(chatKey, (latest) => latest || left, chat))
  const intake = useFileIntake(chatKey, chat)
  const model = useChatModel(threadId, draftModel, (modelId) => store.setDraftModel(chatKey, modelId))
  // The dictation state in which the person last typed. `addDictated` compares it with the present
  // one by identity: the same object means that they have typed since that state began.
  const typedDuring = useRef<DictationState>(null)
  /** The microphone's button, if its last press came from the mouse. */
  const clickedMicrophone = useRef<Element>(null)
  // `addDictated` is hoisted, so it can be passed before it is written. It reads `dictation`, so
  // it can't run until this line is done.
  const dictation = useDictation(addDictated, { off: model.read.status === 'unsupported' })
  const { drop } = dictation
  // Leaving a chat lets a recording finish and still adds its text. Closing the chat must drop it,
  // which unmounting alone wouldn't do. The arrow returns what `onClose` gives, for React to use
  // as the cleanup.
  useEffect(() => store.onClose((closed) => closed === chatKey && drop()), [store, chatKey, drop])
  // The manager and the chat's own agent are left out of those who can be handed to.
  const mentions = useHandOff({
    ...{ boxRef, viewerId },
    draft: elsewhere ? '' : draft, // It would offer the people and agents of the chosen workspace.
    setDraft: (text) => store.setDraft(chatKey, text),
    agents: roster.agents.filter(({ id, isManager }) => !isManager && id !== chat.agentId),
    rosterStatus: roster.status,
    onPick: (pick) => store.setHandoff(chatKey, pick),
  })

  // A click made by keyboard has a `detail` of 0, one by mouse counts from 1. The button is noted
  // before the toggle and kept until the text arrives, when `addDictated` needs it.
  function pressMicrophone({ detail, currentTarget }: MouseEvent) {
    clickedMicrophone.current = detail > 0 ? currentTarget : null
    dictation.toggle()
  }

  /** The browser then puts the caret at the end. Whoever has typed since they stopped dictating keeps theirs. */
  function addDictated(text: string) {
    // Works on the latest draft, because transcribing takes time and the draft may have changed
    // meanwhile.
    const add = (blank = '') => store.changeDraft(chatKey, (latest) => withAddedText(latest + blank, text), chat)
    const box = boxRef.current
    // There, Enter would record again. Whoever works the button by keyboard may want just that.
    if (document.activeElement === clickedMicrophone.current) box?.focus()
    // With an empty box, or nothing typed in this state, there is no caret worth keeping.
    if (!box?.value || typedDuring.current !== dictation.state) return add()
    // Read before the text changes, since a new value moves the caret to the end.
    const { selectionStart, selectionEnd } = box
    // Flushed at once, so that the box holds the new text when the selection is set. Say the draft
    // is `Hi` with the caret at 2: it becomes `Hi ` before the dictated text is added, and the
    // caret returns to 2, ahead of the blank.
    flushSync(() => add(' ')) // What is typed next stands before it.
    box.setSelectionRange(selectionStart, selectionEnd)
  }

  /** For a button that goes away when it is pressed, and would take the focus with it. */
  function removeAndFocusBox(remove: () => void) {
    remove()
    boxRef.current?.focus()
  }

  function addDocument({ title, link }: DocumentPick) {
    setPickOpen(false)
    // The hidden status line below reads out the title, as the link goes in while the dialog has
    // the focus.
    store.changeDraft(chatKey, (latest) => withCortexDocument(latest, title, link))
    setAdded(ADD_COPY.added(title))
    setTimeout(() => boxRef.current?.focus()) // The page is inert until the dialog has closed.
  }

  const strip = (
    <>
      {mentions.menu && <HandOffList menu={mentions.menu} onRetry={roster.reload} />}
      {handoff && (
        <HandOffChip pick={handoff} onRemove={() => removeAndFocusBox(() => store.setHandoff(chatKey, null))} />
      )}
      <DictationLine dictation={dictation} />
      <StagedFiles files={files} onRemove={(staged) => removeAndFocusBox(() => intake.remove(staged))} />
      {intake.note && (
        <p role="status" className="wrap-anywhere line-clamp-3 shrink-0 text-destructive type-caption">
          {intake.note}
        </p>
      )}
    </>
  )
  // The file input is clicked from here because it sits outside the menu, and so is still there
  // when the menu has closed.
  const addMenu = (
    <ComposerAddMenu
      uploadOff={intake.uploadOff}
      onUpload={() => fileInputRef.current?.click()}
      onUploadRefused={intake.noteRefusal}
      cortexOff={elsewhere && CHAT_COPY.chooseFirst(elsewhere)}
      onFromCortex={() => setPickOpen(true)}
    />
  )
  // Sending is blocked while a turn runs, and while a hand-off is set with files still staged.
  // With a hand-off, files don't count as content for the box either. The note about files is
  // cleared only when the store accepts the message.
  return (
    <>
      <AskBox
        look="product"
        textareaRef={boxRef}
        label={CHAT_COPY.messageLabel}
        placeholder={handoff ? HAND_OFF_COPY.placeholder(handoff.name) : CHAT_COPY.message}
        value={draft}
        onChange={(text) => {
          // Dictated text goes straight to the store and doesn't pass here, so only the person's
          // own edits are marked.
          typedDuring.current = dictation.state
          store.setDraft(chatKey, text)
          mentions.typed(text)
        }}
        suggest={mentions.suggest}
        onSend={(text) => store.send(chatKey, text) && intake.clearNote()}
        sendLabel={CHAT_COPY.send}
        sendBlocked={running !== undefined || (handoff !== null && files.length > 0)}
        stop={running ? stopButton(running, () => store.stop(chatKey)) : null}
        files={{ strip, button: addMenu, any: files.length > 0 && !handoff, onFiles: intake.take }}
        tools={{
          start: <ModelPicker choice={model} />,
          end: <VoiceTools dictation={dictation} onPress={pressMicrophone} />,
        }}
      />
      <FileInput
        ref={fileInputRef}
        hidden
        multiple
        accept={ATTACHMENT_ACCEPT}
        onFiles={(chosen) => {
          // Taking files by the menu leaves the focus elsewhere; this returns it for typing.
          intake.take(chosen)
          boxRef.current?.focus()
        }}
      />
      {/* Outside the box's form, which Enter in the dialog's search field would submit. */}
      <CortexPickDialog open={isPickOpen} onClose={() => setPickOpen(false)} onPick={addDocument} />
      <p role="status" className="sr-only">
        {added}
      </p>
    </>
  )
}

/**
 * Built only while a turn is active. Once that turn is stopping, both the label and the title
 * change to say so.
 */
function stopButton({ stopping }: ChatTurn, onStop: () => void) {
  return {
    label: stopping ? CONVERSATION_COPY.stoppingLabel : CHAT_COPY.stop,
    title: stopping ? CHAT_COPY.stopping : CHAT_COPY.stop,
    stopping,
    onStop,
  }
}
