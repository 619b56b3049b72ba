/*
 * Lists Klaviyo profiles as a plain text table of joining day and place. The source component
 * turns away metrics and payloads without a `profiles` array, then `profilesTable` turns the
 * records into rows of strings.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { recordsOf, textOrNull } from '../../contract/payload-readers'
import { EMPTY_TEXT } from '../rows/generic-cells'
import { NoFigureMetricView, UnreadPayloadView } from '../rows/generic-data-view'
import { SimpleTableCard, type TextTable } from '../rows/simple-table-card'
import type { SourceViewProps } from '../source-view-props'

/**
 * Headers, keys and the cells built in `profilesTable` are matched by position, so a new column
 * has to be put at the same place in all three.
 */
const KLAVIYO_PROFILE_HEADERS = ['Joined', 'City', 'Region', 'Country']
const KLAVIYO_PROFILE_KEYS = ['created', 'city', 'region', 'country']

/** "klaviyo.marketing" */
export function KlaviyoProfilesSource(props: SourceViewProps) {
  const { kind, title, source, data, shape } = props
  if (kind === 'metric') return <NoFigureMetricView title={title} source={source} />
  if (!isRecord(data) || !Array.isArray(data.profiles)) return <UnreadPayloadView {...props} />
  return <KlaviyoProfilesTableView {...{ title, data, shape }} />
}

type KlaviyoProfilesTableViewProps = Pick<SourceViewProps, 'title' | 'data' | 'shape'>

function KlaviyoProfilesTableView({ title, data, shape }: KlaviyoProfilesTableViewProps) {
  const table = useMemo(() => profilesTable(data), [data])
  return <SimpleTableCard title={title} table={table} shape={shape} emptyLabel="No profiles" />
}

/**
 * The `||` on the place cells replaces an empty string as well as null with the empty mark.
 */
function profilesTable(data: unknown): TextTable {
  const profiles = recordsOf(isRecord(data) ? data.profiles : null)
  return {
    headers: KLAVIYO_PROFILE_HEADERS,
    keys: KLAVIYO_PROFILE_KEYS,
    rows: profiles.map(({ created, city, region, country }) => [
      klaviyoJoinedDay(created),
      ...[city, region, country].map((place) => textOrNull(place) || EMPTY_TEXT),
    ]),
  }
}

/**
 * Text that does not parse as a date gets the empty mark. Otherwise the first ten characters are
 * kept as written, so "2026-03-01T23:30:00Z" gives 2026-03-01 with no shift to the reader's time
 * zone.
 */
function klaviyoJoinedDay(created: unknown): string {
  const text = textOrNull(created) ?? ''
  return Number.isNaN(Date.parse(text)) ? EMPTY_TEXT : text.slice(0, 10)
}
