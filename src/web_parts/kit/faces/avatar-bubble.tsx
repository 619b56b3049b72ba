import { TONE_CLASS } from '../../../renderer/shared/controls/tone-class'
import { cx } from '../../../renderer/shared/cx'
import { PersonPhoto } from '../../../renderer/shared/faces/person-photo'
import { smallAgentAvatarImgProps } from './agent-avatars'

const SIZES = {
  sm: 'size-5 text-[9px]',
  md: 'size-6 text-[10px]',
  lg: 'size-6.5 text-[11px]',
  xl: 'size-9 text-[15px]',
}

/** The same pairs as the app's own faces, so that a person has one colour on every screen. */
const SOFT_AVATAR_PALETTE = {
  amber: TONE_CLASS.amber,
  blue: TONE_CLASS.slate,
  green: TONE_CLASS.green,
  rose: TONE_CLASS.terra,
  violet: TONE_CLASS.olive,
  zinc: TONE_CLASS.gray,
}
export type AvatarTone = keyof typeof SOFT_AVATAR_PALETTE

const VIVID_AVATAR_PALETTE: Readonly<Record<AvatarTone, string>> = {
  amber: 'bg-(--t-amber) text-on-dark',
  blue: 'bg-(--t-blue) text-on-dark',
  green: 'bg-(--t-green) text-on-dark',
  rose: 'bg-(--t-pink) text-on-dark',
  violet: 'bg-(--t-purple) text-on-dark',
  zinc: 'bg-(--t-gray) text-on-dark',
}

const MONO = 'bg-dark text-on-dark has-[img]:border has-[img]:border-divider has-[img]:bg-subtle'

interface AvatarBubbleProps {
  /** Shown without a picture: usually `nameInitials`. */
  readonly label: string
  /** Usually `paletteFor` of the person's id. */
  readonly tone: AvatarTone
  readonly imageUrl?: string | null
  readonly size?: keyof typeof SIZES
  readonly zIndex?: number
  readonly shape?: 'circle' | 'square'
  readonly vivid?: boolean
  /** A dark tile without a tone. */
  readonly mono?: boolean
}

/** A person's or an agent's face. It is hidden from screen readers: put the name beside it. */
export function AvatarBubble({ label, tone, imageUrl, size = 'sm', zIndex, shape, vivid, mono }: AvatarBubbleProps) {
  const palette = vivid ? VIVID_AVATAR_PALETTE : SOFT_AVATAR_PALETTE
  return (
    <span
      aria-hidden
      style={{ zIndex }}
      className={cx(
        'relative inline-flex shrink-0 select-none items-center justify-center font-semibold leading-none has-[img]:overflow-hidden',
        SIZES[size],
        shape === 'square' ? 'rounded-control' : 'rounded-full',
        mono ? MONO : cx('border border-surface ring-1 ring-primary/10', palette[tone]),
      )}
    >
      <PersonPhoto picture={imageUrl && smallAgentAvatarImgProps(imageUrl).src} fallback={label} shape="" />
    </span>
  )
}
