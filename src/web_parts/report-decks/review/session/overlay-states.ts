import {
  Ban,
  Check,
  CircleAlert,
  Lock,
  type LucideIcon,
  Minus,
  PencilLine,
  ShieldCheck,
  TriangleAlert,
} from 'lucide-react'
import { boundToken, type ReviewProposal, type RowDisposition } from './review-proposal'

export type OverlayState = keyof typeof OVERLAY_STATE_LABELS
export type OverlayTone = 'success' | 'warning' | 'destructive' | 'muted'

const OVERLAY_STATE_LABELS = {
  'pre-accepted': 'filled by a field',
  'pre-accepted-verified': 'filled by a field, figure checked',
  'needs-review': 'needs your decision',
  conflict: 'same text as another spot, but another field',
  locked: 'can’t be filled',
  'human-input': 'written by a person',
  literal: 'fixed text',
  dismissed: 'not a spot',
  bound: 'bound in the deck',
  drift: 'its field is missing in the deck',
}

interface OverlayStateMeta {
  readonly label: string
  readonly icon: LucideIcon
  readonly tone: OverlayTone
  /** Nothing fills it: a dashed border without a fill. */
  readonly isQuiet?: true
}

/** How a box on a slide shows its state. Icon or label tell states of one tone apart. */
export const OVERLAY_STATE_META: Readonly<Record<OverlayState, OverlayStateMeta>> = {
  'pre-accepted': metaOf('pre-accepted', Check, 'success'),
  'pre-accepted-verified': metaOf('pre-accepted-verified', ShieldCheck, 'success'),
  'needs-review': metaOf('needs-review', CircleAlert, 'warning'),
  conflict: metaOf('conflict', TriangleAlert, 'destructive'),
  locked: metaOf('locked', Lock, 'muted'),
  'human-input': metaOf('human-input', PencilLine, 'success'),
  literal: { ...metaOf('literal', Minus, 'muted'), isQuiet: true },
  dismissed: { ...metaOf('dismissed', Ban, 'muted'), isQuiet: true },
  bound: metaOf('bound', Check, 'success'),
  drift: metaOf('drift', TriangleAlert, 'warning'),
}

const ATTENTION_STATES: ReadonlySet<OverlayState> = new Set(['needs-review', 'conflict', 'drift'])

export function isAttentionState(state: OverlayState): boolean {
  return ATTENTION_STATES.has(state)
}

interface SpotSituation {
  readonly proposal: ReviewProposal
  readonly disposition: RowDisposition
  readonly isLocked?: boolean
  /** It collides with another spot (`conflictingSpots`). */
  readonly isInConflict?: boolean
  /** The printed figure is the one that the workspace's data give. */
  readonly isVerified?: boolean
  /** Only for a binding that was written into the deck before. */
  readonly isMarkerInDeck?: boolean
}

export function overlayStateOf(situation: SpotSituation): OverlayState {
  const { proposal, disposition, isLocked, isInConflict, isVerified, isMarkerInDeck } = situation
  switch (disposition.kind) {
    case 'human_input':
      return 'human-input'
    case 'literal':
      return 'literal'
    case 'dismiss':
      return 'dismissed'
    case 'accept':
    case 'rebind':
    case 'bind_all':
      if (isInConflict) return 'conflict'
      return isVerified ? 'pre-accepted-verified' : 'pre-accepted'
    case 'unresolved':
      if (isLocked) return 'locked'
      if (isMarkerInDeck !== undefined) return isMarkerInDeck ? 'bound' : 'drift'
      if (!isPreAccepted(proposal)) return 'needs-review'
      if (isInConflict) return 'conflict'
      return isVerified ? 'pre-accepted-verified' : 'pre-accepted'
  }
}

interface DecidedSpot {
  readonly id: string
  readonly proposal: ReviewProposal
  readonly disposition: RowDisposition
}

/** Of spots that read the same text, those that different fields are to fill. */
export function conflictingSpots(spots: readonly DecidedSpot[]): ReadonlySet<string> {
  const filled = spots.filter(
    ({ proposal, disposition: { kind } }) =>
      kind === 'accept' ||
      kind === 'rebind' ||
      kind === 'bind_all' ||
      (kind === 'unresolved' && isPreAccepted(proposal)),
  )
  const tokens = new Set(filled.map(({ proposal, disposition }) => boundToken(proposal, disposition)))
  return new Set(tokens.size > 1 ? filled.map(({ id }) => id) : [])
}

/** A sure match is taken without a question. */
function isPreAccepted({ token, status }: ReviewProposal): boolean {
  return token !== null && status === 'matched'
}

function metaOf(state: OverlayState, icon: LucideIcon, tone: OverlayTone): OverlayStateMeta {
  return { label: OVERLAY_STATE_LABELS[state], icon, tone }
}
