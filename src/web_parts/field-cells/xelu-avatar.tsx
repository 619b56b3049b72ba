/*
 * Draws a person or an agent as initials on a tone derived from the name, with a picture laid over
 * them when there is one. The initials are there from the start, so a slow or broken picture
 * leaves no empty face.
 */
import { useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { AGENT_FACE_SHAPE } from '../../renderer/shared/faces/agent-face'
import { avatarToneClass } from '../../renderer/shared/faces/avatar-tone-class'
import { INITIALS_CLASS } from '../../renderer/shared/faces/face-sizes'
import { nameInitials } from '../../renderer/shared/faces/name-initials'
import { usePersonPhoto } from '../../renderer/shared/faces/person-photo'
import { smallAgentAvatarImgProps } from '../kit/faces/agent-avatars'

type XeluAvatarProps = {
  readonly name: string
  readonly imageUrl?: string | null
  /** The person whose own photo comes before `imageUrl`. */
  readonly userId?: string | null
  /** Agents are square. */
  readonly agent?: boolean
  /**
   * Replaces the default as a whole, so it must set the text size of the initials as well as the
   * box.
   */
  readonly sizeClassName?: string
}

/** A face. It is hidden from screen readers: put the name beside it. */
export function XeluAvatar(props: XeluAvatarProps) {
  const { name, imageUrl, userId = null, agent = false, sizeClassName = 'size-6 text-[0.625rem]' } = props
  const photo = usePersonPhoto(userId)
  // `??` passes over null and undefined only: an empty photo text would win and leave the
  // initials.
  const url = photo ?? imageUrl
  return (
    <span
      aria-hidden
      data-initials={nameInitials(name)}
      className={cx(
        INITIALS_CLASS,
        'relative overflow-hidden before:content-[attr(data-initials)]',
        sizeClassName,
        agent ? AGENT_FACE_SHAPE : 'rounded-full',
        avatarToneClass(name),
      )}
    >
      {url && <AvatarPicture key={url} url={url} />}
    </span>
  )
}

/** Over the initials, once it has loaded. */
function AvatarPicture({ url }: { readonly url: string }) {
  // The parent keys the picture by its url, so a new url starts at 'loading' and an earlier error
  // doesn't stick.
  const [state, setState] = useState<'loading' | 'loaded' | 'errored'>('loading')
  if (state === 'errored') return null
  return (
    <img
      {...smallAgentAvatarImgProps(url)}
      alt=""
      decoding="async"
      draggable={false}
      onLoad={() => setState('loaded')}
      onError={() => setState('errored')}
      className={cx('absolute inset-0 size-full object-cover', state === 'loading' && 'opacity-0')}
    />
  )
}
