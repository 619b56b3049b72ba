import { AtSign, Bell } from 'lucide-react'
import type { ReactNode } from 'react'
import type { InboxAssignee, InboxAvatars, InboxNoticeKind } from '../../../bridge/inbox/inbox-list'
import { cx } from '../../shared/cx'
import { AGENT_FACE_SHAPE, AgentFace } from '../../shared/faces/agent-face'
import { FACE_SIZES, type FaceSize } from '../../shared/faces/face-sizes'
import { PersonMark } from '../../shared/faces/person-mark'
import { PersonPhoto } from '../../shared/faces/person-photo'
import { StripIcon } from '../../shared/icons/strip-icon'
import { INBOX_COPY } from '../inbox-copy'

/** The person that a row shows as its assignee. */
export type Who = { readonly name: string; readonly photo: string | null }

type FaceProps = { readonly name: string; readonly src?: string | null }

export const avatarOf = (avatars: InboxAvatars, key: string | null) => (key !== null && avatars[key]) || null

/** Where the server names no assignee at all, it is the person whose inbox this is. */
export function whoOf(assignee: InboxAssignee | null | undefined, avatars: InboxAvatars, personName: string) {
  if (assignee === undefined) return { name: personName, photo: null }
  return assignee && { name: assignee.name, photo: avatarOf(avatars, assignee.avatarKey) }
}

export function InboxAgentFace({ name, src, size = 24 }: FaceProps & { readonly size?: FaceSize }) {
  const initials = <AgentFace face={{ name, picture: null }} size={size} />
  return (
    <span data-agent-face="" className="flex shrink-0">
      <PersonPhoto picture={src} fallback={initials} shape={AGENT_FACE_SHAPE} className={FACE_SIZES[size]} />
    </span>
  )
}

export function PersonFace({ name, src }: FaceProps) {
  return <PersonMark name={name} picture={src} size={22} ring={false} />
}

/** The larger face of somebody who wrote a message. */
export function InboxAvatar({ name, src }: FaceProps) {
  return <PersonMark name={name} picture={src} size={32} ring={false} />
}

export function InboxNoticeTile({ kind }: { readonly kind: InboxNoticeKind }) {
  return (
    <span className="grid size-6 shrink-0 place-items-center rounded-control bg-selected text-secondary">
      <StripIcon icon={kind === 'mention' ? AtSign : Bell} size={14} />
    </span>
  )
}

type RowFaceProps = { readonly title: string; readonly onOpen?: () => void; readonly children: ReactNode }

/** A face with a tooltip. It lies above the row's pressable area, so it has to open the row itself. */
export function RowFace({ title, onOpen, children }: RowFaceProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the row's title is its button.
    <span
      data-tip={title}
      data-row-open={onOpen && ''}
      onClick={onOpen}
      className={cx('flex shrink-0', onOpen && 'relative z-1')}
    >
      {children}
    </span>
  )
}

/** Keeps its room without an assignee, so that the columns line up. A narrow page gives that room to the titles. */
export function AssigneeFace({ who, onOpen }: { readonly who: Who | null; readonly onOpen?: () => void }) {
  const label = `${INBOX_COPY.assignee}: ${who?.name}`
  return (
    <span className="w-5.5 shrink-0 @max-2xl:sr-only">
      {who && (
        <RowFace title={label} onOpen={onOpen}>
          <PersonFace name={who.name} src={who.photo} />
          <span className="sr-only">{label}</span>
        </RowFace>
      )}
    </span>
  )
}
