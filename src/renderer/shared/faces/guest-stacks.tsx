/*
 * Shows the first few guests as a row of small avatars, with one sentence for screen readers in
 * place of the separate marks. Both exported stacks cut the list to `max` and build that sentence
 * from the uncut names, then hand both to the same inner component. Only one of them adds a
 * visible count of the guests left out.
 */
import type { ReactNode } from 'react'
import { TONE_CLASS } from '../controls/tone-class'
import { cx } from '../cx'
import { FACE_SIZES, type FaceSize, INITIALS_CLASS } from './face-sizes'
import { guestsSpoken } from './guests-spoken'
import { FACE_RING, PersonMark } from './person-mark'

export type Guest = { readonly name?: string | null; readonly picture?: string | null }

const SIZES = { sm: 24 } as const

type GuestInitialsProps = {
  readonly guests: readonly Guest[]
  readonly max?: number
  readonly size?: keyof typeof SIZES
  /** The total number of guests, when it exceeds those listed. */
  readonly total?: number
}

/** The first guests, and how many more there are. */
export function GuestInitials({ guests, max = 3, size = 'sm', total = 0 }: GuestInitialsProps) {
  // The larger number wins, so a `total` left at 0 or below the length of the list has no effect.
  const everyone = Math.max(guests.length, total)
  // Counts everyone without a mark of their own: with 2 guests listed, a total of 5 and a `max` of
  // 3, it is 5 - 2 = 3.
  const hidden = everyone - Math.min(guests.length, max)
  // Guests who aren't listed become undefined names, so that the sentence counts them too. It can
  // give a higher number than the badge, because it also counts a guest who has a mark but no
  // name.
  const names = Array.from({ length: everyone }, (_, at) => guests[at]?.name)
  return (
    <FaceStack guests={guests.slice(0, max)} size={SIZES[size]} spoken={guestsSpoken(names, max)}>
      {hidden > 0 && (
        <span
          aria-hidden="true"
          className={cx(
            INITIALS_CLASS,
            'rounded-full tabular-nums',
            FACE_SIZES[SIZES[size]],
            TONE_CLASS.gray,
            FACE_RING,
          )}
        >
          +{hidden}
        </span>
      )}
    </FaceStack>
  )
}

type PersonStackProps = { readonly guests: readonly Guest[]; readonly size?: FaceSize; readonly max?: number }

/** The first guests without the count, for tight rows. */
export function PersonStack({ guests, size = 22, max = 3 }: PersonStackProps) {
  // Uncut, so that the sentence still tells how many guests are hidden, although nothing visible
  // does.
  const names = guests.map(({ name }) => name)
  return <FaceStack guests={guests.slice(0, max)} size={size} spoken={guestsSpoken(names, max)} />
}

type FaceStackProps = {
  readonly guests: readonly Guest[]
  readonly size: FaceSize
  readonly spoken: string
  readonly children?: ReactNode
}

function FaceStack({ guests, size, spoken, children }: FaceStackProps) {
  // Without a listed guest the count and the sentence disappear as well, even if `total` is above
  // 0.
  if (guests.length === 0) return null
  return (
    <span className="relative inline-flex shrink-0 -space-x-px">
      {guests.map(({ name, picture }, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: guests have no ids, and two can share a name
        <PersonMark key={at} name={name} picture={picture} size={size} />
      ))}
      {children}
      <span className="sr-only">{spoken}</span>
    </span>
  )
}
