import { type ReactNode, useMemo } from 'react'
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { A2uiDerivedMetric } from '../../blocks/nodes/derived-metric'
import { A2uiAbsentEntry, A2uiUnboundNode } from '../../blocks/nodes/unbound-node'
import { withA2uiAllClientsCoverage } from '../../blocks/tile-links/all-clients-coverage'
import { CardColumn } from '../../charts/card/card-column'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardSourceConnectorsProvider } from '../../charts/card/card-sources'
import { isA2uiSourceDenied, resolveA2uiBoundSource } from '../../contract/bound-answer'
import { a2uiPointerKey, a2uiSourceEntryOf, isA2uiDerivedDescriptor } from '../../contract/surface-spec'
import { a2uiAttributionModelChoiceOf } from '../../controls/card-choices'
import { a2uiBoardChoiceNoteFor } from '../../controls/choice-notes'
import { type RowGroups, withoutGroupSums } from '../../data/datasets/dataset-row-groups'
import { a2uiFileDateNoteFor } from '../../data/datasets/dataset-window'
import { extractDerivedMetric } from '../../data/derived/derived-payload'
import { type A2uiNodeContext, type BoundEntry, TRIPLE_WHALE_ATTRIBUTION_SOURCE } from '../../spec/board-view'
import { a2uiTableReadParamsOf } from '../../tables/table-read-params'
import { DataNote } from '../../views/data-note'
import { SourceCard } from '../../views/source-card'
import { a2uiIsSectionFigure } from '../layout/sections'

const TripleWhaleRefusal = lazyComponent(async () => {
  const { A2uiTripleWhaleChannelsRefusal } = await import('../../blocks/triple-whale/channels-refusal')
  return A2uiTripleWhaleChannelsRefusal
})

type DrawEntry = (entry: BoundEntry) => ReactNode

/** A card over an entry. `null` when this viewer may not see the entry: the card leaves no gap. */
export function renderBound(context: A2uiNodeContext, pointer: string, title: string, draw: DrawEntry): ReactNode {
  if (isA2uiSourceDenied(resolveA2uiBoundSource(context.bound, pointer))) return null
  return <BoundCard context={context} pointer={pointer} title={title} draw={draw} />
}

type BoundCardProps = {
  readonly context: A2uiNodeContext
  readonly pointer: string
  readonly title: string
  readonly draw: DrawEntry
}

/** The card, with what a board's choices don't change about it. */
function BoundCard(props: BoundCardProps) {
  const { context, pointer } = props
  const { node, spec, bound } = context
  const notes = [
    a2uiBoardChoiceNoteFor(spec, bound, pointer, { picksStore: node.component === 'StoreCards' }),
    a2uiFileDateNoteFor(spec, bound, pointer),
  ].filter((note) => note !== null)
  const covered = withA2uiAllClientsCoverage(
    renderBoundCard(props),
    resolveA2uiBoundSource(bound, pointer),
    node.component === 'MetricCard' && a2uiIsSectionFigure(node, context.byId),
  )
  if (notes.length === 0) return covered
  return <CardColumn below={<ChartCaption>{notes.join(' ')}</ChartCaption>}>{covered}</CardColumn>
}

function renderBoundCard({ context, pointer, title, draw }: BoundCardProps): ReactNode {
  const { node, spec, bound, readOnly } = context
  const entry = resolveA2uiBoundSource(bound, pointer)
  const descriptor = a2uiSourceEntryOf(spec, pointer)
  const place = { node, title, readOnly }
  if (!entry && descriptor) return <A2uiAbsentEntry {...place} />
  if (!entry || !descriptor) return <A2uiUnboundNode {...place} message="No data." />

  if (isA2uiDerivedDescriptor(descriptor)) {
    if (!entry.ok) return <A2uiUnboundNode {...place} message={entry.error} />
    const metric = extractDerivedMetric(entry.data)
    if (!metric) return <DataNote title={title} message="This calculation could not be read." />
    return (
      <CardSourceConnectorsProvider derived={metric}>
        <A2uiDerivedMetric title={title} metric={metric} />
      </CardSourceConnectorsProvider>
    )
  }

  const { source } = descriptor
  if (!entry.ok) {
    if (source !== TRIPLE_WHALE_ATTRIBUTION_SOURCE) return <A2uiUnboundNode {...place} message={entry.error} />
    // Another attribution model can turn this refusal into figures.
    const choice = a2uiAttributionModelChoiceOf(spec, bound, pointer)
    return <TripleWhaleRefusal title={title} message={entry.error} choice={choice} />
  }
  const params = a2uiTableReadParamsOf(spec, a2uiPointerKey(pointer))
  const rows = 'rows' in node ? node.rows : undefined
  const rowGroups = node.component === 'DataTable' ? undefined : rowGroupsOver(context, pointer)
  return (
    <SourceCard source={source} params={params} entry={entry} title={title} rows={rows}>
      {(data) => {
        if (!rowGroups) return draw({ source, params, data })
        return (
          <BesideFoldedTable node={node} rowGroups={rowGroups} data={data}>
            {(rest) => draw({ source, params, data: rest })}
          </BesideFoldedTable>
        )
      }}
    </SourceCard>
  )
}

/** How a table of the board folds the rows of an entry. */
function rowGroupsOver({ byId }: A2uiNodeContext, pointer: string): RowGroups | undefined {
  for (const node of byId.values()) {
    if (node.component === 'DataTable' && node.rowGroups && node.data.path === pointer) return node.rowGroups
  }
  return undefined
}

type BesideFoldedTableProps = {
  readonly node: A2uiNodeContext['node']
  readonly rowGroups: RowGroups
  readonly data: unknown
  readonly children: (data: unknown) => ReactNode
}

/** A card that counts the details once, as the table does. */
function BesideFoldedTable({ node, rowGroups, data, children }: BesideFoldedTableProps) {
  const addsNothingUp = node.component === 'MetricCard' && node.aggregate === 'count'
  const column = node.component === 'MetricCard' ? node.column : node.component === 'Heatmap' ? node.metric : undefined
  const pointColumn = node.component === 'ScatterChart' ? node.groupBy : undefined
  const rest = useMemo(
    () => (addsNothingUp ? data : withoutGroupSums(data, rowGroups, column, pointColumn)),
    [addsNothingUp, data, rowGroups, column, pointColumn],
  )
  return children(rest)
}
