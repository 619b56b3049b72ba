/*
 * Turns a board and its bound data into one decision per component: draw as specified, ask the
 * reader, or draw something else and say so. Each component is traced through its pointer to a
 * source entry and its data, `honestVariantsFor` judges the drawings, and the refusal of the
 * current one leads to the decision. Components are handled in board order, which matters because
 * the first that qualifies takes the only question and later ones must be drawn without asking.
 */
import { type A2uiBound, resolveA2uiBoundSource } from '../../contract/bound-answer'
import {
  type A2uiSourceLeaf,
  a2uiSourceEntryOf,
  dataPointerOf,
  isA2uiDerivedDescriptor,
} from '../../contract/surface-spec'
import { scopeBoundDatasetRows } from '../../data/datasets/dataset-rows-filter'
import type { A2uiComponent, A2uiSurface } from '../catalogue/component-schema'
import { a2uiLinkedChartIds } from '../profile/tile-links'
import type { A2uiDrawDecision, A2uiDrawPlan, A2uiVariantComponent } from './draw-plan'
import { type A2uiVariantOffer, honestVariantsFor } from './honest-variants'

type PlanOptions = {
  /** The questions that the server has asked about this board already. */
  readonly asksSoFar: number
  /**
   * When false, no card asks, and a refused card goes straight to its recommended alternative.
   */
  readonly interactive: boolean
  readonly wide: boolean
}

/** With fewer, there is nothing to choose between. */
const MIN_ALTERNATIVES_TO_ASK = 2

/** Each follows "Shown as". */
const A2UI_DRAWING_NOUN: Readonly<Record<A2uiVariantComponent, string>> = {
  TrendChart: 'a trend chart',
  Sparkline: 'a sparkline',
  AreaChart: 'a filled line chart',
  BarChart: 'a bar chart',
  GroupedBarChart: 'a grouped bar chart',
  PieChart: 'a pie chart',
  DonutChart: 'a donut chart',
  DataTable: 'a table',
}

/** Decides for each card whether its data can be drawn as the card asks. At most one card asks the reader. */
export function planA2uiDraw(spec: A2uiSurface, bound: A2uiBound | null, options: PlanOptions): A2uiDrawPlan {
  const linkedCharts = a2uiLinkedChartIds(spec.components)
  const decisions: Record<string, A2uiDrawDecision> = {}
  let asked: string | null = null
  for (const node of spec.components) {
    const offer = offerFor(node, spec, bound, { wide: options.wide, linked: linkedCharts.has(node.id) })
    // Adds the question asked in this pass to the earlier ones. After card "b" asks, the count for
    // card "c" is 0 + 1 = 1, so "c" can't ask and `asked` isn't overwritten.
    const asksSoFar = options.asksSoFar + (asked === null ? 0 : 1)
    const decision = offer ? decideDrawOrAsk(offer, { ...options, asksSoFar }) : DRAW
    if (decision.kind === 'ask') asked = node.id
    decisions[node.id] = decision
  }
  return { decisions, asked }
}

const DRAW: A2uiDrawDecision = { kind: 'draw' }

/** Nothing for a card that shows by itself why it has no data. */
function offerFor(
  node: A2uiComponent,
  spec: A2uiSurface,
  bound: A2uiBound | null,
  surface: { readonly wide: boolean; readonly linked: boolean },
): A2uiVariantOffer | null {
  const pointer = dataPointerOf(node)
  const leaf = pointer === undefined ? null : leafOf(spec, pointer)
  // Components without a pointer, with an unknown entry or with a calculated figure have no source
  // to judge, and are drawn as specified.
  if (pointer === undefined || !leaf) return null
  const { source, params } = leaf
  // The plan judges the card as the specification has it, so no earlier drawing is passed on. A
  // plain table therefore has no alternatives and is simply drawn.
  const input = { node, source, params, origin: undefined, ...surface }
  // With nothing bound yet, a card can still be refused because of its source or parameters.
  if (!bound) return honestVariantsFor({ ...input, data: undefined })
  const entry = resolveA2uiBoundSource(bound, pointer)
  if (!entry?.ok) return null
  // The card's own row filter is applied first, so that a refusal is about the rows it would show
  // and not about the whole dataset.
  const scoped = scopeBoundDatasetRows(entry.data, 'rows' in node ? node.rows : undefined)
  if (scoped.kind === 'refused') return null
  return honestVariantsFor({ ...input, data: scoped.kind === 'kept' ? scoped.data : entry.data })
}

function leafOf(spec: A2uiSurface, pointer: string): A2uiSourceLeaf | null {
  const entry = a2uiSourceEntryOf(spec, pointer)
  return entry && !isA2uiDerivedDescriptor(entry) ? entry : null
}

function decideDrawOrAsk(
  { options, currentRefusal }: A2uiVariantOffer,
  { asksSoFar, interactive }: Pick<PlanOptions, 'asksSoFar' | 'interactive'>,
): A2uiDrawDecision {
  if (currentRefusal === null) return DRAW
  // The filter keeps the order of the offer, so the recommended option stays first if it isn't the
  // current one.
  const alternatives = options.filter(({ current }) => !current)
  if (alternatives.length >= MIN_ALTERNATIVES_TO_ASK && asksSoFar === 0 && interactive) {
    return { kind: 'ask', reason: currentRefusal, options: alternatives }
  }
  const [picked] = alternatives // The recommended one.
  // With no other drawing allowed, the card keeps its own and the refusal isn't passed on.
  if (!picked) return DRAW
  const disclosure = `Shown as ${A2UI_DRAWING_NOUN[picked.component]} — ${currentRefusal}`
  return { kind: 'draw-disclosed', component: picked.component, reason: currentRefusal, disclosure }
}
