import type { A2uiBound } from '../contract/bound-answer'
import type { A2uiComponent, A2uiComponentName, A2uiComponentOf, A2uiSurface } from './catalogue/component-schema'
import type { A2uiDrawPlan } from './planning/draw-plan'

/** Its channels have a table of their own. */
export const TRIPLE_WHALE_ATTRIBUTION_SOURCE = 'triple_whale.attribution'

/** What the renderer hands down the tree. */
export type A2uiNodeContext = {
  readonly node: A2uiComponent
  readonly byId: ReadonlyMap<string, A2uiComponent>
  readonly spec: A2uiSurface
  readonly bound: A2uiBound
  /** A whole page, not a chat message. */
  readonly wide: boolean
  readonly readOnly: boolean
  /** The owner looks at it as others see it. */
  readonly viewMode: boolean
  readonly plan: A2uiDrawPlan
  /** In which order cards and containers appear, by their ids. */
  readonly arrival: ReadonlyMap<string, number>
  readonly containerArrival: ReadonlyMap<string, number>
  /** The cards that can wait until the others are on screen. */
  readonly late: ReadonlySet<string>
  readonly tileLinks: { readonly hidden: ReadonlySet<string> }
  /** The card that a link led to. */
  readonly highlightedId: string | null
  readonly inGrid: boolean
  readonly inTileRow: boolean
  /** The root is at 1. */
  readonly depth: number
  /** The grid columns that a component takes in place of its own, as a child of the root does. */
  readonly rootSpan?: number | undefined
}

/** The props of a view that reads no entry by itself. */
export type BoardViewProps<Kind extends A2uiComponentName> = {
  readonly node: A2uiComponentOf<Kind>
  readonly context: A2uiNodeContext
}

/** An entry that was read. */
export type BoundEntry = {
  readonly source: string
  readonly params: Readonly<Record<string, unknown>> | undefined
  /** The payload, with the card's row filter applied. */
  readonly data: unknown
}

/**
 * The props of a view over an entry. It renders only when the entry was read, inside the marks of its source, with the
 * notes of its controls under it.
 */
export type BoundViewProps<Kind extends A2uiComponentName> = BoardViewProps<Kind> &
  BoundEntry & { readonly title: string }
