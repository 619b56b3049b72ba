/*
 * Draws the box where a person answers an agent's question, and the button that opens it under a
 * row. Nothing typed is kept here: the text and its sending, locked and ready flags come in
 * through `view`, and changes go out through `onDraft`, `onSend` and `onClose`. The option pills
 * and the textarea write the same draft, so choosing an option replaces what was typed. The Send
 * button and the keyboard shortcut share one test, `isSendable`.
 */
import { type KeyboardEvent, memo, type Ref, useId } from 'react'
import { INBOX_ANSWER_MAX_LENGTH, isAnswerTooLong, isBlankAnswer } from '../../../bridge/inbox/inbox-answers'
import { Button } from '../../shared/controls/button'
import { ChoicePill } from '../../shared/controls/chips'
import { cx } from '../../shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../shared/fields/field-class'
import { SummaryMarkdown } from '../../shared/markdown/summary-markdown'
import type { InboxAnswerView } from '../answers/answer-entries'
import { ANSWER_COPY, INBOX_KIND_LABELS } from '../inbox-copy'

/** Not parsed again with every keystroke. */
const QuestionText = memo(SummaryMarkdown)

type Props = {
  /**
   * The toggle's `panelId` has to be the same id, or its `aria-controls` points at nothing.
   */
  readonly id: string
  /** Under its row, or in the side panel. */
  readonly place?: 'row' | 'panel'
  readonly view: InboxAnswerView
  /** Markdown. */
  readonly question: string
  readonly agentName: string
  /**
   * The id of the element with the item's title. It describes both the textarea and the Send
   * button to a screen reader.
   */
  readonly titleId: string
  /**
   * Duplicates are dropped before drawing, because each text is also its pill's React key: Yes,
   * No, Yes gives two pills.
   */
  readonly options?: readonly string[]
  readonly onDraft: (text: string) => void
  readonly onSend: () => void
  readonly onClose: () => void
  /** The answer box. */
  readonly ref?: Ref<HTMLTextAreaElement>
}

export function InboxAnswerPanel({ id, place = 'row', view, options = [], ref, ...props }: Props) {
  const { question, agentName, titleId, onDraft, onSend, onClose } = props
  // Generated ids, so that two panels on one page can't describe their boxes with each other's
  // messages.
  const tooLongId = useId()
  const outcomeId = useId()
  // The row shows it too, but a narrow window's panel covers the row.
  const outcome = place === 'panel' && !view.sending ? view.message : null
  const isFixed = view.sending || view.locked
  const isTooLong = !view.locked && isAnswerTooLong(view.text)
  // A locked text skips the blank and length checks, since it can't be edited any more to pass
  // them. Sending still needs `ready`, and is refused while an earlier send runs.
  const isSendable = view.ready && !view.sending && (view.locked || !(isBlankAnswer(view.text) || isTooLong))

  function onKeyDown(event: KeyboardEvent) {
    // While an input method is composing, Enter and Escape belong to its candidate text and must
    // neither send nor close.
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter' && (event.ctrlKey || event.metaKey)) {
      event.preventDefault()
      // The key is consumed even when the draft can't be sent, for example when it is blank.
      if (isSendable) onSend()
    } else if (event.key === 'Escape') {
      event.preventDefault()
      // Escape in the box doesn't ask to close while the answer is on its way.
      if (!view.sending) onClose()
    }
  }

  return (
    <div
      id={id}
      className={cx('grid grid-cols-1 gap-3', place === 'row' && 'ms-9 rounded-card border border-border p-3')}
    >
      <fieldset
        aria-label={INBOX_KIND_LABELS.question}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a long question scrolls, also by keyboard.
        tabIndex={0}
        className={cx('max-h-60 min-h-6 min-w-0 overflow-y-auto rounded-tick', place === 'panel' && 'font-semibold')}
      >
        <QuestionText>{question}</QuestionText>
      </fieldset>
      {options.length > 0 && (
        <fieldset aria-label={ANSWER_COPY.options} className="flex min-w-0 flex-wrap gap-2">
          {[...new Set(options)].map((option) => (
            <ChoicePill
              key={option}
              chosen={view.text === option}
              disabledReason={isFixed ? ANSWER_COPY.onItsWay : null}
              onClick={() => onDraft(option)}
            >
              {option}
            </ChoicePill>
          ))}
        </fieldset>
      )}
      <textarea
        ref={ref}
        aria-label={ANSWER_COPY.label(agentName)}
        aria-describedby={isTooLong ? `${titleId} ${tooLongId}` : titleId}
        aria-invalid={isTooLong || undefined}
        data-saved // The store that keeps it says whether a quit would lose it.
        placeholder={ANSWER_COPY.placeholder}
        dir="auto"
        rows={place === 'panel' ? 4 : 3}
        readOnly={isFixed}
        value={view.text}
        onChange={({ target }) => onDraft(target.value)}
        onKeyDown={onKeyDown}
        className={cx(UNPADDED_FIELD_CLASS, 'resize-y px-3 py-2 read-only:bg-subtle')}
      />
      {isTooLong && (
        <p id={tooLongId} className="text-destructive type-caption">
          {ANSWER_COPY.tooLong(view.text.length, INBOX_ANSWER_MAX_LENGTH)}
        </p>
      )}
      {outcome && (
        <p id={outcomeId} className={cx('wrap-anywhere', outcome.failed ? 'text-destructive' : 'text-secondary')}>
          {outcome.text}
        </p>
      )}
      <Button
        size="bar"
        className="justify-self-end"
        aria-describedby={outcome ? `${titleId} ${outcomeId}` : titleId}
        busy={view.sending}
        disabled={!isSendable && !view.sending}
        onClick={onSend}
      >
        {view.sending ? ANSWER_COPY.sending : ANSWER_COPY.send}
      </Button>
    </div>
  )
}

type ToggleProps = {
  readonly view: InboxAnswerView
  /**
   * Put into `aria-controls` only while `view.open` is true.
   */
  readonly panelId: string
  readonly describedBy: string
  readonly onToggle: () => void
  readonly ref?: Ref<HTMLButtonElement>
}

/** Opens the answer panel under a row that has no side panel. */
export function InboxAnswerToggle({ view, panelId, describedBy, onToggle, ref }: ToggleProps) {
  return (
    <Button
      ref={ref}
      size="small"
      aria-expanded={view.open}
      aria-controls={view.open ? panelId : undefined}
      aria-describedby={describedBy}
      busy={view.sending}
      onClick={onToggle}
    >
      {ANSWER_COPY.answer}
    </Button>
  )
}
