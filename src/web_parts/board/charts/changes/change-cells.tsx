/*
 * Shows a change as a coloured mark, in grid cells, as a tag beside a figure, within a line of
 * text or in a table cell. The kind of the change picks the branch: "none" shows its plain text,
 * and "change" shows a word for screen readers with a glyph or arrow for the eye. Grid cells and
 * tags go through ExplainedMark, which adds the tooltip, the keyboard stop and the colours. The
 * text form and the table cell have no tooltip and set their own classes.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import type { Direction, Valence } from '../../series/comparison/measure-polarity'
import type { TableChange } from './table-changes'
import { VALENCE_TEXT_CLASS, VALENCE_TONE_CLASS } from './valence-class'

/**
 * There is no valence here, which is what makes ExplainedMark fall back to the muted look. The
 * tooltip is still required, so a gap gets an explanation as well.
 */
type NoChange = { readonly kind: 'none'; readonly text: string; readonly tooltip: string }

/** The change of one week's figure, in a cell of its own. */
export type WeeklyGridChange =
  | NoChange
  | {
      readonly kind: 'change'
      readonly valence: Valence
      /** Is read aloud in place of the glyph. */
      readonly word: string
      readonly glyph: string | null
      readonly text: string
      readonly tooltip: string
    }

/** The same, as a tag beside the figure. */
export type WeeklyGridChangeTag =
  | NoChange
  | {
      readonly kind: 'change'
      readonly direction: Direction
      readonly valence: Valence
      readonly word: string
      /**
       * Null shows no arrow, so the magnitude stands alone after the spoken word.
       */
      readonly arrow: string | null
      readonly magnitude: string
      /** The arrow and the magnitude. */
      readonly text: string
      readonly tooltip: string
    }

const BADGE_CLASS = 'inline-flex rounded-tick px-1.5 type-caption tabular-nums'
const GAP_CLASS = 'text-muted type-caption'

interface ChangeBadgeContentProps {
  readonly word: string
  readonly glyph: string | null
  readonly text: string
}

/** Sighted people get the glyph, and screen readers the word. */
function ChangeBadgeContent({ word, glyph, text }: ChangeBadgeContentProps) {
  // The spaces inside the hidden spans keep the word, the glyph and the figure from running
  // together.
  return (
    <span>
      <span className="sr-only copied:hidden">{word} </span>
      {glyph && <span aria-hidden>{glyph} </span>}
      {text}
    </span>
  )
}

export function A2uiWeeklyGridChangeCell({ change }: { readonly change: WeeklyGridChange }) {
  return (
    <ExplainedMark change={change}>
      {change.kind === 'none' ? change.text : <ChangeBadgeContent {...change} />}
    </ExplainedMark>
  )
}

export function A2uiWeeklyGridChangeTag({ change }: { readonly change: WeeklyGridChangeTag }) {
  return (
    <ExplainedMark change={change}>
      {change.kind === 'none' ? change.text : <ChangeTagContent change={change} />}
    </ExplainedMark>
  )
}

/** The same tag inside a line of text, without a tooltip. */
export function A2uiWeeklyGridChangeTagText({ change }: { readonly change: ShownChange }) {
  return (
    <span
      data-valence={change.valence}
      className={cx('whitespace-nowrap tabular-nums type-caption', VALENCE_TEXT_CLASS[change.valence])}
    >
      <ChangeTagContent change={change} />
    </span>
  )
}

/**
 * Leaves out "none", so the text form needs no branch and a caller must check the kind first.
 */
type ShownChange = Extract<WeeklyGridChangeTag, { kind: 'change' }>

interface ChangeTagContentProps {
  /**
   * Asks for just the three parts it shows, so a caller needs no tooltip or valence to use it.
   */
  readonly change: Pick<ShownChange, 'word' | 'arrow' | 'magnitude'>
}

export function ChangeTagContent({ change: { word, arrow, magnitude } }: ChangeTagContentProps) {
  // Takes arrow and magnitude separately, not text, which holds both: the arrow has to be hidden
  // from screen readers by itself. Unlike in the badge, no space follows the arrow.
  return (
    <span>
      <span className="sr-only copied:hidden">{word} </span>
      {arrow && <span aria-hidden>{arrow}</span>}
      {magnitude}
    </span>
  )
}

interface ExplainedMarkProps {
  readonly change: WeeklyGridChange | WeeklyGridChangeTag
  readonly children: ReactNode
}

function ExplainedMark({ change, children }: ExplainedMarkProps) {
  // Undefined for "none", which leaves the data-valence attribute off and picks the gap classes.
  const valence = change.kind === 'change' ? change.valence : undefined
  return (
    <Tooltip label={change.tooltip} tapToOpen>
      <span
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        data-valence={valence}
        className={valence ? cx(BADGE_CLASS, VALENCE_TONE_CLASS[valence]) : cx(GAP_CLASS, 'rounded-tick')}
      >
        {children}
      </span>
    </Tooltip>
  )
}

export function A2uiTableChangeCell({ change }: { readonly change: TableChange }) {
  // A table cell without a change is marked neutral, where ExplainedMark sets no valence at all.
  if (change.kind === 'none') {
    return (
      <span data-valence="neutral" className={GAP_CLASS}>
        {change.text}
      </span>
    )
  }
  // The magnitude is passed as the text, because the change's own text already starts with the
  // glyph: "▲ 5.0%" would show the arrow twice.
  return (
    <span data-valence={change.valence} className={cx(BADGE_CLASS, VALENCE_TONE_CLASS[change.valence])}>
      <ChangeBadgeContent word={change.word} glyph={change.glyph} text={change.magnitude} />
    </span>
  )
}
