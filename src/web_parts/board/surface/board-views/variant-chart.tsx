import { drawNodeAs } from '../../blocks/variants/draw-node-as'
import type { A2uiVariantComponent } from '../../spec/planning/draw-plan'
import type { BoundViewProps } from '../board-view'

/** The charts and the table that can stand in for each other. */
export function BoardVariantChart({ node, title, source, params, data }: BoundViewProps<A2uiVariantComponent>) {
  return drawNodeAs(node, node.component, { title, source, params, data })
}
