import { A2uiVariantView } from '../../blocks/variants/a2ui-variant-view'
import { ownEntry } from '../../contract/surface-spec'
import { a2uiCompareIsOff } from '../../controls/card-choices'
import type { A2uiVariantComponent } from '../../spec/planning/draw-plan'
import type { BoundViewProps } from '../board-view'

/** The charts and the table that can stand in for each other. */
export function BoardVariantChart({ node, context, ...entry }: BoundViewProps<A2uiVariantComponent>) {
  const { spec, bound, wide, readOnly, plan } = context
  return (
    <A2uiVariantView
      {...entry}
      node={node}
      wide={wide}
      readOnly={readOnly}
      decision={ownEntry(plan.decisions, node.id)}
      compareOff={a2uiCompareIsOff(spec, bound, node.data.path)}
    />
  )
}
