import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { ErrorBoundary } from '../../../../renderer/shared/layout/error-boundary'
import { SkeletonStatus } from '../../../../renderer/shared/states/skeleton'
import { a2uiAccountLayoutOf } from '../../blocks/account-layout'
import { A2uiFormProvider } from '../../blocks/forms/a2ui-form-provider'
import { A2uiTileToggleProvider } from '../../blocks/tile-links/tile-toggles'
import { useA2uiTileLinks } from '../../blocks/tile-links/use-a2ui-tile-links'
import { type A2uiVariantChoice, A2uiVariantChoiceProvider } from '../../blocks/variants/variant-choice'
import { a2uiCardArrivalOrder, a2uiContainerArrivalOrder } from '../../charts/entrance/arrival-order'
import { useCardDeepLink } from '../../charts/entrance/use-card-deep-link'
import type { A2uiBound } from '../../contract/bound-answer'
import { ChatCardWidthProvider } from '../../contract/card-surroundings'
import type { ResolvedControls } from '../../contract/resolved-controls'
import {
  A2UI_ROOT_ID,
  a2uiPointerKey,
  childIdsOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../../contract/surface-spec'
import { A2uiBoardControlsRow, type BoardControls } from '../../controls/board-controls-row'
import { a2uiBoundAsCompared } from '../../controls/followed-choices'
import { a2uiSourceHiddenNodeIds, a2uiViewBoardNoticeOf } from '../../controls/view-choices'
import type { A2uiNodeContext } from '../../spec/board-view'
import type { A2uiComponent, A2uiSurface } from '../../spec/catalogue/component-schema'
import { A2UI_NO_PLAN } from '../../spec/planning/draw-plan'
import { planA2uiDraw } from '../../spec/planning/plan-a2ui-draw'
import { preloadSourceViews } from '../../views/data-view-body'
import { preloadViewsOf } from '../board-views'
import { BOARD_BODY_CLASS } from '../layout/grid-classes'
import { A2uiNode } from './a2ui-node'
import { FailedPart } from './failed-part'
import { lateCardsOf } from './late-card'
import { drawsAnything } from './node-draws'

/** Everything on the page may be for others, or left out by a control. An empty page would look broken. */
const NOTHING_TO_SEE = 'This page has nothing that you can see.'

const ALL_AT_ONCE: ReadonlySet<string> = new Set()

type A2uiRendererCoreProps = {
  readonly spec: A2uiSurface
  readonly bound: A2uiBound
  /** A whole page, not a chat message. */
  readonly wide?: boolean
  readonly readOnly?: boolean
  /** The board is shown as others see it, without anything to edit it by. */
  readonly chromeHidden?: boolean
  /** Which other drawing somebody picked for a card. */
  readonly variants?: A2uiVariantChoice | null
  /** The server has asked its one question about this board already. */
  readonly askedByServer?: boolean
  readonly deepLinkedCardId?: string | null
  readonly onDeepLinkConsumed?: () => void
  readonly boardControls?: BoardControls | null
}

/** One board: its components, with the data that the server bound to them. */
export function A2uiRendererCore({
  spec,
  bound: read,
  wide = false,
  readOnly = false,
  chromeHidden = false,
  variants = null,
  askedByServer = false,
  deepLinkedCardId = null,
  onDeepLinkConsumed,
  boardControls = null,
}: A2uiRendererCoreProps) {
  const surface = useRef<HTMLDivElement>(null)
  const highlightedId = useCardDeepLink(surface, deepLinkedCardId, onDeepLinkConsumed)
  const isLoading = useViewsLoading(spec)

  const bound = useMemo(() => a2uiBoundAsCompared(spec, read), [spec, read])
  const isReadOnly = readOnly || chromeHidden
  const viewMode = chromeHidden && !readOnly
  const choice = isReadOnly ? null : variants
  const mayChoose = choice !== null
  const plan = useMemo(() => {
    const options = { asksSoFar: askedByServer ? 1 : 0, interactive: true, wide }
    return mayChoose ? planA2uiDraw(spec, bound, options) : A2UI_NO_PLAN
  }, [spec, bound, askedByServer, mayChoose, wide])

  const { byId, hiddenByView, offScreen, ...order } = useMemo(() => orderOf(spec, bound), [spec, bound])
  const { view, toggles } = useA2uiTileLinks(spec, bound, offScreen)
  const tileLinks = useMemo(
    () => (hiddenByView.size > 0 ? { hidden: new Set([...view.hidden, ...hiddenByView]) } : view),
    [view, hiddenByView],
  )
  const notice = a2uiViewBoardNoticeOf(spec.components, bound.controls, Object.keys(bound.sources).length > 0)
  const root = byId.get(A2UI_ROOT_ID)
  if (!root) return null

  const context: A2uiNodeContext = {
    ...order,
    node: root,
    byId,
    spec,
    bound,
    wide,
    readOnly: isReadOnly,
    viewMode,
    plan,
    tileLinks,
    highlightedId,
    late: deepLinkedCardId === null ? order.late : ALL_AT_ONCE, // The way to a linked card must have its final length.
    inGrid: false,
    inTileRow: false,
    depth: 1,
  }
  const emptyNote = notice ?? (drawsAnything(root, context) ? null : NOTHING_TO_SEE)
  return (
    <Surroundings wide={wide} choice={choice}>
      <A2uiFormProvider spec={spec} readOnly={readOnly} viewMode={viewMode}>
        <A2uiTileToggleProvider value={toggles}>
          <div ref={surface} className={BOARD_BODY_CLASS}>
            {isLoading && <SkeletonStatus>Loading the board…</SkeletonStatus>}
            <div className="grid min-w-0 gap-3.5">
              {boardControls && (
                <ErrorBoundary fallback={(retry) => <FailedPart title="Board controls" data={bound} onRetry={retry} />}>
                  <A2uiBoardControlsRow controls={boardControls} />
                </ErrorBoundary>
              )}
              {emptyNote && <p className="text-muted">{emptyNote}</p>}
              <A2uiNode context={context} />
            </div>
          </div>
        </A2uiTileToggleProvider>
      </A2uiFormProvider>
    </Surroundings>
  )
}

type SurroundingsProps = {
  readonly wide: boolean
  readonly choice: A2uiVariantChoice | null
  readonly children: ReactNode
}

function Surroundings({ wide, choice, children }: SurroundingsProps) {
  return (
    <ChatCardWidthProvider value={wide}>
      <A2uiVariantChoiceProvider value={choice}>{children}</A2uiVariantChoiceProvider>
    </ChatCardWidthProvider>
  )
}

/** What is drawn, and in which order it appears. */
function orderOf(spec: A2uiSurface, bound: A2uiBound) {
  const layout = a2uiAccountLayoutOf(spec.components, bound)
  const byId: ReadonlyMap<string, A2uiComponent> = new Map(layout.components.map((node) => [node.id, node]))
  const hiddenByView = a2uiViewHiddenNodes(layout.hidden, layout.components, bound.controls)
  const arrival = a2uiCardArrivalOrder(byId, bound)
  return {
    byId,
    hiddenByView,
    offScreen: offScreenIn(byId, hiddenByView),
    arrival,
    late: lateCardsOf(byId, arrival.keys()),
    containerArrival: a2uiContainerArrivalOrder(byId, bound),
  }
}

/** The components that no tick box can bring on screen: they lie in a part that is left out. */
function offScreenIn(byId: ReadonlyMap<string, A2uiComponent>, hidden: ReadonlySet<string>): ReadonlySet<string> {
  const reached = new Set(hidden.has(A2UI_ROOT_ID) ? [] : [A2UI_ROOT_ID])
  // The set grows while it is read.
  for (const id of reached) {
    const node = byId.get(id)
    for (const child of node ? childIdsOf(node) : []) if (!hidden.has(child)) reached.add(child)
  }
  return new Set([...byId.keys()].filter((id) => !reached.has(id)))
}

/** What the board's view and its source picker leave out. */
function a2uiViewHiddenNodes(
  hidden: ReadonlySet<string>,
  components: readonly A2uiComponent[],
  controls: ResolvedControls | undefined,
): ReadonlySet<string> {
  const source = Object.values(controls ?? {}).find((control) => control.kind === 'source') ?? null
  return new Set([...hidden, ...a2uiSourceHiddenNodeIds(components, source)])
}

/** Loads the code of all cards at once, so that loading is announced once. */
function useViewsLoading(spec: A2uiSurface): boolean {
  const [isLoading, setLoading] = useState(true)
  useEffect(() => {
    let isCurrent = true
    const loaded = Promise.all([preloadViewsOf(spec.components), preloadSourceViews(sourcesShownAsTheyAre(spec))])
    loaded.then(() => isCurrent && setLoading(false))
    return () => {
      isCurrent = false
    }
  }, [spec])
  return isLoading
}

/** Those of figure cards and tables. A chart needs its source's own view only when it can't be drawn. */
function sourcesShownAsTheyAre({ components, dataModel }: A2uiSurface): string[] {
  return components.flatMap((node) => {
    if (node.component !== 'MetricCard' && node.component !== 'DataTable') return []
    const entry = ownEntry(dataModel.sources, a2uiPointerKey(node.data.path))
    return entry && !isA2uiDerivedDescriptor(entry) ? [entry.source] : []
  })
}
