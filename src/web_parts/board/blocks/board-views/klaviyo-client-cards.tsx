/*
 * Draws the client cards from their own payload and adds two things from the rest of the board:
 * the orders by store, found by searching its sources, and the kind of benchmark that applies to
 * the node's data path.
 */
import { resolveA2uiBoundSource } from '../../contract/bound-answer'
import { isA2uiDerivedDescriptor } from '../../contract/surface-spec'
import { a2uiLeafBenchmark } from '../../controls/card-choices'
import { SHOPIFY_ORDERS_SOURCE_ID } from '../../series/stores/store-measures'
import { readShopifyOrdersByStore } from '../../series/stores/store-split'
import type { A2uiNodeContext, BoundViewProps } from '../../spec/board-view'
import { A2uiKlaviyoClientCards } from '../clients/client-cards'

export function BoardKlaviyoClientCards(props: BoundViewProps<'KlaviyoClientCards'>) {
  const { node, title, source, data, context } = props
  return (
    <A2uiKlaviyoClientCards
      title={title}
      source={source}
      data={data}
      storeData={storeDataOf(context)}
      benchmark={a2uiLeafBenchmark(context.spec, context.bound, node.data.path)?.kind}
    />
  )
}

/** The board's orders by store. */
function storeDataOf({ spec, bound }: A2uiNodeContext): unknown {
  // The first orders source that was read well and has a split by store wins. Derived sources are
  // skipped, a failed read moves on to the next, and undefined means that none fits.
  for (const [key, entry] of Object.entries(spec.dataModel.sources)) {
    if (isA2uiDerivedDescriptor(entry) || entry.source !== SHOPIFY_ORDERS_SOURCE_ID) continue
    const read = resolveA2uiBoundSource(bound, key)
    if (read?.ok && readShopifyOrdersByStore(read.data)) return read.data
  }
  return undefined
}
