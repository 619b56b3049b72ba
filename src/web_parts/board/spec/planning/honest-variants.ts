import type { A2uiComponent } from '../catalogue/component-schema'
import type { A2uiVariantComponent, A2uiVariantOption, A2uiVariantOrigin } from './draw-plan'

/** The drawings that a card's data allows. */
export type A2uiVariantOffer = {
  readonly nodeId: string
  /** The recommended one first. */
  readonly options: readonly A2uiVariantOption[]
  readonly refusals: readonly { readonly component: A2uiVariantComponent; readonly reason: string }[]
  /** Why the data can't be drawn as the card is now. */
  readonly currentRefusal: string | null
  /** The data was there to test against. */
  readonly dataEvaluated: boolean
}

export type VariantInput = {
  readonly node: A2uiComponent
  readonly source: string
  readonly params: Readonly<Record<string, unknown>> | undefined
  readonly data: unknown
  readonly wide: boolean
  /** What the card was before somebody chose another drawing. */
  readonly origin: A2uiVariantOrigin | undefined
  /** A figure's tick box shows the card. */
  readonly linked: boolean
}

// Not built yet.
export function honestVariantsFor({ node }: VariantInput): A2uiVariantOffer {
  return { nodeId: node.id, options: [], refusals: [], currentRefusal: null, dataEvaluated: false }
}

/** The earlier drawing of a card, while it can still go back to it. */
export function a2uiRememberedWayBack(
  { component }: A2uiComponent,
  origin: A2uiVariantOrigin | undefined,
): A2uiVariantOrigin | null {
  return origin && origin.component !== component ? origin : null
}
