/*
 * Edits a chat's name in the column and sends it through the store. Enter leads to `save`: an
 * empty or unchanged name is settled here, another one is sent, and `renameOutcome` turns the
 * answer into a note that closes the field or an error that keeps it open. Whether the person has
 * meanwhile gone on decides where the focus goes. While a save runs the field is read-only, and
 * neither keys nor leaving it close it.
 */
import { type KeyboardEvent, type ReactNode, useId, useLayoutEffect, useRef, useState } from 'react'
import { CHAT_TITLE_MAX_LENGTH, type ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { useSayAfterLeaving, withSubject } from '../../shared/navigation/late-notes'
import { watchPerson } from '../../shared/navigation/watch-person'
import { chatName } from '../faces/chat-names'
import type { ChatStore } from '../store/create-chat-store'
import { useChatStore } from '../store/use-chat-store'
import { CHAT_COLUMN_COPY } from './chat-column-copy'
import { useChatColumn } from './use-chat-column'

type RenameAnswer = Awaited<ReturnType<ChatStore['renameChat']>>

type Props = {
  readonly thread: ChatThreadRow
  /** The thread or the place whose entry gets the focus back. */
  readonly entryId: string
  /** Stands before the field. */
  readonly mark: ReactNode
  readonly onDone: () => void
}

/** Renames a chat in the column. Only Enter saves: Escape and leaving the field give up. */
export function ChatRowRename({ thread, entryId, mark, onDone }: Props) {
  const { renameChat } = useChatStore()
  const { notify, setRefocus } = useChatColumn()
  // Kept from the first render, so that a rename made elsewhere doesn't change what counts as
  // unedited.
  const [nameBefore] = useState(() => chatName(thread))
  const [name, setName] = useState(nameBefore)
  const [error, setError] = useState<string | null>(null)
  const [isSaving, setSaving] = useState(false)
  const fieldRef = useRef<HTMLInputElement>(null)
  const errorId = useId()
  const sayAfterLeaving = useSayAfterLeaving()

  // Selecting the name before the first paint lets typing replace it at once.
  useLayoutEffect(() => {
    fieldRef.current?.focus()
    fieldRef.current?.select()
  }, [])

  function finish() {
    // Somebody who has gone on to something else during the save keeps the focus there.
    if (document.activeElement === fieldRef.current) setRefocus({ id: entryId, on: 'entry' })
    onDone()
  }

  async function save() {
    // Spaces at the ends don't count: “ Panels ” is sent as “Panels”, and if the chat is called
    // that already, nothing is sent.
    const title = name.trim()
    if (title === '') return setError(CHAT_COLUMN_COPY.nameEmpty)
    // Somebody else may have renamed it since the field opened.
    if (title === nameBefore.trim() || title === chatName(thread)) return finish()
    setSaving(true)
    // Starts before the request, to notice a move made while it runs.
    const hasGoneOn = watchPerson()
    const answer = await renameChat(thread.threadId, title)
    setSaving(false)
    const outcome = renameOutcome(answer)
    // Failures are also handed on for somebody who has left by now, with the chat's name, since
    // the field is no longer there to show which one is meant.
    if (answer.status !== 'renamed') {
      sayAfterLeaving(withSubject(outcome.kind === 'fix' ? outcome.error : outcome.note, chatName(thread)))
    }
    if (outcome.kind === 'fix') {
      setError(outcome.error)
      // The field takes the focus back unless the person is busy elsewhere.
      if (!hasGoneOn()) fieldRef.current?.focus()
    } else {
      notify(outcome.note)
      finish()
    }
  }

  function onKeyDown(event: KeyboardEvent) {
    // During composition, as in Japanese input, Enter confirms the characters being typed and must
    // not save, nor may Escape close the field.
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
    event.preventDefault()
    // The key is swallowed before this check, so during a save it neither sends a second request
    // nor closes the field.
    if (isSaving) return
    if (event.key === 'Enter') void save()
    else finish()
  }

  return (
    <div className="grid min-h-13 grid-cols-[3.25rem_1fr] items-center gap-x-2 py-1.5 ps-2 pe-2">
      <span className="flex">{mark}</span>
      <input
        ref={fieldRef}
        type="text"
        aria-label={CHAT_COLUMN_COPY.chatName}
        aria-invalid={error !== null}
        aria-describedby={error ? errorId : undefined}
        aria-busy={isSaving}
        readOnly={isSaving}
        maxLength={CHAT_TITLE_MAX_LENGTH}
        autoComplete="off"
        dir="auto"
        value={name}
        onChange={(event) => {
          setName(event.target.value)
          // The error was about the former text, so the first edit clears it.
          setError(null)
        }}
        onKeyDown={onKeyDown}
        onBlur={() => !isSaving && onDone()}
        className={cx(FIELD_CLASS, 'min-h-8 w-full min-w-0')}
      />
      {error && (
        <p id={errorId} role="alert" className="col-start-2 mt-1 text-destructive type-caption">
          {error}
        </p>
      )}
    </div>
  )
}

/** "fix" keeps the field open. */
function renameOutcome(answer: RenameAnswer): { kind: 'done'; note: string } | { kind: 'fix'; error: string } {
  // There is no default: under strict null checks, a status added to the answer stops this from
  // compiling until it gets a case.
  switch (answer.status) {
    case 'renamed':
      return { kind: 'done', note: CHAT_COLUMN_COPY.renamed(answer.title) }
    case 'title-rejected': {
      const { nameEmpty, nameTooLong } = CHAT_COLUMN_COPY
      return { kind: 'fix', error: answer.reason === 'empty' ? nameEmpty : nameTooLong(CHAT_TITLE_MAX_LENGTH) }
    }
    case 'not-found':
      return { kind: 'done', note: CHAT_COLUMN_COPY.renameGone }
    case 'forbidden':
    case 'workspace-archived':
    case 'needs-workspace':
    case 'not-provisioned':
      return { kind: 'done', note: CHAT_COLUMN_COPY.renameRefused }
    case 'unavailable':
    case 'signed-out':
    case 'not-configured':
      return { kind: 'done', note: CHAT_COLUMN_COPY.renameFailed }
    case 'unanswered':
      // If it stayed unknown whether the rename went through, the note says so. Other findings
      // count as a failure that can be tried again.
      if (answer.found === 'not-known') return { kind: 'done', note: CHAT_COLUMN_COPY.renameMaybe }
      return { kind: 'done', note: CHAT_COLUMN_COPY.renameFailed }
  }
}
