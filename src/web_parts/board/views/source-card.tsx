import type { ReactNode } from 'react'
import { CardSourceConnectorsProvider } from '../charts/card/card-sources'
import { SampleDataMark } from '../charts/card/sample-data-mark'
import type { A2uiBoundSource } from '../contract/bound-answer'
import type { RowsFilter } from '../data/datasets/dataset-rows-filter'
import { dataSourceOrigin, sourceConnectorType, uploadedFileOrigin } from '../data/registry/source-registry'
import { DatasetRowsScope } from './datasets/dataset-rows-scope'

type SourceCardProps = {
  readonly source: string
  readonly params: Readonly<Record<string, unknown>> | undefined
  readonly entry: Extract<A2uiBoundSource, { readonly ok: true }>
  readonly title: string
  /** The rows that the card asks for. */
  readonly rows: RowsFilter | undefined
  /** Draws the card over them. */
  readonly children: (data: unknown) => ReactNode
}

/** A card over what a source sent, with the marks that say where it comes from. */
export function SourceCard({ source, params, entry, title, rows, children }: SourceCardProps) {
  const card = (
    <DatasetRowsScope rows={rows} title={title} data={entry.data}>
      {children}
    </DatasetRowsScope>
  )
  return (
    <CardSourceConnectorsProvider
      connector={sourceConnectorType(source)}
      provenanceOf={entry.data}
      account={entry.account}
      fileOrigin={uploadedFileOrigin(source, params)}
    >
      {dataSourceOrigin(source) === 'sample' ? <SampleDataMark>{card}</SampleDataMark> : card}
    </CardSourceConnectorsProvider>
  )
}
