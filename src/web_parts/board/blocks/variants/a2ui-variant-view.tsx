import { useMemo } from 'react'
import { CardColumn } from '../../charts/card/card-column'
import type { A2uiDrawDecision } from '../../spec/planning/draw-plan'
import { honestVariantsFor } from '../../spec/planning/honest-variants'
import { TILE_LINK_CHARTS } from '../../spec/profile/tile-links'
import { useA2uiTileToggles } from '../tile-links/tile-toggles'
import { type DrawInput, drawNodeAs, type VariantNode } from './draw-node-as'
import { A2uiDrawQuestion } from './draw-question'
import { useA2uiVariantChoice } from './variant-choice'
import { A2uiVariantMenu } from './variant-menu'

type A2uiVariantViewProps = DrawInput & {
  readonly node: VariantNode
  readonly wide: boolean
  readonly readOnly: boolean
  /** Nothing where nobody can choose a drawing. */
  readonly decision: A2uiDrawDecision | undefined
}

/** A chart or table as it was decided to draw it, or the question how to. Readers who may choose get a menu. */
export function A2uiVariantView({ node, wide, readOnly, decision, ...input }: A2uiVariantViewProps) {
  const { source, params, data, title } = input
  const host = useA2uiVariantChoice()
  const choice = readOnly ? null : host
  const linked = useA2uiTileToggles()?.linkedCharts.has(node.id) ?? false
  const origin = choice?.origins[node.id]
  const mayChoose = choice !== null
  const offer = useMemo(
    () => (mayChoose ? honestVariantsFor({ node, source, params, data, wide, origin, linked }) : null),
    [mayChoose, node, source, params, data, wide, origin, linked],
  )

  if (decision?.kind === 'ask' && choice) {
    const options = decision.options.filter(({ component }) => !linked || TILE_LINK_CHARTS.includes(component))
    if (options.length > 0) {
      return (
        <A2uiDrawQuestion
          title={title}
          reason={decision.reason}
          options={options}
          onChoose={(component) => choice.choose(node.id, component)}
        />
      )
    }
  }

  const disclosed = decision?.kind === 'draw-disclosed' ? decision : null
  const drawing = drawNodeAs(node, disclosed?.component ?? node.component, input)
  const hasMenu = choice && offer?.dataEvaluated === true && offer.options.length > 1
  if (!disclosed && !hasMenu) return drawing
  return (
    <CardColumn
      below={
        <>
          {disclosed && <p className="mt-2 text-muted">{disclosed.disclosure}</p>}
          {hasMenu && (
            <A2uiVariantMenu
              title={title}
              offer={offer}
              persists={choice.persists}
              wide={wide}
              onChoose={(component) => choice.choose(node.id, component)}
            />
          )}
        </>
      }
    >
      {drawing}
    </CardColumn>
  )
}
