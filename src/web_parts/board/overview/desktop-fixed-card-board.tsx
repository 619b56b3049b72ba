/*
 * Turns a draw of unknown shape into the overview board. The draw is parsed first: an unreadable
 * one gives way to the fallback, a shared one to an empty state, and any other reaches the view.
 * The view prepares the answers once and hands the same answer objects to the loading status and
 * to the cells. Their identity matters, because the error boundary of a gate compares answers by
 * reference to decide on a new try. Clients, recurring tasks and AI-first have their boundaries
 * here, and the remaining cells go through CardRenderer.
 */
import { Sparkles } from 'lucide-react'
import { type ReactNode, useMemo } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { boardThemeProps, effectiveDashboardTheme, shownBrand } from '../charts/board-theme-props'
import { normaliseDashboardTheme } from '../charts/dashboard-theme'
import { type BoardAnswer, NOT_SENT } from './board-answer'
import { BoardGlanceRow } from './board-glance-row'
import { CardRenderer } from './card-renderer'
import { DashboardAiFirstModule } from './cards/ai-first-module'
import { ClientsRollupCard } from './cards/clients-rollup-card'
import { RecurringTasksCard } from './cards/recurring-tasks-card'
import { DashboardBrandBand } from './dashboard-brand-band'
import {
  type AiFirstState,
  aiFirstAnswerOf,
  type CardsData,
  cardAnswerOf,
  cardsDataOf,
  type FixedCard,
  type FixedCardsDraw,
  glanceAnswerOf,
  readFixedCardsDraw,
  visibleFixedCards,
} from './fixed-cards-draw'
import { BoardCardBoundary, BoardLoadingStatus } from './frame/board-answer-gate'

/** The app knows no source as connected. */
const NO_SOURCES: ReadonlySet<string> = new Set()
/**
 * The breakpoint measures the nearest container around the grid and not the window. Below it the
 * grid has one column, so there is nothing to span.
 */
const WIDE_CELL = '@2xl:col-span-full'
/** Every other card takes one column. */
const WIDE_TEMPLATES: ReadonlySet<string> = new Set(['pulse_feed'])

type DesktopFixedCardBoardProps = {
  /**
   * Unchecked until readFixedCardsDraw has parsed it, so nothing should read a field from it
   * before that.
   */
  readonly draw: unknown
  readonly workspaceId: string
  /** Shown in place of a draw that can't be read. */
  readonly fallback: ReactNode
}

/** The workspace's overview board. Everything on it comes with the draw. */
export function DesktopFixedCardBoard({ draw: sent, workspaceId, fallback }: DesktopFixedCardBoardProps) {
  // Parsing builds new objects, so without the memo a render of the parent would lead to new
  // answers and reset the gates. This holds as long as the parent passes the same object.
  const draw = useMemo(() => readFixedCardsDraw(sent), [sent])
  // The hooks that need a draw live in FixedCardBoardView, so returning early here doesn't change
  // the order of hooks.
  if (draw === null) return fallback
  return draw.shared ? <SharedFixedCardBoardEmpty /> : <FixedCardBoardView draw={draw} workspaceId={workspaceId} />
}

/**
 * Shown for any readable draw with `shared` set, even when it carries cards and answers.
 */
function SharedFixedCardBoardEmpty() {
  return (
    <section aria-label="Dashboard">
      <FoundationEmptyState
        icon={<StripIcon icon={Sparkles} />}
        title="Nothing to show yet"
        description="This shared dashboard has no generated layout to display."
      />
    </section>
  )
}

type FixedCardBoardViewProps = { readonly draw: FixedCardsDraw; readonly workspaceId: string }

/**
 * The workspace id is used by the glance row alone, where it goes in as `merchantId`.
 */
function FixedCardBoardView({ draw, workspaceId }: FixedCardBoardViewProps) {
  // Once per draw: another answer object would be another answer.
  const { data, cards, aiFirst, glance, loading } = useMemo(() => preparedOf(draw), [draw])
  // The draw's theme is still unknown in shape, so it is normalised once here. The brand, the
  // theme props of the section and the colour source of the card series are then worked out from
  // the same result.
  const theme = normaliseDashboardTheme(draw.theme)
  const ownBrand = shownBrand(theme, draw.brand)
  return (
    <section aria-label="Dashboard cards" {...boardThemeProps(theme, draw.brand)} className="grid grid-cols-1 gap-4">
      {ownBrand && <DashboardBrandBand brand={ownBrand} />}
      <BoardLoadingStatus answers={loading} />
      {glance && <BoardGlanceRow answer={glance} merchantId={workspaceId} />}
      <FixedCardGridCells
        aiFirst={aiFirst}
        data={data}
        cards={cards}
        renderCard={(card) => (
          <CardRenderer
            card={card}
            data={data}
            sourceTree={draw.sourceTree}
            connectedSourceIds={NO_SOURCES}
            tiles={NOT_SENT}
            seriesFromBoardTheme={effectiveDashboardTheme(theme, draw.brand) !== null}
          />
        )}
      />
    </section>
  )
}

/**
 * Drops duplicate cards before it collects what to wait on, so a card that isn't drawn doesn't
 * count as loading.
 */
function preparedOf(draw: FixedCardsDraw) {
  const data = cardsDataOf(draw.answers)
  const cards = visibleFixedCards(draw.cards)
  const aiFirst = aiFirstAnswerOf(draw)
  const glance = glanceAnswerOf(draw)
  // The NOT_SENT here must match the `tiles` that CardRenderer gets, or the loading status would
  // follow another answer than the card does.
  const waitedOn = cards.map((card) => cardAnswerOf(card, data, NOT_SENT))
  // Clients and recurring tasks are listed by hand because their cells are drawn on each board and
  // have no entry in `cards`. Null marks a missing module, a missing glance row or a card that
  // waits on nothing, so it has to go before the status reads the list.
  const loading = [data.clientsRollup, data.recurringTasks, aiFirst, glance, ...waitedOn].filter(
    (answer) => answer !== null,
  )
  return { data, cards, aiFirst, glance, loading }
}

type FixedCardGridCellsProps = {
  /** Null for a board without the module. */
  readonly aiFirst: BoardAnswer<AiFirstState> | null
  readonly data: CardsData
  readonly cards: readonly FixedCard[]
  /**
   * Passed in as a function, so the grid needs to know neither the theme nor the source tree.
   */
  readonly renderCard: (card: FixedCard) => ReactNode
}

/**
 * The order is fixed: AI-first if there is one, Clients, Recurring tasks, then the cards as the
 * draw orders them. Without AI-first no empty cell is left behind.
 */
function FixedCardGridCells({ aiFirst, data, cards, renderCard }: FixedCardGridCellsProps) {
  return (
    <div className="grid grid-cols-1 gap-4 @2xl:grid-cols-2 @5xl:grid-cols-3">
      {aiFirst && (
        <div className={WIDE_CELL}>
          <BoardCardBoundary answer={aiFirst} label="AI-first">
            {(state) => <DashboardAiFirstModule state={state} />}
          </BoardCardBoundary>
        </div>
      )}
      <div className={WIDE_CELL}>
        <BoardCardBoundary answer={data.clientsRollup} label="Clients">
          {(rollup) => <ClientsRollupCard rollup={rollup} />}
        </BoardCardBoundary>
      </div>
      <div className="min-w-0">
        <BoardCardBoundary answer={data.recurringTasks} label="Recurring tasks">
          {(tasks) => <RecurringTasksCard initial={tasks} />}
        </BoardCardBoundary>
      </div>
      {cards.map((card) => (
        <div key={card.id} className={fixedCardCellClassName(card.templateKey)}>
          {renderCard(card)}
        </div>
      ))}
    </div>
  )
}

const fixedCardCellClassName = (templateKey: string) => cx('min-w-0', WIDE_TEMPLATES.has(templateKey) && WIDE_CELL)
