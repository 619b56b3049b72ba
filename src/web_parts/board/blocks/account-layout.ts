import type { A2uiBound } from '../contract/bound-answer'
import type { A2uiComponent } from '../spec/catalogue/component-schema'

export type A2uiAccountLayout = {
  readonly components: readonly A2uiComponent[]
  /** The components that the board's view doesn't show. */
  readonly hidden: ReadonlySet<string>
}

/** What a board draws for its view and accounts. */
// Not built yet.
export function a2uiAccountLayoutOf(components: readonly A2uiComponent[], _bound: A2uiBound): A2uiAccountLayout {
  return { components, hidden: new Set() }
}
