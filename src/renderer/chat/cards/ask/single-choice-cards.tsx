/*
 * Draws the two kinds of question that take one answer: yes or no, and one option out of a list. A
 * press on a choice sends it at once, without a confirm button. The list can also take a typed
 * answer, which is sent by Enter or by a submit button that appears only while there is text. That
 * text and the focus position are kept under the question's key, while the pressed choice is only
 * local state.
 */
import { type KeyboardEvent, useState } from 'react'
import { ASK_CARD_ANSWER_TEXT_MAX } from '../../../../bridge/chat/ask-card-limits'
import { heldBack } from '../../../shared/controls/held-back'
import { cx } from '../../../shared/cx'
import { nextRovingIndex } from '../../../shared/focus/next-roving-index'
import { questionKey } from '../../store/create-kept-cards'
import { ASK_CARD_COPY } from '../card-copy'
import { useCardInput } from '../use-kept-for-card'
import { ASK_FIELD_CLASS, AskCardShell, type AskProps, CHOICE_ROW_CLASS, onEnter } from './ask-card-shell'

/**
 * Badges by position, with room for 13. Three options get A to C and the field for another answer
 * gets D. Past the end the badge stays empty.
 */
const LETTERS = 'ABCDEFGHIJKLM'

/**
 * Where the body has a noLink, "no" becomes a link that opens in a new tab and sends no answer, so
 * the question stays open.
 */
export function YesNoCard({ body, frame }: AskProps<'yes_no'>) {
  const [chosen, setChosen] = useState<string | null>(null)
  const noLabel = body.noLabel ?? ASK_CARD_COPY.no

  const choice = (value: 'yes' | 'no', label: string) => (
    <button
      type="button"
      aria-pressed={chosen === value}
      onClick={() => {
        setChosen(value)
        frame.onAnswer(label, value)
      }}
      className={CHOICE_ROW_CLASS}
      {...heldBack(frame.lockReason)}
    >
      {label}
    </button>
  )
  return (
    <AskCardShell frame={frame}>
      <fieldset aria-labelledby={frame.titleId} className="grid min-w-0 gap-1.5">
        {choice('yes', body.yesLabel ?? ASK_CARD_COPY.yes)}
        {body.noLink ? (
          <a
            href={body.noLink}
            target="_blank"
            rel="noreferrer noopener"
            className={cx(CHOICE_ROW_CLASS, 'justify-between')}
          >
            {noLabel}
            <span aria-hidden>→</span>
          </a>
        ) : (
          choice('no', noLabel)
        )}
      </fieldset>
    </AskCardShell>
  )
}

/** A press on a row answers at once, so the arrow keys only move the focus. */
export function SingleChoiceCard({ body: { options, allowOther }, frame }: AskProps<'single_choice'>) {
  // The row that Tab reaches is kept with the typed text, but only the text is reported as typed
  // input.
  const [{ other, tabStop }, change] = useCardInput(
    questionKey(frame.card.toolCallId, 'other'),
    { other: '', tabStop: 0 },
    (input) => input.other,
  )
  const [picked, setPicked] = useState<string | null>(null)
  // Spaces alone count as no answer. Any other text brings up the submit button and unchecks the
  // picked option.
  const otherText = other.trim()

  function pick(label: string) {
    setPicked(label)
    frame.onAnswer(label, label)
  }

  function submitOther() {
    // Enter in the field gets here even when it is empty, so the text is checked again.
    if (otherText) frame.onAnswer(otherText, otherText)
  }

  // Moves only the focus. The focused row's onFocus then stores the new tabStop, from which the
  // next key press counts.
  function moveFocus(event: KeyboardEvent<HTMLElement>) {
    const next = nextRovingIndex(event.key, tabStop, options.length)
    // Null means that the key isn't one for moving, so it keeps its default action.
    if (next === null) return
    event.preventDefault()
    // The index fits because the group holds exactly one button per option, in the same order. The
    // text field lies outside the group, so its arrow keys still move the caret.
    event.currentTarget.querySelectorAll('button')[next]?.focus()
  }

  return (
    <AskCardShell frame={frame} primary={otherText ? { label: ASK_CARD_COPY.submit, onClick: submitOther } : undefined}>
      <div className="grid gap-1.5">
        <div role="radiogroup" aria-labelledby={frame.titleId} onKeyDown={moveFocus} className="grid gap-1.5">
          {options.map((label, index) => (
            // biome-ignore lint/a11y/useSemanticElements: a native radio would answer with every arrow key.
            <button
              key={label}
              type="button"
              role="radio"
              aria-checked={!otherText && picked === label}
              tabIndex={index === tabStop ? 0 : -1}
              onFocus={() => change({ tabStop: index })}
              onClick={() => pick(label)}
              className={CHOICE_ROW_CLASS}
              {...heldBack(frame.lockReason)}
            >
              <Letter index={index} />
              {label}
            </button>
          ))}
        </div>
        {allowOther && (
          <div className="relative flex items-center">
            <Letter index={options.length} className="pointer-events-none absolute start-2.75" />
            <input
              type="text"
              aria-label={ASK_CARD_COPY.other}
              placeholder={ASK_CARD_COPY.other}
              maxLength={ASK_CARD_ANSWER_TEXT_MAX}
              disabled={frame.lockReason !== null}
              value={other}
              onChange={({ target }) => change({ other: target.value })}
              onKeyDown={onEnter(submitOther)}
              className={cx(ASK_FIELD_CLASS, 'ps-9.5')}
            />
          </div>
        )}
      </div>
    </AskCardShell>
  )
}

/**
 * Hidden from screen readers, so that a choice is read out by its label alone.
 */
function Letter({ index, className }: { readonly index: number; readonly className?: string }) {
  return (
    <span
      aria-hidden
      className={cx(
        'grid size-5 shrink-0 place-items-center rounded-tick bg-selected text-secondary type-caption',
        className,
      )}
    >
      {LETTERS[index]}
    </span>
  )
}
