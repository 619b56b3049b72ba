/*
 * Holds two notes about where the board's figures come from. The banner appears only for sample
 * figures and offers the form for linking a sheet; the note on sources is drawn whatever the
 * source, with texts worked out from the sheet's totals.
 */
import { Info } from 'lucide-react'
import { makeIcon } from '../../../kit/icons/make-icon'
import { podEconomicsSourcesNote } from '../../leadership/pod-economics/sources-note'
import { SheetLinkForm } from '../../leadership/sheet-link/sheet-link-form'
import { POD_ECONOMICS_FIXTURE_COPY } from './pod-economics-copy'
import type { PodEconomicsView } from './pod-economics-view'

const InfoIcon = makeIcon(Info)

interface FixtureBannerProps {
  readonly dataSource: PodEconomicsView['dataSource']
  /** What the board draws now, which tells the form when its sheet was read. */
  readonly drawn: unknown
}

/** Says that the figures are a sample. */
export function FixtureBanner({ dataSource, drawn }: FixtureBannerProps) {
  // Any other source draws nothing, so the form inside is unmounted once the figures stop being a
  // sample, and whatever state it held goes with it.
  if (dataSource !== 'fixture') return null
  return (
    <div className="grid gap-3 rounded-card border border-border bg-subtle p-4">
      <p role="status">
        <strong>{POD_ECONOMICS_FIXTURE_COPY.title}.</strong> {POD_ECONOMICS_FIXTURE_COPY.body}
      </p>
      <SheetLinkForm variant="first" drawn={drawn} />
    </div>
  )
}

export function SourcesNote({ sheetTotals }: { readonly sheetTotals: PodEconomicsView['sheetTotals'] }) {
  const { headline, lines } = podEconomicsSourcesNote(sheetTotals)
  // Each line is its own key, so the lines have to differ from one another.
  return (
    <div role="note" className="flex gap-3 text-secondary">
      <span className="mt-0.5 shrink-0">
        <InfoIcon size={16} />
      </span>
      <div>
        <strong className="font-semibold">{headline}</strong>
        <ul className="list-disc pl-4">
          {lines.map((line) => (
            <li key={line}>{line}</li>
          ))}
        </ul>
      </div>
    </div>
  )
}
