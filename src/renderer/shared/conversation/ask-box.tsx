import {
  type ClipboardEvent,
  type DragEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useState,
} from 'react'
import { ASK_QUESTION_MAX_LENGTH } from '../../../bridge/answers/stream-piece'
import { holdPresses } from '../controls/hold-presses'
import { cx } from '../cx'
import { pastesText } from '../fields/pastes-text'
import { CONVERSATION_COPY } from './conversation-copy'
import { ArrowUpIcon, StopIcon } from './conversation-icons'

export type AskBoxProps = {
  /** The text field's accessible name. */
  readonly label: string
  readonly placeholder: string
  readonly value: string
  readonly onChange: (text: string) => void
  /** Gets the text untrimmed. The owner decides whether to empty the box. */
  readonly onSend: (text: string) => void
  readonly sendLabel: string
  readonly sendBlocked: boolean
  /** Takes the send button's place while an answer runs. */
  readonly stop: {
    readonly label: string
    readonly title: string
    readonly stopping: boolean
    readonly onStop: () => void
  } | null
  readonly textareaRef?: Ref<HTMLTextAreaElement>
  readonly look?: keyof typeof LOOKS
  readonly files?: {
    /** Above the box. */
    readonly strip: ReactNode
    /** First in the button row. */
    readonly button: ReactNode
    /** Files are staged, so a message without text can be sent. */
    readonly any: boolean
    readonly onFiles: (files: File[]) => void
  }
  readonly tools?: { readonly start?: ReactNode; readonly end?: ReactNode }
  /** A suggestion list that the owner renders. */
  readonly suggest?: {
    /** Returns whether the list used the key. */
    readonly onKey: (event: KeyboardEvent<HTMLTextAreaElement>) => boolean
    readonly onCaret: () => void
    readonly open: { readonly listId: string; readonly activeId: string | null } | null
  }
}

const MUTED_BUTTON = 'unusable:bg-selected unusable:text-secondary'
const LOOKS = {
  ask: { box: '', field: 'min-h-10', send: MUTED_BUTTON },
  product: { box: 'shadow-card', field: '', send: '' },
}
const BUTTON_CLASS =
  'touch-target grid size-7 shrink-0 place-items-center rounded-control bg-dark text-on-dark transition duration-80 usable:hover:bg-primary usable:active:scale-98 unusable:cursor-not-allowed'

/** The box in which a message is written. It knows nothing of what is sent. */
export function AskBox(props: AskBoxProps) {
  const { value, onChange, onSend, sendBlocked, stop, files, tools, suggest } = props
  const look = LOOKS[props.look ?? 'ask']
  const excess = value.trim().length - ASK_QUESTION_MAX_LENGTH
  const canSend = !sendBlocked && excess <= 0 && (value.trim() !== '' || files?.any === true)
  const { isOver, dropHandlers } = useFileDrop(files?.onFiles)

  function submit(event: { preventDefault: () => void }) {
    event.preventDefault()
    if (canSend) onSend(value)
  }

  /** Send and stop replace each other, and a button that goes away would take the focus with it. */
  function focusField({ currentTarget }: MouseEvent) {
    currentTarget.closest('form')?.querySelector('textarea')?.focus()
  }

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>) {
    if (suggest?.onKey(event)) return event.preventDefault()
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    // Held down, it was meant for what it did first, such as choosing a person.
    if (event.repeat) event.preventDefault()
    else submit(event)
  }

  function onPaste(event: ClipboardEvent) {
    // Copied words and cells can come with a picture of them.
    if (!files || event.clipboardData.files.length === 0 || pastesText(event.clipboardData)) return
    event.preventDefault()
    files.onFiles([...event.clipboardData.files])
  }

  return (
    <form onSubmit={submit} {...dropHandlers} className="flex min-h-0 min-w-0 flex-col gap-2">
      {files?.strip}
      <div
        className={cx(
          // In a low window the text gives way, down to one row.
          'flex min-h-18.25 flex-col rounded-menu border bg-surface transition-colors duration-80',
          isOver
            ? 'border-accent ring-2 ring-accent'
            : 'border-border hover:border-edge has-[textarea:focus]:border-primary has-[textarea:focus]:ring-1 has-[textarea:focus]:ring-primary has-[textarea:focus]:ring-inset',
          look.box,
        )}
      >
        <textarea
          ref={props.textareaRef}
          name="question"
          aria-label={props.label}
          placeholder={props.placeholder}
          rows={1}
          dir="auto"
          autoComplete="off"
          aria-invalid={excess > 0 || undefined}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          onKeyDown={onKeyDown}
          onPaste={onPaste}
          onFocus={suggest?.onCaret}
          onSelect={suggest?.onCaret}
          aria-autocomplete={suggest && 'list'}
          aria-controls={suggest?.open?.listId}
          aria-activedescendant={suggest?.open?.activeId ?? undefined}
          className={cx(
            'field-sizing-content block max-h-40 w-full resize-none px-3 pt-2.5 pb-1 type-body text-primary outline-hidden placeholder:text-muted',
            look.field,
          )}
        />
        {excess > 0 && (
          <p role="alert" className="px-3 pb-1 text-destructive type-caption">
            {CONVERSATION_COPY.tooLong(excess, ASK_QUESTION_MAX_LENGTH)}
          </p>
        )}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has the field. */}
        <div
          onMouseDown={(event) => {
            if (event.target !== event.currentTarget) return
            // The space between the buttons belongs to the field. So does a "Send" that is held or disabled: the press may
            // have been meant for "Stop".
            event.preventDefault()
            focusField(event)
          }}
          className="flex items-center gap-1 px-2 pb-2"
        >
          {files?.button}
          {tools?.start}
          <div className="pointer-events-none ms-auto flex shrink-0 items-center gap-1 *:pointer-events-auto">
            {tools?.end}
            {stop ? (
              <button
                key="stop"
                type="button"
                aria-label={stop.label}
                aria-disabled={stop.stopping || undefined}
                data-tip={stop.title}
                onMouseDown={(event) => {
                  event.preventDefault() // Held down, it may go away before its click.
                  focusField(event)
                }}
                onClick={(event) => {
                  // The second half of a double click on send lands here.
                  if (stop.stopping || event.detail > 1) return
                  focusField(event)
                  stop.onStop()
                }}
                className={cx(BUTTON_CLASS, MUTED_BUTTON)}
              >
                <StopIcon />
              </button>
            ) : (
              <button
                key="send"
                ref={holdPresses} // "Stop" was here until the answer ended.
                type="submit"
                aria-label={props.sendLabel}
                data-tip={props.sendLabel}
                disabled={!canSend}
                onClick={focusField}
                className={cx(BUTTON_CLASS, look.send, 'disabled:pointer-events-none')}
              >
                <ArrowUpIcon />
              </button>
            )}
          </div>
        </div>
      </div>
    </form>
  )
}

/** Drags without files, such as selected text, are left to the text field. */
function useFileDrop(onFiles: ((files: File[]) => void) | undefined) {
  const [isOver, setOver] = useState(false)
  const carriesFiles = (event: DragEvent) => event.dataTransfer.types.includes('Files')
  const dropHandlers = onFiles && {
    onDragOver(event: DragEvent) {
      if (!carriesFiles(event)) return
      event.preventDefault()
      setOver(true)
    },
    onDragLeave: () => setOver(false),
    onDrop(event: DragEvent) {
      setOver(false)
      if (!carriesFiles(event)) return
      event.preventDefault()
      onFiles([...event.dataTransfer.files])
    },
  }
  return { isOver, dropHandlers }
}
