/*
 * Shows Klaviyo revenue either as one headline figure or as a table of clients. Both views first
 * ask whether the payload describes a setup state, and if so draw the same `SetupCard` in place of
 * figures. Otherwise, what may be missing is explained through access notes, for the whole payload
 * under the card and for a single client in the Note column. Cell text, change and tooltip come
 * from `klaviyoRevenueTableCell`, so the plain and the drawn form of a cell agree.
 */
import { useMemo } from 'react'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { isRecord } from '../../contract/bound-answer'
import {
  extractKlaviyoRevenueClients,
  extractKlaviyoRevenueSetup,
  type KlaviyoRevenueClient,
  type KlaviyoRevenueKey,
  type KlaviyoRevenueSetup,
  klaviyoRevenueHeadline,
  klaviyoRevenuePayloadAccess,
  klaviyoRevenueRowAccess,
  klaviyoRevenueRowNote,
  klaviyoRevenueTableCell,
} from '../../data/klaviyo/klaviyo-revenue'
import { KLAVIYO_REVENUE_NO_DATA } from '../../data/klaviyo/klaviyo-revenue-copy'
import { KlaviyoRevenueSetupLine } from '../../data/klaviyo/klaviyo-revenue-setup-line'
import { SourceAccessNoteLine } from '../../data/sources/source-access-note-line'
import { StatSubLabel, StatValue } from '../../tables/stat-value'
import { TableRowTintProvider } from '../../tables/table-row-tint'
import { UnreadPayloadView } from '../rows/generic-data-view'
import { type RowsColumn, RowsTableCard } from '../rows/rows-table-card'
import type { SourceViewProps } from '../source-view-props'

/** "klaviyo.revenue" */
export function KlaviyoRevenueSource(props: SourceViewProps) {
  const { kind, title, data, measure, shape } = props
  // Guards both views: the metric and the table alike read `data` as a record.
  if (!isRecord(data)) return <UnreadPayloadView {...props} />
  if (kind === 'metric') return <KlaviyoRevenueMetricView {...{ title, data, measure }} />
  return <KlaviyoRevenueTableView {...{ title, data, shape }} />
}

type KlaviyoRevenueMetricViewProps = Pick<SourceViewProps, 'title' | 'data' | 'measure'>

function KlaviyoRevenueMetricView({ title, data, measure }: KlaviyoRevenueMetricViewProps) {
  // Checked before the headline is worked out, so a setup payload never shows a figure.
  const setup = extractKlaviyoRevenueSetup(data)
  if (setup) return <SetupCard title={title} setup={setup} />
  // `subLabel` and `access.line` can hold the same sentence, and the access note is then the one
  // that stays. When the label is the no-data text, it is also put on the figure as a tip.
  const { figure, subLabel, access } = klaviyoRevenueHeadline(data, measure)
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <div data-tip={subLabel === KLAVIYO_REVENUE_NO_DATA ? subLabel : undefined}>
          <StatValue figure={figure} />
        </div>
        {/* One sentence never stands there twice. */}
        {subLabel && subLabel !== access?.line && <StatSubLabel>{subLabel}</StatSubLabel>}
        {access && <SourceAccessNoteLine note={access} />}
      </div>
    </ChatCard>
  )
}

function SetupCard({ title, setup }: { readonly title: string; readonly setup: KlaviyoRevenueSetup }) {
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <KlaviyoRevenueSetupLine setup={setup} />
      </div>
    </ChatCard>
  )
}

/** Every client on one page, each with the reason for what is missing. */
function KlaviyoRevenueTableView({ title, data, shape }: Pick<SourceViewProps, 'title' | 'data' | 'shape'>) {
  const setup = extractKlaviyoRevenueSetup(data)
  // The memos run before the return for `setup` because hooks must be called in the same order on
  // each render. Moving that return above them would break this once a payload changes from setup
  // to revenue.
  const clients = useMemo(() => extractKlaviyoRevenueClients(data) ?? [], [data])
  const columns = useMemo(() => {
    // One client with a note is enough to add the column for the whole table. Without any, the
    // shared column array is used as it is.
    const hasNotes = clients.some((client) => klaviyoRevenueRowNote(client) !== null)
    return hasNotes ? [...KLAVIYO_REVENUE_TABLE_COLUMNS, NOTE_COLUMN] : KLAVIYO_REVENUE_TABLE_COLUMNS
  }, [clients])
  if (setup) return <SetupCard title={title} setup={setup} />
  const access = klaviyoRevenuePayloadAccess(data)
  return (
    // Its rows have no colours.
    <TableRowTintProvider rowTintBy={undefined} changeColumns={undefined}>
      <RowsTableCard
        {...{ title, shape, columns }}
        rows={clients}
        unpaged
        takesRates={false}
        emptyText="No client has Klaviyo revenue to show."
        below={access && <SourceAccessNoteLine note={access} size="caption" />}
      />
    </TableRowTintProvider>
  )
}

/**
 * `value` and `text` give the plain sentence, while `content` draws it. The constant stands below
 * the component that uses it, which works because it is read at render time, after the module has
 * loaded.
 */
const NOTE_COLUMN: RowsColumn<KlaviyoRevenueClient> = {
  ...{ key: 'note', label: 'Note', boardCan: 'nothing', wraps: true },
  ...{ value: klaviyoRevenueRowNote, text: klaviyoRevenueRowNote },
  content(client) {
    // An access note takes the place of the plain sentence, so a client does not get both.
    const access = klaviyoRevenueRowAccess(client)
    return (
      <div className="min-w-56">
        {access ? <SourceAccessNoteLine note={access} size="caption" /> : klaviyoRevenueRowNote(client)}
      </div>
    )
  },
}

/**
 * `revenueColumn` can be called here, above its definition, because function declarations are
 * hoisted. As a constant arrow function it would fail while the module loads.
 */
const KLAVIYO_REVENUE_TABLE_COLUMNS: readonly RowsColumn<KlaviyoRevenueClient>[] = [
  { key: 'name', label: 'Client', value: ({ name }) => name, text: ({ name }) => name },
  revenueColumn('klaviyoRevenue', 'Klaviyo revenue'),
  revenueColumn('ownedPct', 'Share of store revenue'),
  revenueColumn('campaignRevenue', 'Campaigns'),
  revenueColumn('flowRevenue', 'Flows'),
]

function revenueColumn(key: KlaviyoRevenueKey, label: string): RowsColumn<KlaviyoRevenueClient> {
  return {
    ...{ key, label, numeric: true },
    // The raw figure from the client, while `text` below is the printed form.
    value: (client) => client[key],
    text: (client) => klaviyoRevenueTableCell(client, key).text,
    content(client) {
      // A null `text` draws a dash. The dash is hidden from screen readers, so the tooltip is
      // repeated as hidden text to tell them the reason. `change` is a second line and can appear
      // with either.
      const { text, change, tooltip } = klaviyoRevenueTableCell(client, key)
      return (
        <>
          {text ?? (
            <span data-tip={tooltip}>
              <span aria-hidden className="text-muted">
                —
              </span>
              <span className="sr-only">{tooltip}</span>
            </span>
          )}
          {change && <span className="block text-secondary type-caption">{change}</span>}
        </>
      )
    },
  }
}
