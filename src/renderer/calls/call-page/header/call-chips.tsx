/*
 * Draws the small items in a call's header: its client, the grade from a scorecard and the link to
 * the recording in Fathom. The two chips share `CHIP_CLASS`, while the link is an icon button.
 * They hold no state and draw from their props.
 */
import type { CallDetail, ScorecardLink } from '../../../../bridge/calls/call-record'
import { buttonClass } from '../../../shared/controls/button-class'
import { cx } from '../../../shared/cx'
import { clientDotClass } from '../../../shared/faces/client-dot-class'
import { CallIcon } from '../../../shared/icons/call-icon'
import { GradeSquare } from '../../analyzer/grade-square'
import { CLIENT_SUGGESTED } from './call-client-badge'
import type { ShownClient } from './use-client-choice'

const CHIPS_COPY = {
  internalPill: 'Internal',
  clientPill: 'Client',
  grade: 'Grade',
  openInFathom: 'Open in Fathom',
  openInFathomTitle: 'Opens the recording in Fathom',
  openInFathomSignInTitle: 'Opens the recording in Fathom, where you sign in first',
}

/**
 * Names the link for screen readers, as the visible chip shows either the grade or the board, not
 * both. Grade B on a board called Sales gives "Grade B on the scorecard Sales"; without a grade it
 * is "Scorecard Sales".
 */
const scorecardLinkLabel = ({ boardName, grade }: ScorecardLink) =>
  grade ? `Grade ${grade} on the scorecard ${boardName}` : `Scorecard ${boardName}`

const CHIP_CLASS =
  'inline-flex min-h-6 max-w-48 items-center gap-1.5 rounded-full border border-border px-2 type-caption text-secondary'

/** The call's client. */
export function CallClientChip({ id, name, source }: ShownClient) {
  // The dot follows the id and the text follows the name. With an id but no name the chip reads
  // "Client" beside that client's dot; with neither it reads "Internal" beside a muted one.
  return (
    <span className={CHIP_CLASS}>
      <span aria-hidden className={cx('size-2 shrink-0 rounded-full', id ? clientDotClass(id) : 'bg-muted')} />
      <span dir="auto" data-tip-cut className="truncate">
        {name ?? (id ? CHIPS_COPY.clientPill : CHIPS_COPY.internalPill)}
      </span>
      {source === 'proposed' && <span className="text-muted">{CLIENT_SUGGESTED}</span>}
    </span>
  )
}

/** The grade that a scorecard gave the call. */
export function ScorecardChip({ link }: { readonly link: ScorecardLink }) {
  const { href, boardName, grade } = link
  return (
    <a
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      aria-label={scorecardLinkLabel(link)}
      data-tip={boardName}
      className={cx(CHIP_CLASS, 'hover:bg-hover hover:text-primary any-pointer-coarse:min-h-11')}
    >
      {grade ? (
        <>
          {CHIPS_COPY.grade} <GradeSquare small grade={grade} />
        </>
      ) : (
        <span dir="auto" className="truncate">
          {boardName}
        </span>
      )}
    </a>
  )
}

/** A link to the call in the external recorder that stores its recording. */
export function OpenInFathomLink({ call }: { readonly call: CallDetail }) {
  if (!call.shareUrl) return null
  // Changes only the tip and the description. The address and the label stay the same whether or
  // not a sign-in comes first.
  const needsSignIn = call.recordingSharedWith === 'all_teams'
  const title = needsSignIn ? CHIPS_COPY.openInFathomSignInTitle : CHIPS_COPY.openInFathomTitle
  return (
    <a
      href={call.shareUrl}
      target="_blank"
      rel="noopener noreferrer"
      aria-label={CHIPS_COPY.openInFathom}
      aria-description={title}
      data-tip={title}
      className={buttonClass('quiet', 'icon')}
    >
      <CallIcon name="externalLink" className="size-4" />
    </a>
  )
}
