/*
 * Gives the question cards their common frame: a title with a dismiss button, the card's own
 * controls in the middle, and a row of actions below. A card passes in its controls and, if it
 * needs one, a primary button. The frame object carries the question, the lock and the callbacks,
 * so that a kind of question only has to work out its answer. The row class, the field class and
 * the Enter handler are shared from here too.
 */
import type { KeyboardEvent, ReactNode } from 'react'
import type { CardAnswer } from '../../../../bridge/chat/card-answer'
import type { AskBody, AskToolCard } from '../../../../bridge/chat/chat-tool-card'
import { Button } from '../../../shared/controls/button'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { FIELD_CLASS } from '../../../shared/fields/field-class'
import { ChatIcon } from '../../faces/chat-icon'
import { CARD_CLASS, cardGround } from '../card-class'
import { ASK_CARD_COPY } from '../card-copy'
import { useFocusHandover } from '../use-kept-for-card'

/**
 * Serves radios, toggle buttons and a plain link alike, which is why both aria-checked and
 * aria-pressed set the chosen border.
 */
export const CHOICE_ROW_CLASS =
  'flex min-h-9 w-full items-center gap-2 rounded-control border border-border px-2.5 py-1 text-start transition-colors duration-80 usable:hover:bg-hover aria-checked:border-primary aria-pressed:border-primary unusable:cursor-not-allowed unusable:text-secondary any-pointer-coarse:min-h-11'
export const ASK_FIELD_CLASS = cx(FIELD_CLASS, 'min-h-9 w-full min-w-0')

/** What the four kinds of question share. */
export type AskFrame = {
  readonly card: AskToolCard
  readonly titleId: string
  /**
   * Null means that the question can be answered. Otherwise this is both the lock itself and the
   * text that explains it on the held-back controls.
   */
  readonly lockReason: string | null
  /**
   * The text is the answer in words, and the value is its structured form: for several picks, one
   * joined string beside the list of values.
   */
  readonly onAnswer: (text: string, value: CardAnswer['value']) => void
  readonly onDismiss: () => void
  readonly onSkip: () => void
  readonly onJustBuild: () => void
}

/**
 * Narrows the body to one kind, so that a card can read only the fields that its own kind of
 * question has.
 */
export type AskProps<Kind> = { readonly body: Extract<AskBody, { kind: Kind }>; readonly frame: AskFrame }

type Primary = {
  readonly label: string
  readonly disabled?: boolean
  /** Why it is disabled, where that isn't plain to see. */
  readonly reason?: string | null
  readonly onClick: () => void
}

type Props = { readonly frame: AskFrame; readonly primary?: Primary; readonly children: ReactNode }

export function AskCardShell({ frame, primary, children }: Props) {
  const { card, titleId, lockReason } = frame
  // The lock comes before the card's own reason. Where there is either, the button gets the reason
  // in place of plain `disabled`, which is left for cases with nothing to explain.
  const primaryReason = lockReason ?? primary?.reason
  return (
    <article
      ref={useFocusHandover(card.toolCallId)}
      aria-labelledby={titleId}
      data-ask-card="open"
      className={cx(CARD_CLASS, cardGround(true), 'gap-2.5')}
    >
      <div className="flex items-start gap-2">
        <h3 id={titleId} dir="auto" className="grow type-strong">
          {card.title}
        </h3>
        <IconButton
          size="icon-small"
          label={ASK_CARD_COPY.dismiss}
          disabledReason={lockReason}
          onClick={frame.onDismiss}
          className="-m-1"
        >
          <ChatIcon name="close" />
        </IconButton>
      </div>
      {children}
      <div className="flex flex-wrap items-center justify-end gap-2">
        <p className="grow text-muted type-caption">{ASK_CARD_COPY.orAnswerHint}</p>
        {card.dismissal && (
          <Button
            variant="quiet"
            size="small"
            disabledReason={lockReason}
            onClick={frame.onSkip}
            className="max-w-full"
          >
            {card.skipLabel ?? ASK_CARD_COPY[card.dismissal]}
          </Button>
        )}
        {primary && (
          <Button
            size="small"
            disabled={primary.disabled && !primaryReason}
            disabledReason={primaryReason}
            onClick={primary.onClick}
            className="max-w-full"
          >
            {primary.label}
          </Button>
        )}
        {card.justBuild && (
          <Button variant="quiet" size="small" disabledReason={lockReason} onClick={frame.onJustBuild}>
            {ASK_CARD_COPY.justBuild}
          </Button>
        )}
      </div>
    </article>
  )
}

/** A key handler. The Enter that ends an input method's composition doesn't count. */
export const onEnter = (run: () => void) => (event: KeyboardEvent) => {
  // Other keys, and an Enter during composition, keep their default action. Only an Enter that
  // runs the handler loses it, so it can't also submit a form around the field.
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
  event.preventDefault()
  run()
}
