/*
 * Renders the two messages about a brief's save state: a caption with its progress or the age of
 * the last edit, and an alert with the reason why a text isn't saved. Both are worked out anew
 * from the props at each render.
 */
import { Pencil } from 'lucide-react'
import { BRIEF_MAX_LENGTH } from '../../../bridge/tasks/brief'
import { relativeAge } from '../../editor/document/saved-indicator'
import { makeIcon } from '../../kit/icons/make-icon'
import { useMinuteClock } from '../../kit/use-minute-clock'
import { BRIEF_COPY } from '../brief-copy'

const PencilIcon = makeIcon(Pencil)

type MetaProps = { readonly lastEditedISO: string | null; readonly saving: boolean; readonly isDirty: boolean }

export function BriefMetaIndicator(props: MetaProps) {
  useMinuteClock()
  const { lastEditedISO } = props
  const fullTime =
    lastEditedISO && new Date(lastEditedISO).toLocaleString(undefined, { dateStyle: 'full', timeStyle: 'short' })
  return (
    <p data-tip={fullTime} className="flex items-center gap-1.5 text-muted tabular-nums type-caption">
      <PencilIcon size={12} />
      {editedLabel(props)}
    </p>
  )
}

function editedLabel({ lastEditedISO, saving, isDirty }: MetaProps): string {
  // A text on its way to the server is still dirty until the answer comes, so `saving` has to be
  // asked first.
  if (saving) return BRIEF_COPY.saving
  if (isDirty) return BRIEF_COPY.unsaved
  return lastEditedISO ? BRIEF_COPY.edited(relativeAge(lastEditedISO)) : BRIEF_COPY.neverSaved
}

type MessageProps = { readonly content: string; readonly error: string | null; readonly suppressError?: boolean }

/** Why the text isn't saved, if there is a reason. */
export function BriefSaveMessage({ content, error, suppressError = false }: MessageProps) {
  const excess = content.length - BRIEF_MAX_LENGTH
  // The cap outranks a failure, and `suppressError` doesn't hide it. A text of exactly the cap has
  // an excess of 0 and passes.
  const message = excess > 0 ? BRIEF_COPY.overCap(excess) : !suppressError && error
  if (!message) return null
  return (
    <p role="alert" className="mt-3 text-destructive type-caption">
      {message}
    </p>
  )
}
