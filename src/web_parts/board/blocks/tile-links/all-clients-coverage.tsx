import type { ReactNode } from 'react'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { CardColumn } from '../../charts/card/card-column'
import type { A2uiBoundSource } from '../../contract/bound-answer'
import {
  a2uiAllClientsCaption,
  a2uiAllClientsCoverage,
  a2uiNotConnectedLine,
  type ClientCoverage,
} from './client-coverage'

/**
 * The card, with a note under it when its figures cover only some of the clients. Under a compact figure, the rest of the
 * note is in a tooltip.
 */
export function withA2uiAllClientsCoverage(
  card: ReactNode,
  entry: A2uiBoundSource | undefined,
  isCompact = false,
): ReactNode {
  const coverage = entry?.ok ? a2uiAllClientsCoverage(entry.data) : null
  if (!coverage) return card
  const note = isCompact ? <CompactNote coverage={coverage} /> : <A2uiAllClientsCoverageNote coverage={coverage} />
  return <CardColumn below={note}>{card}</CardColumn>
}

function A2uiAllClientsCoverageNote({ coverage }: { readonly coverage: ClientCoverage }) {
  return (
    <div className="mt-1 grid px-1 text-muted type-caption">
      {linesOf(coverage).map((line) => (
        <p key={line}>{line}</p>
      ))}
    </div>
  )
}

function CompactNote({ coverage }: { readonly coverage: ClientCoverage }) {
  return (
    <Tooltip label={linesOf(coverage).join('\n')} tapToOpen>
      <p
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip is for those who use the keyboard, too.
        tabIndex={0}
        className="mt-1 w-fit rounded-tick text-muted type-caption"
      >
        {coverage.covered} of {coverage.total} clients
      </p>
    </Tooltip>
  )
}

function linesOf(coverage: ClientCoverage): readonly string[] {
  return [a2uiAllClientsCaption(coverage), coverage.partial, a2uiNotConnectedLine(coverage)].flatMap(
    (line) => line || [],
  )
}
