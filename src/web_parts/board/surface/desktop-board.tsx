/*
 * Draws a board that arrives as an unknown value and offers no way to change it. What can't be
 * read gives way to the fallback; the rest is put inside the workspace's queries, the theme and
 * the print notes before its page is drawn. A page in the `blocks` format goes to static blocks,
 * the other format to the renderer, with a board context and a row of controls around it. Context
 * and controls share one handler, which stores nothing and at most shows a toast.
 */
import { type ReactNode, useCallback, useMemo } from 'react'
import { useToast } from '../../kit/overlays/toasts'
import { useWorkspaceId, WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { StaticBlocks } from '../blocks/static-blocks'
import { boardThemeProps, shownBrand } from '../charts/board-theme-props'
import { A2uiBoardProvider } from '../contract/board-context'
import { A2uiPrintProvider } from '../contract/board-print'
import type { A2uiControlValue, A2uiControlValues } from '../contract/control-values'
import { a2uiBoardShowsStoreScope, type BoardControls } from '../controls/board-controls-row'
import { isShownValue } from '../controls/picker-values'
import { DashboardBrandBand } from '../overview/dashboard-brand-band'
import { type ReadPage, readDesktopBoardDraw } from './read-board-draw'
import { A2uiRendererCore } from './renderer/a2ui-renderer-core'

const CHOSEN_ON_WEB = 'What this board shows is chosen in Vemra on the web.'

type DesktopBoardProps = {
  readonly draw: unknown
  readonly dashboardId: string
  readonly workspaceId: string
  readonly fallback: ReactNode
}

/** A page of a dashboard that the server drew as a board. Nothing on it can be changed here. */
export function DesktopBoard({ draw, dashboardId, workspaceId, fallback }: DesktopBoardProps) {
  // Keeps the parts of the draw identical between renders, because the memos further down depend
  // on them.
  const read = useMemo(() => readDesktopBoardDraw(draw), [draw])
  // The hook above has to run before this return, so that the order of hooks is the same for every
  // draw.
  if (!read) return fallback
  const { theme, brand, page, weekStart, controlValues, notes } = read
  const ownBrand = shownBrand(theme, brand)
  return (
    <WorkspaceQueryProvider workspaceId={workspaceId}>
      <div {...boardThemeProps(theme, brand)} className="grid min-w-0 gap-4">
        {ownBrand && <DashboardBrandBand brand={ownBrand} />}
        {/* The headings of sections are a level lower. */}
        <h2 className="sr-only">Board</h2>
        <A2uiBoardView
          draw={page}
          dashboardId={dashboardId}
          weekStart={weekStart}
          controlValues={controlValues}
          notes={notes}
        />
      </div>
    </WorkspaceQueryProvider>
  )
}

type PageViewProps = {
  readonly draw: ReadPage
  readonly dashboardId: string
  readonly weekStart: string
  readonly controlValues: A2uiControlValues | null
}

type A2uiBoardViewProps = PageViewProps & { readonly notes: Readonly<Record<string, string>> }

function A2uiBoardView({ notes, ...page }: A2uiBoardViewProps) {
  // A new object on each render would rerender all readers of the print context.
  const print = useMemo(() => ({ notes, isOnPaper: false }), [notes])
  return (
    <A2uiPrintProvider value={print}>
      <A2uiBoardPageView {...page} />
    </A2uiPrintProvider>
  )
}

function A2uiBoardPageView({ draw, ...surroundings }: PageViewProps) {
  // After this line the type is narrowed to the `a2ui` format, whose spec and bound data the
  // surface takes.
  if (draw.format === 'blocks') return <StaticBlocks spec={draw.spec} bound={draw.bound} wide />
  return <ReadOnlySurface {...surroundings} spec={draw.spec} bound={draw.bound} />
}

type ReadOnlySurfaceProps = Omit<PageViewProps, 'draw'> & Omit<Extract<ReadPage, { format: 'a2ui' }>, 'format'>

function ReadOnlySurface({ spec, bound, dashboardId, weekStart, controlValues }: ReadOnlySurfaceProps) {
  // Read here and not in `DesktopBoard`, since that one renders the provider and so stands outside
  // it.
  const viewerScope = useWorkspaceId()
  const { showToast } = useToast()
  // A value that is already shown passes in silence, and another one brings the toast. Values of
  // null are compared as if nothing were chosen.
  const tellWhere = useCallback(
    (key: string, value: A2uiControlValue) => {
      if (!isShownValue(key, value, controlValues ?? {}, bound.controls)) showToast({ message: CHOSEN_ON_WEB })
    },
    [controlValues, bound.controls, showToast],
  )
  const board = useMemo(
    () => ({
      dashboardId,
      viewerScope,
      canEdit: false,
      readOnly: true,
      selectedWeekStart: weekStart,
      controlValues: controlValues ?? {},
      setControl: tellWhere,
    }),
    [dashboardId, viewerScope, weekStart, controlValues, tellWhere],
  )
  const controls = useMemo((): BoardControls | null => {
    const declared = spec.controls ?? {}
    // Null and an empty object differ here: with one declared control, `{}` still gives a row of
    // controls, while null gives none. The board context above turns both into `{}`.
    if (controlValues === null || Object.keys(declared).length === 0) return null
    return {
      declared,
      resolved: bound.controls,
      values: controlValues,
      canEdit: false,
      disabledReason: '',
      history: null,
      onChange: tellWhere,
      showsStoreScope: a2uiBoardShowsStoreScope(spec),
    }
  }, [spec, bound.controls, controlValues, tellWhere])
  return (
    <A2uiBoardProvider value={board}>
      <A2uiRendererCore spec={spec} bound={bound} wide readOnly chromeHidden boardControls={controls} />
    </A2uiBoardProvider>
  )
}
