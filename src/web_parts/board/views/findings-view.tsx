import { A2uiPrintUnsupported } from '../charts/card/card-notes'

type FindingsViewProps = {
  readonly title?: string | undefined
  readonly data: unknown
  /** The most findings shown. */
  readonly limit?: number | undefined
}

/** What the agents found. */
// Not built yet.
export function FindingsView({ title = 'Findings' }: FindingsViewProps) {
  return <A2uiPrintUnsupported title={title} />
}
