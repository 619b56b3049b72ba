/*
 * Lets a person pick several options, add labels of their own and describe an "other" choice, then
 * send it all with one button. Picks, own labels and the description are kept together under the
 * question's key, and the half-typed label under a second one. Toggling, adding and describing
 * change that kept state, and confirming builds the list of values from it. The limit on picks is
 * checked both when toggling and when confirming, because text still in the field counts as a
 * pick.
 */
import { useId } from 'react'
import {
  ASK_CARD_ANSWER_TEXT_MAX,
  ASK_CARD_MAX_ANSWER_VALUES,
  ASK_CARD_OPTION_LABEL_MAX,
} from '../../../../bridge/chat/ask-card-limits'
import { Button } from '../../../shared/controls/button'
import { ChoicePill } from '../../../shared/controls/chips'
import { heldBack } from '../../../shared/controls/held-back'
import { ChatIcon } from '../../faces/chat-icon'
import { questionKey } from '../../store/create-kept-cards'
import { ASK_CARD_COPY } from '../card-copy'
import { useCardInput } from '../use-kept-for-card'
import {
  ASK_FIELD_CLASS,
  AskCardShell,
  type AskFrame,
  type AskProps,
  CHOICE_ROW_CLASS,
  onEnter,
} from './ask-card-shell'

/**
 * An empty note takes up no room but stays in the page, so that screen readers announce the text
 * when it appears.
 */
const NOTE_CLASS = 'text-muted type-caption empty:sr-only'

type Picks = {
  /** Options, own labels and the "other" label alike: no two of them are equal. */
  readonly picked: readonly string[]
  readonly own: readonly string[]
  readonly description: string
  /**
   * Set when a pick is refused because maxSelect is reached, and cleared by the next toggle that
   * goes through.
   */
  readonly hitLimit: boolean
}

export function MultipleChoiceCard({ body, frame }: AskProps<'multiple_choice'>) {
  const { options, otherLabel, maxSelect } = body
  const { lockReason } = frame
  // The last function lists only what the person typed, the own labels and the description. Picked
  // options aren't part of it.
  const [{ picked, own, description, hitLimit }, change] = useCardInput<Picks>(
    questionKey(frame.card.toolCallId, 'picks'),
    {
      picked: body.selected,
      own: [],
      description: '',
      hitLimit: false,
    },
    (picks) => [...picks.own, picks.description].filter((text) => text !== '').join(', '),
  )
  const [{ text: typed }, changeTyped] = useCardInput(
    questionKey(frame.card.toolCallId, 'own'),
    { text: '' },
    (input) => input.text,
  )
  const extras = otherLabel ? [...own, otherLabel] : own
  const isOtherOn = otherLabel !== null && picked.includes(otherLabel)
  // Options, the "other" choice and own labels share one maximum. If that were 10, four options
  // and an "other" would leave room for five own labels. At zero or below, the field is full from
  // the start.
  const ownLimit = ASK_CARD_MAX_ANSWER_VALUES - options.length - (otherLabel ? 1 : 0)

  function toggle(label: string) {
    // Taking a pick away always works. With maxSelect 2 and A and B picked, pressing C changes
    // nothing but shows the note, and pressing A then leaves B and hides it.
    if (picked.includes(label)) change({ picked: picked.filter((other) => other !== label), hitLimit: false })
    else if (maxSelect !== null && picked.length >= maxSelect) change({ hitLimit: true })
    else change({ picked: [...picked, label], hitLimit: false })
  }

  function describe(text: string) {
    change({ description: text })
    // Typing a description also picks "other", but emptying it doesn't unpick it. If the limit
    // refuses the pick, the text stays in the field and isn't sent.
    if (otherLabel && !isOtherOn && text.trim()) toggle(otherLabel)
  }

  // Labels are told apart by their exact text, so a repeated one is turned away. Picks are looked
  // up by label, and React uses the labels as keys, so both rely on this.
  const canAdd = (label: string) =>
    label !== '' && own.length < ownLimit && !options.includes(label) && !extras.includes(label)

  function addOwn() {
    const label = typed.trim()
    if (!canAdd(label)) return
    // This change and the one in toggle follow each other within one event, so they rely on each
    // being merged into the latest state. At the limit the label is still added, but stays
    // unpicked.
    change({ own: [...own, label] })
    toggle(label)
    changeTyped({ text: '' })
  }

  /** What stands in the field counts, whether or not "Add" was pressed, and also if it is one of the choices. */
  const label = typed.trim()
  const isKnown = options.includes(label) || own.includes(label)
  const isTyped = body.allowAddYourOwn && !picked.includes(label) && (isKnown || canAdd(label))

  function confirm() {
    // The typed label would be one pick too many, so nothing is sent and the note appears, rather
    // than the label being dropped silently.
    if (isTyped && maxSelect !== null && picked.length >= maxSelect) return change({ hitLimit: true })
    // Values follow the order of the choices, not of the presses. With options Red and Blue and
    // Blue picked, a typed "Red" gives Red, Blue, while a typed "Green" is put at the end: Blue,
    // Green.
    const values = [...options, ...own].filter((choice) => picked.includes(choice) || (isTyped && choice === label))
    if (isTyped && !isKnown) values.push(label)
    // The "other" label itself is never sent. Its description stands in for it, as the last value.
    if (isOtherOn) values.push(description.trim())
    frame.onAnswer(values.join(', '), values)
  }

  // Nothing chosen or typed, or an "other" without a description, keeps the button disabled.
  const isIncomplete = (picked.length === 0 && !isTyped) || (isOtherOn && !description.trim())
  // In the rows layout the options are drawn as full-width buttons, so only the own labels and
  // "other" remain as chips.
  const chips = body.rows ? extras : [...options, ...extras]
  return (
    <AskCardShell
      frame={frame}
      primary={{ label: body.submitLabel ?? ASK_CARD_COPY.confirm, disabled: isIncomplete, onClick: confirm }}
    >
      <fieldset aria-labelledby={frame.titleId} className="flex min-w-0 flex-wrap gap-1.5">
        {body.rows &&
          options.map((label) => (
            <button
              key={label}
              type="button"
              aria-pressed={picked.includes(label)}
              onClick={() => toggle(label)}
              className={CHOICE_ROW_CLASS}
              {...heldBack(lockReason)}
            >
              <span className="grow">{label}</span>
              {picked.includes(label) && <ChatIcon name="check" className="text-accent" />}
            </button>
          ))}
        {chips.map((label) => (
          <ChoicePill
            key={label}
            chosen={picked.includes(label)}
            disabledReason={lockReason}
            onClick={() => toggle(label)}
          >
            {picked.includes(label) && <ChatIcon name="check" className="text-accent" />}
            {label}
          </ChoicePill>
        ))}
      </fieldset>
      {maxSelect !== null && (
        <p role="status" className={NOTE_CLASS}>
          {hitLimit && ASK_CARD_COPY.pickUpTo(maxSelect)}
        </p>
      )}
      {otherLabel && (
        <input
          type="text"
          aria-label={ASK_CARD_COPY.describe}
          placeholder={ASK_CARD_COPY.describe}
          maxLength={ASK_CARD_ANSWER_TEXT_MAX}
          disabled={lockReason !== null}
          value={description}
          onChange={({ target }) => describe(target.value)}
          className={ASK_FIELD_CLASS}
        />
      )}
      {body.allowAddYourOwn && (
        <AddYourOwnField
          frame={frame}
          limit={ownLimit}
          isFull={own.length >= ownLimit}
          text={typed}
          onText={(text) => changeTyped({ text })}
          onAdd={addOwn}
        />
      )}
    </AskCardShell>
  )
}

type AddProps = {
  readonly frame: AskFrame
  /** How many own labels fit in all. */
  readonly limit: number
  readonly isFull: boolean
  readonly text: string
  readonly onText: (text: string) => void
  readonly onAdd: () => void
}

function AddYourOwnField({ frame, limit, isFull, text, onText, onAdd }: AddProps) {
  const noteId = useId()
  const disabled = isFull || frame.lockReason !== null
  // The input takes no more characters at this length, so the note says why. When the field is
  // full, the note about the count takes its place.
  const lengthNote =
    text.length >= ASK_CARD_OPTION_LABEL_MAX && ASK_CARD_COPY.addYourOwnLength(ASK_CARD_OPTION_LABEL_MAX)

  return (
    <>
      <div className="flex gap-1.5">
        <input
          type="text"
          aria-label={ASK_CARD_COPY.addYourOwn}
          aria-describedby={noteId}
          placeholder={ASK_CARD_COPY.addYourOwn}
          autoComplete="off"
          maxLength={ASK_CARD_OPTION_LABEL_MAX}
          disabled={disabled}
          value={text}
          onChange={({ target }) => onText(target.value)}
          onKeyDown={onEnter(onAdd)}
          className={ASK_FIELD_CLASS}
        />
        {/* Not `disabled` when empty: adding empties the field, and the button would drop the focus. */}
        <Button
          variant="quiet"
          size="bar"
          aria-label={ASK_CARD_COPY.addYourOwn}
          disabled={disabled}
          aria-disabled={!text.trim()}
          onClick={onAdd}
        >
          {ASK_CARD_COPY.add}
        </Button>
      </div>
      <p id={noteId} role="status" className={NOTE_CLASS}>
        {isFull ? ASK_CARD_COPY.addYourOwnCount(limit) : lengthNote}
      </p>
    </>
  )
}
