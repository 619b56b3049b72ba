import type { ReactNode } from 'react'
import type { CallTagSummary } from '../../../bridge/calls/call-fields'
import { Pill } from '../../shared/controls/pill'
import { TONE_CLASS, type Tone } from '../../shared/controls/tone-class'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { type CallTagState, isTaggedByVemra } from './call-tag-state'

export const CALL_TAG_COPY = {
  menuLabel: 'Tag',
  none: 'No tag',
  manage: 'Manage tags',
  taggedByVemra: 'Tagged by Vemra',
}

const TAG_TONES: readonly Tone[] = ['blue', 'olive', 'purple', 'orange', 'leaf', 'pink', 'slate', 'brown']

/** A call's tag for a person who can't change it. */
export function CallTagReadOnly({ state }: { readonly state: CallTagState }) {
  if (!state.tag) return null
  return <CallTagPill tag={state.tag}>{isTaggedByVemra(state) && <TaggedByVemraMark named />}</CallTagPill>
}

/** `children` stand before the name. */
export function CallTagPill({ tag, children }: { readonly tag: CallTagSummary | null; readonly children?: ReactNode }) {
  return (
    <Pill tone={callTagTone(tag)}>
      {children}
      <span dir="auto" data-tip-cut className="truncate">
        {tag?.name ?? CALL_TAG_COPY.none}
      </span>
    </Pill>
  )
}

/** Unnamed inside a button, whose own name says who set the tag. */
export function TaggedByVemraMark({ named = false }: { readonly named?: boolean }) {
  const icon = <CallIcon name="sparkle" className="size-3 shrink-0" />
  if (!named) return icon
  return (
    <span role="img" aria-label={CALL_TAG_COPY.taggedByVemra} data-tip={CALL_TAG_COPY.taggedByVemra}>
      {icon}
    </span>
  )
}

/** The classes of a button that looks like the tag's pill. */
export const callTagPillClass = (tag: CallTagSummary | null) =>
  cx(
    'inline-flex min-h-6 max-w-full items-center gap-1 rounded-full px-2 type-caption hover:inset-ring hover:inset-ring-current/40 any-pointer-coarse:min-h-11',
    tag ? TONE_CLASS[callTagTone(tag)] : 'text-muted',
  )

/** A tag has the same colour on every screen, also after it was renamed. */
function callTagTone(tag: CallTagSummary | null): Tone {
  if (!tag) return 'default'
  const sum = [...tag.id].reduce((total, character) => total + character.charCodeAt(0), 0)
  return TAG_TONES[sum % TAG_TONES.length] ?? 'default'
}
