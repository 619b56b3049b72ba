import { createContext, type ReactNode, useContext, useState } from 'react'
import { cx } from '../cx'

type PeoplePhotos = {
  /** Pictures by user id in lower case. */
  readonly photos: Readonly<Record<string, string>>
  readonly ownId: string
}
export const PeoplePhotosContext = createContext<PeoplePhotos>({ photos: {}, ownId: '' })

export function usePersonPhoto(userId: string | null): string | null {
  const { photos } = useContext(PeoplePhotosContext)
  return (userId && photos[userId.toLowerCase()]) || null
}

export function useOwnPhoto(): string | null {
  return usePersonPhoto(useContext(PeoplePhotosContext).ownId)
}

type Props = {
  readonly picture?: string | null
  readonly fallback: ReactNode
  readonly className?: string
  readonly shape?: string
}

/** The picture, cropped to its box. If it is missing or fails to load, the fallback shows: usually the initials. */
export function PersonPhoto({ picture, fallback, className = 'size-full', shape = 'rounded-full' }: Props) {
  const [broken, setBroken] = useState<string | null>(null)
  if (!picture || picture === broken) return fallback
  return (
    <img
      src={picture}
      alt=""
      aria-hidden="true"
      decoding="async"
      draggable={false}
      className={cx('shrink-0 object-cover', shape, className)}
      onError={() => setBroken(picture)}
    />
  )
}
