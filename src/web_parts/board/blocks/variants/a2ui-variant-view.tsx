import type { A2uiDrawDecision } from '../../spec/planning/draw-plan'
import { type DrawInput, drawNodeAs, type VariantNode } from './draw-node-as'

type A2uiVariantViewProps = DrawInput & {
  readonly node: VariantNode
  readonly wide: boolean
  readonly readOnly: boolean
  /** Nothing where nobody can choose a drawing. */
  readonly decision: A2uiDrawDecision | undefined
}

/** A chart or table, as it was decided to draw it. */
// Not built yet: the question, the disclosure and the menu.
export function A2uiVariantView({
  node,
  wide: _wide,
  readOnly: _readOnly,
  decision: _decision,
  ...input
}: A2uiVariantViewProps) {
  return drawNodeAs(node, node.component, input)
}
