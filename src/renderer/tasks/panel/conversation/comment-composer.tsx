import { autoUpdate, flip, offset, useFloating } from '@floating-ui/react'
import {
  type KeyboardEvent,
  type RefObject,
  type SyntheticEvent,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { Button } from '../../../shared/controls/button'
import { Pill } from '../../../shared/controls/pill'
import { cx } from '../../../shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../shared/fields/field-class'
import { pastesText } from '../../../shared/fields/pastes-text'
import { takesEscape } from '../../../shared/fields/typing-keys'
import { nextRovingIndex } from '../../../shared/focus/next-roving-index'
import { FLOATING_LOOK } from '../../../shared/overlays/overlay-look'
import { type BegunWork, beginWork } from '../../../shared/unsent/begin-work'
import { UNSENT_TEXT_ATTRIBUTE } from '../../../shared/unsent/unsent-text'
import { useKeptDraft } from '../../../shared/unsent/use-kept-draft'
import { useIsMounted } from '../../../shared/use-is-mounted'
import { useLatest } from '../../../shared/use-latest'
import { PersonFace } from '../../common/person-face'
import { useInTurn } from '../../common/use-in-turn'
import { PickerNote } from '../../pickers/picker-card'
import { CutText, OPTION_CLASS } from '../../pickers/picker-list'
import { commentBody } from './comment-format'
import { CONVERSATION_COPY } from './conversation-copy'
import { useCommentDraft } from './use-comment-draft'
import type { ConversationRoster } from './use-roster'
import type { FollowUnsent } from './use-unsent-comments'

type CommentComposerProps = {
  readonly label: string
  readonly placeholder?: string
  /** A stored body to start from. Only the first render counts. */
  readonly initial?: string
  readonly submitLabel: string
  readonly roster: Pick<ConversationRoster, 'people' | 'agents'>
  /** Answers whether it was sent. If not, the text stays or comes back. */
  readonly onSubmit: (body: string, begun: BegunWork) => Promise<boolean>
  /** Left out for an edit, which closes when it has been sent. All other boxes stay open for the next text. */
  readonly followUnsent?: FollowUnsent
  /** Of the task, or of the comment that is replied to. Its text outlives a quit. */
  readonly draftId?: string
  /** Takes what is left in the box when it goes. */
  readonly keepDraft?: (body: string) => void
  readonly onCancel?: () => void
  /** Answers the picture's source, or null after it has shown why there is none. */
  readonly addPicture: (file: File) => Promise<string | null>
  readonly autoFocus?: boolean
  readonly inputRef?: RefObject<HTMLTextAreaElement | null>
}

/** The box for a comment, a reply or an edit. It keeps its own text, so typing renders nothing else. */
export function CommentComposer(props: CommentComposerProps) {
  const { label, placeholder, initial = '', submitLabel, roster, onSubmit, onCancel, addPicture, autoFocus } = props
  const { followUnsent } = props
  const listId = useId()
  const ownRef = useRef<HTMLTextAreaElement>(null)
  const boxRef = props.inputRef ?? ownRef
  const draft = useCommentDraft(initial, roster, boxRef)
  const { text, picks, boxProps, mentions, append, insertAtCaret, clear } = draft
  useKeptDraft(props.draftId ?? null, commentBody(text, picks), draft.putBack)
  const [sendingCount, setSendingCount] = useState(0)
  const inTurn = useInTurn()
  const latestSubmit = useLatest(onSubmit)
  const isMounted = useIsMounted()
  const sending = sendingCount > 0 && !followUnsent
  const [uploading, setUploading] = useState(0)
  const isEmpty = text.trim() === ''
  const canSend = !isEmpty && !sending && uploading === 0
  const highlighted = mentions.candidates[mentions.active]

  useLayoutEffect(() => {
    const box = boxRef.current
    if (!autoFocus || !box) return
    box.focus()
    box.setSelectionRange(box.value.length, box.value.length)
  }, [autoFocus, boxRef])

  useEffect(() => followUnsent?.(append), [followUnsent, append])

  const latestDraft = useLatest({ text, picks, keep: props.keepDraft })
  useEffect(
    () => () => {
      const left = latestDraft.current
      if (left.text.trim() !== '') left.keep?.(commentBody(left.text, left.picks))
    },
    [latestDraft],
  )

  async function send() {
    boxRef.current?.focus()
    if (!canSend) return
    const body = commentBody(text, picks).trim()
    if (followUnsent) clear()
    setSendingCount((count) => count + 1)
    const begun = beginWork()
    const isSent = await inTurn(async () => begun.isOver() || latestSubmit.current(body, begun))
    setSendingCount((count) => count - 1)
    if (!followUnsent && isSent) clear()
    if (followUnsent && !isSent) {
      const caret = boxRef.current?.selectionEnd
      flushSync(() => append(body)) // At once: the page of a closed window goes if no box holds text.
      if (caret) boxRef.current?.setSelectionRange(caret, caret) // Somebody may be typing there.
    }
    if (onCancel && !isSent && !isMounted.current) latestDraft.current.keep?.(body)
  }

  /** Only what stands in the box is given up, not what is being sent. */
  function cancel() {
    flushSync(clear) // Before the box goes, which would keep it.
    onCancel?.()
  }

  async function upload(file: File) {
    const box = boxRef.current
    const selected = box?.value.slice(box.selectionStart, box.selectionEnd)
    setUploading((count) => count + 1)
    const src = await addPicture(file)
    setUploading((count) => count - 1)
    if (src !== null) insertAtCaret(`![image](${src})`, selected)
  }
  function takePictures(event: SyntheticEvent, files: FileList) {
    const pictures = [...files].filter(({ type }) => type.startsWith('image/'))
    if (pictures.length === 0) return
    event.preventDefault()
    if (!sending) for (const picture of pictures) void upload(picture)
  }

  function onKeyDown(event: KeyboardEvent<HTMLTextAreaElement>) {
    if (event.nativeEvent.isComposing) return
    const { key } = event
    const isSendKey = key === 'Enter' && (event.ctrlKey || event.metaKey)
    if (isSendKey) {
      event.preventDefault()
      void send()
    } else if (highlighted && !sending && ['ArrowDown', 'ArrowUp', 'Enter', 'Tab'].includes(key)) {
      event.preventDefault()
      const next = nextRovingIndex(key, mentions.active, mentions.candidates.length)
      if (next === null) mentions.pick(highlighted)
      else mentions.highlight(next)
    } else if ((mentions.isOpen || onCancel || !isEmpty) && takesEscape(event)) {
      if (mentions.isOpen) mentions.close()
      else if (onCancel) cancel()
      else event.currentTarget.blur() // Passing the key on would close the panel, and the text with it.
    }
  }

  const controls = highlighted ? listId : undefined
  return (
    <div {...(!isEmpty && { [UNSENT_TEXT_ATTRIBUTE]: '' })} className="grid grid-cols-1 gap-2">
      {/* biome-ignore lint/a11y/useFocusableInteractive: a textarea may not take this role itself, but has the focus. */}
      <div role="combobox" aria-label={label} aria-expanded={highlighted !== undefined} aria-controls={controls}>
        <textarea
          ref={boxRef}
          {...boxProps}
          dir="auto"
          aria-label={label}
          aria-autocomplete="list"
          aria-controls={controls}
          aria-activedescendant={highlighted && `${listId}-${mentions.active}`}
          placeholder={placeholder}
          // An edit closes when it has been sent, which would lose what was typed meanwhile.
          readOnly={sending}
          onKeyDown={onKeyDown}
          // A spreadsheet's cells come with a picture of them. The text is what was copied.
          onPaste={(event) => !pastesText(event.clipboardData) && takePictures(event, event.clipboardData.files)}
          onDragOver={(event) => event.dataTransfer.types.includes('Files') && event.preventDefault()}
          onDrop={(event) => takePictures(event, event.dataTransfer.files)}
          className={cx(
            UNPADDED_FIELD_CLASS,
            'field-sizing-content block max-h-48 min-h-15 w-full resize-none px-3 py-2 read-only:text-secondary',
          )}
        />
      </div>
      {mentions.isOpen && !sending && (
        <MentionList id={listId} box={boxRef.current} mentions={mentions} people={roster.people} />
      )}
      <div className="flex items-center gap-2">
        <p role="status" className="grow text-muted type-caption">
          {uploading > 0 ? CONVERSATION_COPY.uploadingPicture : sendingCount > 0 && CONVERSATION_COPY.sending}
        </p>
        {onCancel && (
          <Button variant="quiet" size="small" onClick={cancel}>
            {CONVERSATION_COPY.cancel}
          </Button>
        )}
        <Button size="small" aria-disabled={!canSend} data-tip={CONVERSATION_COPY.sendHint} onClick={send}>
          {sending ? CONVERSATION_COPY.sending : submitLabel}
        </Button>
      </div>
    </div>
  )
}

type MentionListProps = {
  readonly id: string
  readonly box: HTMLElement | null
  readonly mentions: ReturnType<typeof useCommentDraft>['mentions']
  readonly people: ConversationRoster['people']
}

/** It floats above the box, so that the scrolling stream around a reply doesn't cut it off. */
function MentionList({ id, box, mentions, people }: MentionListProps) {
  const { refs, floatingStyles } = useFloating({
    elements: { reference: box },
    strategy: 'fixed',
    placement: 'top-start',
    middleware: [offset(4), flip()],
    whileElementsMounted: autoUpdate,
  })
  return (
    <div ref={refs.setFloating} style={floatingStyles} className={cx(FLOATING_LOOK, 'w-64')}>
      {mentions.candidates.length === 0 ? (
        <PickerNote role="status">{CONVERSATION_COPY.mentionNone}</PickerNote>
      ) : (
        <div id={id} role="listbox" aria-label={CONVERSATION_COPY.mentionList} className="py-1">
          {mentions.candidates.map((candidate, index) => (
            // biome-ignore lint/a11y/useFocusableInteractive: the box has the keys.
            <div
              key={candidate.id}
              id={`${id}-${index}`}
              role="option"
              aria-selected={index === mentions.active}
              data-active={index === mentions.active}
              onPointerMove={() => mentions.highlight(index)}
              onMouseDown={(event) => {
                event.preventDefault() // The focus stays in the box.
                mentions.pick(candidate)
              }}
              className={OPTION_CLASS}
            >
              <PersonFace
                person={{ ...candidate, agent: candidate.agent ? { picture: null } : undefined }}
                people={people}
              />
              <CutText className="grow">{candidate.name}</CutText>
              {candidate.agent && <Pill tone="gray">{CONVERSATION_COPY.agent}</Pill>}
            </div>
          ))}
        </div>
      )}
    </div>
  )
}
