/*
 * Shows an agent's question as an open card of the matching kind, or as a short summary once there
 * is an answer. Every reply, be it a choice, a skip or a dismissal, goes through one send
 * function, which adds the call's id and the kind. When a saved answer arrives, words typed here
 * that it doesn't contain move to the message field.
 */
import { useEffect, useId } from 'react'
import { ASK_CARD_JUST_BUILD_VALUE } from '../../../../bridge/chat/ask-card-limits'
import type { CardAnswer } from '../../../../bridge/chat/card-answer'
import type { AskToolCard } from '../../../../bridge/chat/chat-tool-card'
import { cx } from '../../../shared/cx'
import { forgetQuestion } from '../../store/create-kept-cards'
import { CARD_CLASS, cardGround } from '../card-class'
import { ASK_CARD_COPY } from '../card-copy'
import { useChatCards } from '../chat-cards'
import type { AskFrame } from './ask-card-shell'
import { MultipleChoiceCard } from './multiple-choice-card'
import { SingleChoiceCard, YesNoCard } from './single-choice-cards'
import { TextCard } from './text-card'

/** An agent's question. Its answer is sent as the person's next message. */
export function AskCard({ card }: { readonly card: AskToolCard }) {
  const { toolCallId, title, body, setupStep, dismissal } = card
  const { answers, lockReason, answer, kept, addToMessage } = useChatCards()
  const titleId = useId()
  // The answer saved on the card wins. Until there is one, a text in answers is enough to show the
  // card as done.
  const answerText = card.answer?.text ?? answers.get(toolCallId)
  const savedAnswer = card.answer?.text
  useEffect(() => {
    // Only a saved answer clears what was typed. One that is merely in answers leaves it kept.
    if (savedAnswer === undefined) return
    // Somebody may have answered first, in another window or on the web. What was typed here goes on as a message.
    const unsent = forgetQuestion(kept, toolCallId).filter((typed) => !savedAnswer.includes(typed))
    // With the saved answer "red, blue", a typed "blue" is dropped and a typed "green" is added to
    // the message.
    if (unsent.length > 0) addToMessage(unsent.join(' '))
  }, [savedAnswer, kept, toolCallId, addToMessage])
  // Stands after the hooks, since React needs them to run in the same order on every render.
  if (answerText !== undefined) return <AskCardDone {...{ title, titleId, answerText }} />

  function send(text: string, value: CardAnswer['value'], flags?: Pick<CardAnswer, 'skipped' | 'later' | 'dismissed'>) {
    // The lock is checked here as well, so that no control of a card can send past it. Without a
    // setup step the field is left out altogether.
    if (!lockReason) answer(text, { toolCallId, kind: body.kind, value, ...flags, ...(setupStep && { setupStep }) })
  }

  const frame: AskFrame = {
    card,
    titleId,
    lockReason,
    onAnswer: send,
    // Dismissing and skipping send a null value, and the flags tell them apart. "Later" counts as
    // skipped too.
    onDismiss: () => send(ASK_CARD_COPY.dismissedText, null, { dismissed: true }),
    onSkip: () =>
      dismissal === 'later'
        ? send(ASK_CARD_COPY.laterText, null, { skipped: true, later: true })
        : send(ASK_CARD_COPY.skippedText, null, { skipped: true }),
    // Goes out as an ordinary answer with a fixed value and no flags.
    onJustBuild: () => send(ASK_CARD_COPY.justBuild, ASK_CARD_JUST_BUILD_VALUE),
  }
  switch (body.kind) {
    case 'yes_no':
      return <YesNoCard body={body} frame={frame} />
    case 'single_choice':
      return <SingleChoiceCard body={body} frame={frame} />
    case 'multiple_choice':
      return <MultipleChoiceCard body={body} frame={frame} />
    case 'text':
      return <TextCard body={body} frame={frame} />
  }
}

function AskCardDone({ title, titleId, answerText }: { title: string; titleId: string; answerText: string }) {
  return (
    <article aria-labelledby={titleId} data-ask-card="done" className={cx(CARD_CLASS, cardGround(false), 'gap-0.5')}>
      <h3 id={titleId} dir="auto" className="type-strong">
        {title}
      </h3>
      <p dir="auto" className="line-clamp-3 text-muted type-caption">
        <span className="sr-only">{ASK_CARD_COPY.yourAnswer}: </span>
        {answerText}
      </p>
    </article>
  )
}
