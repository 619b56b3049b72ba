import { ImageOff } from 'lucide-react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Tooltip } from '../../kit/overlays/tooltip'
import { type SlideRect, slideRectStyle } from '../slide-rect'

/** An element that no report can fill. */
export interface NonFillableNote {
  readonly elementId: string
  readonly slideIndex: number
  /** Null when its place on the slide isn't known. */
  readonly boundingBox: SlideRect | null
}

/** What a person has to do about it. */
export type NonFillableRecourse = 'pasted-picture' | 'linked-chart'

const NON_FILLABLE_COPY = {
  note: "This won't update automatically — replace it each report.",
  badgeLabel: 'Manual',
  badgeAriaLabel: 'Manual — pasted image, replaced manually each report',
}
const NON_FILLABLE_LINKED_COPY = {
  note: "This chart is linked to a sheet, so it won't auto-fill here — refresh it at the source.",
  badgeLabel: 'Linked',
  badgeAriaLabel: 'Linked — chart linked to a sheet, refreshed at the source',
}

interface NonFillableNoteLayerProps {
  /** Those of the slide that is shown. */
  readonly notes: readonly NonFillableNote[]
  /** By element. By default, an element is a pasted picture. */
  readonly visualByElementId?: ReadonlyMap<string, NonFillableRecourse>
}

/** A badge on each element that a person has to look after. Those without a known place share the bottom left corner. */
export function NonFillableNoteLayer({ notes, visualByElementId }: NonFillableNoteLayerProps) {
  if (notes.length === 0) return null
  const badgeOf = (note: NonFillableNote) => (
    <NonFillableNoteBadge key={note.elementId} note={note} recourse={visualByElementId?.get(note.elementId)} />
  )
  const unlocated = notes.filter(({ boundingBox }) => boundingBox === null)
  return (
    <div className="pointer-events-none absolute inset-0">
      {notes.filter(({ boundingBox }) => boundingBox !== null).map(badgeOf)}
      {unlocated.length > 0 && (
        <div className="absolute bottom-1 left-1 flex max-w-full flex-wrap gap-1">{unlocated.map(badgeOf)}</div>
      )}
    </div>
  )
}

interface NonFillableNoteBadgeProps {
  readonly note: NonFillableNote
  readonly recourse?: NonFillableRecourse
  /** Off for a badge that stands in a row. */
  readonly positioned?: boolean
}

function NonFillableNoteBadge({ note, recourse, positioned = true }: NonFillableNoteBadgeProps) {
  const copy = recourse === 'linked-chart' ? NON_FILLABLE_LINKED_COPY : NON_FILLABLE_COPY
  const box = positioned ? note.boundingBox : null
  const trigger = (
    <Tooltip label={copy.note} tapToOpen>
      <button
        type="button"
        aria-label={copy.badgeAriaLabel}
        onClick={(event) => event.currentTarget.focus()}
        className={cx(
          'pointer-events-auto grid min-h-11 min-w-11 place-items-center rounded-control',
          box && 'absolute right-1 bottom-1',
        )}
      >
        <span className="flex items-center gap-1 rounded-full bg-paper px-1.5 text-secondary ring-1 ring-edge type-caption">
          <StripIcon icon={ImageOff} size={12} />
          {copy.badgeLabel}
        </span>
      </button>
    </Tooltip>
  )
  if (!box) return trigger
  return (
    <div style={slideRectStyle(box)} className="absolute">
      {trigger}
    </div>
  )
}
