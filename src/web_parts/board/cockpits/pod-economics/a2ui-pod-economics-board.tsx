/*
 * Parses an untyped payload and picks what to show for it. A ready one gets the cockpit, one that
 * can't be read gets its reason and a form to link a different sheet, and the rest get a one-line
 * note.
 */
import { useMemo } from 'react'
import { POD_ECONOMICS_SHEET_COPY } from '../../leadership/pod-economics/pod-economics-sheet-copy'
import { SheetLinkForm } from '../../leadership/sheet-link/sheet-link-form'
import { PodEconomicsCockpit } from './pod-economics-cockpit'
import { POD_ECONOMICS_BOARD_NOTES } from './pod-economics-copy'
import { parsePodEconomicsCockpitPayload } from './read-pod-economics-payload'

interface A2uiPodEconomicsBoardProps {
  readonly title?: string | undefined
  readonly data: unknown
}

export function A2uiPodEconomicsBoard({ title, data }: A2uiPodEconomicsBoardProps) {
  // A render with the same data, for a new title say, doesn't parse again and hands down the same
  // view object.
  const payload = useMemo(() => parsePodEconomicsCockpitPayload(data), [data])
  if (payload?.state === 'ready') return <PodEconomicsCockpit view={payload.view} title={title} />
  if (payload?.state === 'cannot_read') {
    return (
      <div className="grid gap-3">
        <p role="status">{`${POD_ECONOMICS_SHEET_COPY.cannotRead} ${payload.reason}`}</p>
        <SheetLinkForm variant="different" drawn={data} />
      </div>
    )
  }
  const note = payload ? POD_ECONOMICS_BOARD_NOTES.notAvailable : POD_ECONOMICS_BOARD_NOTES.unreadable
  return <p className="text-secondary">{note}</p>
}
