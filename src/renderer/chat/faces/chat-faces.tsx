/*
 * Draws the faces of a chat's members, singly or as an overlapping stack. Rows go into
 * `FaceStack`, which hands each to `MemberFace`, and that picks an agent's face or a person's by
 * `kind`. A listed thread is first turned into such rows by `threadFaceRows`, while other callers
 * pass rows that they built themselves. The lead's face is resolved through `useAgentFace` in both
 * `ChatFace` and `ThreadFaces`, so the two agree on it.
 */
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { cx } from '../../shared/cx'
import { AGENT_FACE_SHAPE, AgentFace } from '../../shared/faces/agent-face'
import { useAgentFace } from '../../shared/faces/agent-faces-provider'
import type { AgentWho, Face } from '../../shared/faces/face-of'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from '../../shared/faces/face-sizes'
import { PersonMark } from '../../shared/faces/person-mark'
import { usePersonPhoto } from '../../shared/faces/person-photo'

export const CHAT_ROW_FACE = 38
/** The most faces in a row of the column, the "+2" mark included. */
const ROW_FACES = 3

/**
 * Pixels. The "+2" mark also looks its class up in `FACE_SIZES` by these numbers, so each must be
 * a size that exists there.
 */
const SIZES = { sm: 20, md: 32, lg: 52 } as const
const OVERLAPS = { sm: '-space-x-1', md: '-space-x-2', lg: '-space-x-3' }
const RINGS = { surface: 'ring-elevated', page: 'ring-page' }

/** A member of a chat, or the sender of a message. Equal keys mean the same one. */
export type MemberRow = {
  /**
   * Also the React key in a stack, so it must be unique among the rows.
   */
  readonly key: string
  readonly name: string
  readonly kind: 'you' | 'agent' | 'person'
  readonly userId?: string
  /** An agent's. People's photos come from the account. */
  readonly picture?: string | null
}

export function MemberFace({ row, size }: { readonly row: MemberRow; readonly size: keyof typeof SIZES }) {
  return row.kind === 'agent' ? (
    <AgentFace face={{ name: row.name, picture: row.picture ?? null }} size={SIZES[size]} />
  ) : (
    <PersonFace userId={row.userId} name={row.name} size={SIZES[size]} />
  )
}

/**
 * A component of its own because the photo comes from a hook: `MemberFace` can then choose between
 * agent and person without calling a hook in only one branch.
 */
export function PersonFace({ userId, name, size }: { userId?: string; name: string; size: FaceSize }) {
  return <PersonMark name={name} picture={usePersonPhoto(userId ?? null)} size={size} ring={false} />
}

type FaceStackProps = {
  readonly rows: readonly MemberRow[]
  readonly size: keyof typeof SIZES
  /** The background, whose colour keeps the faces apart. */
  readonly on?: keyof typeof RINGS
  readonly max?: number
}

/**
 * The mark comes on top of `max`: six rows with a `max` of 4 give four faces and "+2". The whole
 * stack is hidden from screen readers, so whoever uses it has to name the members in words.
 */
export function FaceStack({ rows, size, on = 'surface', max = 4 }: FaceStackProps) {
  const ring = cx('relative flex shrink-0 ring-[1.5px]', RINGS[on])
  return (
    <span aria-hidden className={cx('flex', OVERLAPS[size])}>
      {rows.slice(0, max).map((row) => (
        <span key={row.key} className={cx(ring, row.kind === 'agent' ? AGENT_FACE_SHAPE : 'rounded-full')}>
          <MemberFace row={row} size={size} />
        </span>
      ))}
      {rows.length > max && (
        <span className={cx(ring, 'rounded-full')}>
          <span className={cx(INITIALS_CLASS, FACE_SIZES[SIZES[size]], 'tone-gray rounded-full')}>
            +{rows.length - max}
          </span>
        </span>
      )}
    </span>
  )
}

/** The lead agent's face, for an open chat or a listed thread. */
export function ChatFace({ chat, size }: { readonly chat: AgentWho | ChatThreadRow; readonly size: FaceSize }) {
  // Only a listed thread has the key `agentPicture`, which is how the two shapes are told apart.
  // The choice is made inside the argument, so the hook runs once either way.
  return <AgentFace face={useAgentFace('agentPicture' in chat ? threadWho(chat) : chat)} size={size} />
}

/** The lead alone, or everybody in a stack. */
export function ThreadFaces({ thread }: { readonly thread: ChatThreadRow }) {
  const lead = useAgentFace(threadWho(thread))
  const rows = threadFaceRows(lead, thread)
  if (rows.length === 1) return <AgentFace face={lead} size={CHAT_ROW_FACE} />
  // The mark takes a place of its own: three rows show three faces, but four show two faces and
  // "+2".
  return <FaceStack rows={rows} size="sm" on="page" max={rows.length > ROW_FACES ? ROW_FACES - 1 : ROW_FACES} />
}

/** Its row or tab says "unread" in words. */
export function UnreadDot({ className }: { readonly className?: string }) {
  return <span aria-hidden className={cx('size-2 shrink-0 rounded-full bg-destructive', className)} />
}

function threadWho({ agentId, agentName, agentPicture }: ChatThreadRow): AgentWho {
  return { agentId, agentName, picture: agentPicture }
}

/**
 * The prefixes keep an agent and a person with the same id apart. The lead is in the result even
 * when both lists are absent, so a length of 1 means the lead is alone.
 */
function threadFaceRows(lead: Face, { otherAgents = [], people = [] }: ChatThreadRow): MemberRow[] {
  return [
    { key: 'agent', kind: 'agent', ...lead },
    ...otherAgents.map(({ id, name, picture }): MemberRow => ({ key: `agent:${id}`, kind: 'agent', name, picture })),
    ...people.map(({ userId, name }): MemberRow => ({ key: `user:${userId}`, kind: 'person', name, userId })),
  ]
}
