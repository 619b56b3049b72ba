/*
 * Shows how a figure changed against another period, in a full form with a pill and the window, or
 * in one compact line. A comparison is either a movement, which is put into words here, or a
 * refusal, which shows its reason. The compact line writes one short text for the eye and a full
 * sentence for screen readers. The CRO presentation, read from context, makes the line smaller and
 * moves side notes out of sight.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { useShopifyCroPresentation } from '../../contract/card-surroundings'
import { CHANGE_ARROW } from '../../contract/change-words'
import type { A2uiBenchmarkKind } from '../../contract/control-values'
import { formatFigure, NO_FIGURE } from '../../contract/figure-format'
import { COMPARISON_COPY } from '../../series/comparison/comparison-copy'
import type { Direction, Valence } from '../../series/comparison/measure-polarity'
import type { Movement, PeriodComparison } from '../../series/comparison/movement'
import { CardTitle } from '../card/card-title'
import { ChatCard } from '../card/chat-card'
import { VALENCE_TEXT_CLASS, VALENCE_TONE_CLASS } from './valence-class'

/** What a change is measured against, in the few words that fit beside it. */
export const A2UI_COMPACT_COMPARISON_VS: Readonly<Record<A2uiBenchmarkKind, string>> = {
  previous_period: 'vs prior',
  last_year: 'vs last year',
  previous_month: 'vs prior month',
  custom: 'vs chosen dates',
}

const SIGN: Readonly<Record<Direction, string>> = { up: '+', down: '−', flat: '' }
/**
 * The words go into the pattern unescaped, so they must stay plain text. The space after the group
 * keeps a longer word that merely starts with one of them from being cut.
 */
const LEADING_DIRECTION = new RegExp(`^(?:${COMPARISON_COPY.up}|${COMPARISON_COPY.down}) `)

/** "Up 12 orders (3.0%)". */
function a2uiMovementText({ movementText, percentText }: Movement): string {
  return percentText ? `${movementText} (${percentText})` : movementText
}

/** "+3.0% vs prior", or "+12 orders vs prior" where there is no percentage. */
export function a2uiCompactMovementText({ direction, movementText, percentText }: Movement, tail: string): string {
  // The direction supplies the sign, so percentText must come without one: down with "3.0%" gives
  // "−3.0% vs prior".
  if (percentText) return `${SIGN[direction]}${percentText} ${tail}`
  const rest = movementText.replace(LEADING_DIRECTION, '')
  // If nothing was stripped, the text has no leading direction and gets no sign: "No change vs
  // prior". Otherwise "Down $40.00" becomes "−$40.00 vs prior".
  return rest === movementText ? `${movementText} ${tail}` : `${SIGN[direction]}${rest} ${tail}`
}

interface A2uiComparisonProps {
  readonly comparison: PeriodComparison
  readonly compact?: boolean
  /** For the compact form alone. */
  readonly benchmark?: A2uiBenchmarkKind | undefined
}

/** How a figure changed, under the figure. */
export function A2uiComparison({ comparison, compact, benchmark }: A2uiComparisonProps) {
  // The compact form handles refusals itself, so it has to branch off before the check below.
  if (compact) return <A2uiCompactComparison comparison={comparison} benchmark={benchmark} />
  if (comparison.kind === 'refused') return <p className="text-muted">{comparison.reason}</p>
  const { direction, valence, percentNote, windowText } = comparison
  return (
    <div className="flex flex-col gap-1 text-muted type-caption">
      <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
        {/* Round like a pill on one line. On two, fully round ends would look odd. */}
        <span
          data-valence={valence}
          className={cx('rounded-menu px-2 py-0.5 tabular-nums', VALENCE_TONE_CLASS[valence])}
        >
          <span aria-hidden>{CHANGE_ARROW[direction]} </span>
          {a2uiMovementText(comparison)}
        </span>
        {percentNote && <span>{percentNote}</span>}
      </div>
      <p>{windowText}</p>
    </div>
  )
}

type A2uiCompactComparisonProps = Omit<A2uiComparisonProps, 'compact'>

export function A2uiCompactComparison({ comparison, benchmark = 'previous_period' }: A2uiCompactComparisonProps) {
  const isCro = useShopifyCroPresentation()
  // Worked out before the refusal check, because a refusal may show it after its dash.
  const tail = A2UI_COMPACT_COMPARISON_VS[benchmark]
  if (comparison.kind === 'refused') return <CompactRefusal reason={comparison.reason} tail={tail} />
  const { direction, valence, percentNote, windowText } = comparison
  // The percent note always reaches the reader, but by different ways: in the CRO presentation it
  // joins the title and a hidden span, elsewhere it gets a line of its own below.
  return (
    <>
      <A2uiCompactDelta
        direction={direction}
        valence={valence}
        text={a2uiCompactMovementText(comparison, tail)}
        spoken={`${a2uiMovementText(comparison)}. ${windowText}`}
        title={isCro && percentNote ? `${windowText}. ${percentNote}` : windowText}
      >
        {isCro && percentNote && <span className="sr-only"> {percentNote}</span>}
      </A2uiCompactDelta>
      {!isCro && percentNote && <p className="text-muted type-caption">{percentNote}</p>}
    </>
  )
}

function CompactRefusal({ reason, tail }: { readonly reason: string; readonly tail: string }) {
  const isCro = useShopifyCroPresentation()
  // The two known reasons shrink to a dash anywhere, and in the CRO presentation every reason
  // does. Any other reason is written out, since outside that presentation there is room for it.
  const isConcise = isCro || reason === COMPARISON_COPY.noPeriodPair || reason === COMPARISON_COPY.compareOff
  if (!isConcise) return <p className="text-muted type-caption">{reason}</p>
  const dash = formatFigure(NO_FIGURE)
  // The dash is hidden from screen readers, and the reason is already in the hidden text, so the
  // tooltip is told not to describe its trigger as well.
  return (
    <Tooltip label={reason} tapToOpen describesTrigger={false}>
      <p
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        className={cx('w-fit rounded-tick text-muted', isCro ? CRO_LINE_CLASS : 'type-caption')}
      >
        <span aria-hidden>{reason === COMPARISON_COPY.compareOff ? dash : `${dash} ${tail}`}</span>
        <span className="sr-only">{reason}</span>
      </p>
    </Tooltip>
  )
}

/**
 * Shared by the refusal and the delta, so that both lines have the same size in the CRO
 * presentation. It can stand below CompactRefusal because it is read when that renders, after the
 * module has loaded.
 */
const CRO_LINE_CLASS = 'font-medium text-[11px] leading-4'

interface A2uiCompactDeltaProps {
  readonly direction: Direction
  readonly valence: Valence
  /** What is seen. */
  readonly text: string
  /** What is read aloud in its place. */
  readonly spoken: string
  /**
   * Ends up in the data-tip attribute, not in a native title.
   */
  readonly title?: string | undefined
  readonly children?: ReactNode
}

/**
 * text gets its arrow here, so it must not bring one. The arrow and text are hidden from screen
 * readers as a pair, and spoken has to carry the whole meaning by itself. Children come after
 * both, inside the same paragraph.
 */
export function A2uiCompactDelta({ direction, valence, text, spoken, title, children }: A2uiCompactDeltaProps) {
  const isCro = useShopifyCroPresentation()
  return (
    <p
      data-tip={title}
      data-valence={valence}
      className={cx('w-fit tabular-nums', isCro ? CRO_LINE_CLASS : 'type-caption', VALENCE_TEXT_CLASS[valence])}
    >
      <span aria-hidden>
        {CHANGE_ARROW[direction]} {text}
      </span>
      <span className="sr-only">{spoken}</span>
      {children}
    </p>
  )
}

interface A2uiDeltaBadgeProps {
  readonly title: string
  readonly comparison: PeriodComparison
}

/**
 * Uses the full form, as compact isn't passed. A refused comparison still gets the card and its
 * title, with the reason in place of the pill.
 */
export function A2uiDeltaBadge({ title, comparison }: A2uiDeltaBadgeProps) {
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <A2uiComparison comparison={comparison} />
      </div>
    </ChatCard>
  )
}
