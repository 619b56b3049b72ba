/*
 * Draws an ask card whose answer is free text, on one line or several. The raw text is read and
 * changed through useCardInput, under a key made from the tool call id. The trimmed answer, the
 * length check and the message about it are derived from that text on each render, and submit
 * hands the answer to the frame.
 */
import { type ChangeEvent, useId } from 'react'
import { ASK_CARD_TEXT_KIND_ANSWER_MAX } from '../../../../bridge/chat/ask-card-limits'
import { questionKey } from '../../store/create-kept-cards'
import { ASK_CARD_COPY } from '../card-copy'
import { useCardInput } from '../use-kept-for-card'
import { ASK_FIELD_CLASS, AskCardShell, type AskProps, onEnter } from './ask-card-shell'

/** The field takes any length, so that a long paste isn't cut without a word. */
export function TextCard({ body, frame }: AskProps<'text'>) {
  const [{ text }, change] = useCardInput(
    questionKey(frame.card.toolCallId, 'text'),
    { text: '' },
    (input) => input.text,
  )
  const problemId = useId()
  const answer = text.trim()
  // The limit applies after trimming, so spaces around the answer don't count, and an answer of
  // exactly the limit passes.
  const isTooLong = answer.length > ASK_CARD_TEXT_KIND_ANSWER_MAX
  const problem = isTooLong ? ASK_CARD_COPY.textTooLong(answer.length, ASK_CARD_TEXT_KIND_ANSWER_MAX) : null
  const disabled = answer === '' || isTooLong

  function submit() {
    // The one-line input also submits from the keyboard, past the disabled button, so the check is
    // needed here too.
    if (!disabled) frame.onAnswer(answer, answer)
  }

  const field = {
    'aria-labelledby': frame.titleId,
    'aria-invalid': isTooLong,
    'aria-describedby': isTooLong ? problemId : undefined,
    placeholder: body.placeholder,
    disabled: frame.lockReason !== null,
    value: text,
    onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => change({ text: target.value }),
    className: ASK_FIELD_CLASS,
  }
  return (
    <AskCardShell frame={frame} primary={{ label: ASK_CARD_COPY.submit, disabled, reason: problem, onClick: submit }}>
      {body.multiline ? (
        <textarea rows={3} {...field} />
      ) : (
        <input type="text" autoComplete="off" onKeyDown={onEnter(submit)} {...field} />
      )}
      {problem && (
        <p id={problemId} role="alert" className="text-destructive type-caption">
          {problem}
        </p>
      )}
    </AskCardShell>
  )
}
