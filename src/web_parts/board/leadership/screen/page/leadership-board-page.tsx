/*
 * Turns the drawn month into a page: a problem notice, an unreadable notice, or the board in its
 * cockpit or classic layout. The payload is parsed into a view, the editing hook gives back the
 * view to draw, and the comparison baselines are laid over that for the tiles and the waterfall. A
 * stored change goes back to both the month and the comparison. Open drafts and a busy editor hold
 * the month pill, the comparisons and the re-read, so that the month can't change under an
 * unfinished edit.
 */
import { type ReactNode, useCallback, useMemo } from 'react'
import { CallIcon } from '../../../../../renderer/shared/icons/call-icon'
import { useLatest } from '../../../../../renderer/shared/use-latest'
import { FoundationEmptyState } from '../../../../kit/controls/foundation-surfaces'
import { ConfirmDialogProvider } from '../../../../kit/overlays/confirm-dialog'
import { useA2uiBoard } from '../../../contract/board-context'
import { useLeadershipBoardEditing } from '../../editing/use-leadership-board-editing'
import type { BoardMonth } from '../../months/board-month'
import type { BoardCompare } from '../../months/use-saved-board-compare'
import type { BoardRemovedRow, OverrideRowEntity } from '../../overrides/leadership-override'
import { leadershipBoardEditingOf, leadershipBoardViewOf, viewerMayEditOf } from '../../payload/leadership-payload'
import { applyBoardBaselines } from '../../view/board-baselines'
import type { LeadershipBoardView } from '../../view/leadership-board-view'
import { BoardDraftsProvider, type TrackDraft } from '../cells/board-drafts'
import { type BoardValueContext, boardValueContextOf } from '../cells/board-value-context'
import { ClientList } from '../clients/client-list'
import { CockpitBoard } from '../cockpit/cockpit-board'
import { LeadershipKpiTiles } from '../compare/kpi-tiles'
import { Waterfall } from '../compare/waterfall'
import { BoardHeader } from '../header/board-header'
import { BoardNotices } from '../header/board-notices'
import { Builds } from '../panels/builds'
import { LeadershipRevenueTarget } from '../panels/revenue-target'
import { RoleDemand } from '../panels/role-demand'
import { FixedCosts } from '../people/fixed-costs'
import { HarvestHours } from '../people/harvest-hours'
import { ProductionHours } from '../people/production-hours'
import { TeamRoster } from '../people/team-roster'
import { readOnlyReason } from './read-only-reason'
import { useOpenDrafts } from './use-open-drafts'

/**
 * Used only when the problem brings no title of its own.
 */
const LEADERSHIP_BOARD_MONTH_PROBLEM_TITLE = 'This month can’t be shown'
const LEADERSHIP_BOARD_UNREADABLE_TITLE = 'This board can’t be shown'
const LEADERSHIP_BOARD_UNREADABLE_DESCRIPTION = 'Its figures came in a form that this version of Vemra doesn’t know.'
const LEADERSHIP_BOARD_MONTH_EDITING_TOOLTIP = 'Finish your change first: it belongs to the month on screen.'

const NO_NOTICES: readonly string[] = []

type LeadershipBoardPageProps = {
  readonly title: string
  readonly tag: string | null
  readonly month: BoardMonth
  readonly compare: BoardCompare
}

/** An agency's month on one page, in either layout. */
export function LeadershipBoardPage({ title, tag, month, compare }: LeadershipBoardPageProps) {
  const { dashboardId } = useA2uiBoard()
  const { drawn, pill, note } = month
  // Null for a problem. The hooks below still run with it, because React needs the same hooks in
  // the same order on each render, so the early returns come after the last of them.
  const payload = drawn.kind === 'board' ? drawn.data : null
  // Tied to the identity of the payload: the same object is not parsed again when the page renders
  // for another reason.
  const served = useMemo(() => leadershipBoardViewOf(payload), [payload])
  const editing = useMemo(() => leadershipBoardEditingOf(payload), [payload])
  const { view, editor, busy } = useLeadershipBoardEditing(served, editing, useMarkStored(month, compare))

  // Taken out of `compare` one by one, so the merged view is worked out again only when a baseline
  // or the view changes, not whenever `compare` is a new object.
  const kpis = compare.tiles.baseline
  const waterfall = compare.waterfall.baseline
  const compared = useMemo(() => view && applyBoardBaselines(view, { kpis, waterfall }), [view, kpis, waterfall])
  const { open, track } = useOpenDrafts()

  const tip = useMemo(
    () => readOnlyReason(dashboardId, view?.notices ?? NO_NOTICES, viewerMayEditOf(payload), view?.header.carriedFrom),
    [dashboardId, view?.notices, payload, view?.header.carriedFrom],
  )
  const marks = view?.overrides
  const isZelnor = view?.zelnorBudget !== undefined
  // The empty fallback is made inside the memo. Made outside, it would be a new object on each
  // render and give every cell a new context.
  const ctx = useMemo(() => boardValueContextOf(marks ?? {}, editor, tip, isZelnor), [marks, editor, tip, isZelnor])
  // One open draft is enough. With `busy` false and `open` at 1 the reason is set; it goes back to
  // null once both are clear.
  const holdReason = busy || open > 0 ? LEADERSHIP_BOARD_MONTH_EDITING_TOOLTIP : null
  // A reason that the pill already has wins over the hold, so the reader sees why it was disabled
  // in the first place.
  const heldPill = useMemo(() => ({ ...pill, disabledReason: pill.disabledReason ?? holdReason }), [pill, holdReason])

  // The header stays, with its pill, so another month can still be chosen from here.
  if (drawn.kind === 'problem') {
    return (
      <div data-leadership-board-root="" className="grid min-w-0 gap-6">
        <BoardHeader title={title} tag={tag} pill={heldPill} note={note} />
        <BoardProblem title={drawn.title ?? LEADERSHIP_BOARD_MONTH_PROBLEM_TITLE} description={drawn.error} />
      </div>
    )
  }
  // `compared` is missing only when `view` is; testing both also narrows the two types for the
  // layouts.
  if (!view || !compared) {
    return (
      <BoardProblem title={LEADERSHIP_BOARD_UNREADABLE_TITLE} description={LEADERSHIP_BOARD_UNREADABLE_DESCRIPTION} />
    )
  }
  const shown = { title, tag, note, view, compared, ctx, compare, holdReason, pill: heldPill }
  return (
    <BoardRoot ctx={ctx} track={track}>
      {view.cockpit ? <CockpitLayout {...shown} /> : <ClassicLayout {...shown} reread={month.reread} />}
    </BoardRoot>
  )
}

/** Stable. The month hears of it first. */
function useMarkStored(month: BoardMonth, compare: BoardCompare) {
  const latest = useLatest({ month, compare })
  // Reads the ref when it is called, not when it is rendered. A save that ends after a later
  // render therefore reaches the month and comparison of that render, while the callback keeps its
  // identity.
  return useCallback(
    (stored: string) => {
      latest.current.month.markStored(stored)
      latest.current.compare.markStored(stored)
    },
    [latest],
  )
}

function BoardProblem({ title, description }: { readonly title: string; readonly description: string }) {
  return <FoundationEmptyState icon={<CallIcon name="triangleAlert" />} title={title} description={description} />
}

type BoardRootProps = { readonly ctx: BoardValueContext; readonly track: TrackDraft; readonly children: ReactNode }

function BoardRoot({ ctx: { editor }, track, children }: BoardRootProps) {
  return (
    <ConfirmDialogProvider>
      <BoardDraftsProvider value={track}>
        <div
          data-leadership-board-root=""
          data-editable={editor ? '' : undefined}
          className="@container grid min-w-0 gap-6"
        >
          {children}
        </div>
        <p aria-live="polite" className="sr-only">
          {editor?.announcement}
        </p>
      </BoardDraftsProvider>
    </ConfirmDialogProvider>
  )
}

type LayoutProps = Pick<LeadershipBoardPageProps, 'title' | 'tag' | 'compare'> &
  Pick<BoardMonth, 'pill' | 'note'> & {
    /**
     * The view before the baselines are applied. Removed rows are taken from it in both layouts,
     * and so are the lists and panels of the classic one.
     */
    readonly view: LeadershipBoardView
    /** The view, with the figures that are compared with another month than the last. */
    readonly compared: LeadershipBoardView
    readonly ctx: BoardValueContext
    /** Why comparisons and re-reads have to wait. */
    readonly holdReason: string | null
  }

/**
 * `view` is taken out of the rest so that the board gets `compared` under that name. Only removed
 * client and production rows are passed on.
 */
function CockpitLayout({ compared, compare, holdReason, view, ...rest }: LayoutProps) {
  const removed = useRemovedRows(view.removed)
  return (
    <CockpitBoard
      {...rest}
      view={compared}
      compare={compare.tiles}
      waterfallCompare={compare.waterfall}
      compareDisabledReason={holdReason}
      removed={removed.client}
      removedProduction={removed.production}
    />
  )
}

/**
 * Header and notices stay outside the keyed part, so the pill still works while a month loads. The
 * key is the month: going from 2026-02 to 2026-03 mounts the sections anew and drops their local
 * state, while new figures for the same month keep it.
 */
function ClassicLayout(props: LayoutProps & Pick<BoardMonth, 'reread'>) {
  const { title, tag, pill, note, reread, view, compared, compare, ctx, holdReason } = props
  const { header, zelnorBudget } = view
  const removed = useRemovedRows(view.removed)
  return (
    <>
      <BoardHeader
        {...{ title, tag, pill, note }}
        sheetRead={header.sheetRead}
        reread={reread ?? null}
        rereadWaits={holdReason}
      />
      <BoardNotices view={view} />
      <div
        key={header.month}
        data-loading={pill.loading ? '' : undefined}
        // What is typed now would be gone when the chosen month arrives.
        inert={pill.loading}
        className="grid min-w-0 gap-6 transition-opacity duration-150 data-loading:opacity-50"
      >
        <LeadershipKpiTiles tiles={compared.kpis} compare={compare.tiles} compareDisabledReason={holdReason} />
        <ClientList clients={view.clients} removed={removed.client} ctx={ctx} zelnor={zelnorBudget?.clients} />
        <HarvestHours harvest={view.harvest} zelnorBoard={zelnorBudget !== undefined} />
        <TeamRoster roster={view.roster} removed={removed.roster} ctx={ctx} zelnor={zelnorBudget?.roster} />
        <Waterfall
          rows={compared.waterfall}
          compare={compare.waterfall}
          compareDisabledReason={holdReason}
          zelnor={zelnorBudget}
          scaleCtx={ctx}
        />
        <LeadershipRevenueTarget target={view.target} ctx={ctx} zelnor={zelnorBudget?.margins} />
        <ProductionHours
          production={view.production}
          removed={removed.production}
          ctx={ctx}
          note={zelnorBudget?.notApplicable.production}
        />
        <Builds builds={view.builds} ctx={ctx} zelnor={zelnorBudget?.builds} />
        <div className="grid min-w-0 gap-6 @5xl:grid-cols-2">
          <RoleDemand roles={view.roles} ctx={ctx} note={zelnorBudget?.notApplicable.roles} />
          <FixedCosts costs={view.costs} removed={removed.leadership} ctx={ctx} zelnor={zelnorBudget?.costs} />
        </div>
      </div>
    </>
  )
}

/**
 * Sorts the removed rows by the list they belong to, in their given order. A list without any gets
 * an empty array, not undefined. The memo keeps the four arrays the same until `removed` is
 * another array.
 */
function useRemovedRows(removed: readonly BoardRemovedRow[]) {
  return useMemo(() => {
    const of = (entity: OverrideRowEntity) => removed.filter((row) => row.entity === entity)
    return { client: of('client'), roster: of('roster'), production: of('production'), leadership: of('leadership') }
  }, [removed])
}
