/*
 * Draws a caption about a number of clients, cut short when space is tight, with an info button
 * when some are hidden. A null, absent or empty note leaves the button out. The note is the
 * button's spoken label as well as its tooltip, which also opens on a tap.
 */
import { Info } from 'lucide-react'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { Tooltip } from '../../../kit/overlays/tooltip'

type ClientCountLineProps = {
  readonly headline: string
  /** How many clients the viewer may not see. */
  readonly hiddenNote?: string | null | undefined
}

/** What a number of clients counts. */
export function ClientCountLine({ headline, hiddenNote }: ClientCountLineProps) {
  return (
    <span className="flex min-w-0 items-center gap-1 text-secondary type-caption">
      <span data-tip-cut className="truncate">
        {headline}
      </span>
      {hiddenNote && (
        <Tooltip label={hiddenNote} tapToOpen describesTrigger={false}>
          <button type="button" aria-label={hiddenNote} className="grid size-6 shrink-0 place-items-center">
            <StripIcon icon={Info} size={14} />
          </button>
        </Tooltip>
      )}
    </span>
  )
}
