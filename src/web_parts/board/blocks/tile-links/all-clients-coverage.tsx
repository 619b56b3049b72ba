import type { ReactNode } from 'react'
import type { A2uiBoundSource } from '../../contract/bound-answer'
import {
  a2uiAllClientsCaption,
  a2uiAllClientsCoverage,
  a2uiNotConnectedLine,
  type ClientCoverage,
} from './client-coverage'

/** The card, with a note under it when its figures cover only some of the clients. */
export function withA2uiAllClientsCoverage(card: ReactNode, entry: A2uiBoundSource | undefined): ReactNode {
  const coverage = entry?.ok ? a2uiAllClientsCoverage(entry.data) : null
  if (!coverage) return card
  return (
    <div className="flex h-full min-w-0 flex-col gap-1">
      <div className="grid min-w-0 grow grid-cols-[minmax(0,1fr)]">{card}</div>
      <A2uiAllClientsCoverageNote coverage={coverage} />
    </div>
  )
}

function A2uiAllClientsCoverageNote({ coverage }: { readonly coverage: ClientCoverage }) {
  const lines = [a2uiAllClientsCaption(coverage), coverage.partial, a2uiNotConnectedLine(coverage)]
  return (
    <div className="grid px-1 text-muted type-caption">{lines.map((line) => line && <p key={line}>{line}</p>)}</div>
  )
}
