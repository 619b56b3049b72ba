/*
 * Shows an advertisement's picture, or a coloured tile with its headline or code when there is
 * none. The ending of the address decides between `<img>` and `<video>`. When loading fails,
 * `onFail` reaches `useUnfailed`, which then gives `null`, and the tile takes the picture's place.
 * The play badge follows the ad's format and not its address, so it can also stand on a still
 * picture or a tile.
 */
import { Play } from 'lucide-react'
import { useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import type { Ad } from '../records'
import { ANGLE_TONES } from './angle-tones'

/** Some browsers show nothing of a video until it is asked for a moment. */
const FIRST_FRAME = '#t=0.1'
const VIDEO_FILE = /\.(?:mp4|m4v|mov|webm)$/i

type AdPictureProps = {
  readonly url: string
  /** Empty for a picture that only decorates. */
  readonly alt: string
  readonly className?: string
  readonly onFail: () => void
}

/** An advertisement's picture, or a still of its video. */
export function AdPicture({ url, alt, className, onFail }: AdPictureProps) {
  if (isVideoMediaUrl(url)) {
    // An address has room for one fragment, so an old one is cut off first: `clip.mp4#t=5` becomes
    // `clip.mp4#t=0.1`. A query stays in place.
    return (
      <video
        src={`${url.split('#')[0]}${FIRST_FRAME}`}
        muted
        playsInline
        preload="metadata"
        aria-label={alt || undefined}
        aria-hidden={alt === '' || undefined}
        onError={onFail}
        className={className}
      />
    )
  }
  return <img src={url} alt={alt} loading="lazy" decoding="async" onError={onFail} className={className} />
}

function isVideoMediaUrl(url: string): boolean {
  // Looks at the part before the query and the fragment: `clip.MP4?v=2` is a video,
  // `still.jpg?from=clip.mp4` is not.
  return VIDEO_FILE.test(url.split(/[?#]/)[0] ?? '')
}

/** The address, until it has failed. Another one is tried anew. */
export function useUnfailed(url: string | null) {
  // Holds the failed address instead of a flag, so a new `url` shows at once without a reset. Only
  // the latest failure is kept.
  const [failedUrl, setFailedUrl] = useState<string | null>(null)
  return { shownUrl: url === failedUrl ? null : url, fail: () => setFailedUrl(url) }
}

const SIZES = {
  card: { frame: 'aspect-4/3', text: 'type-caption' },
  large: { frame: 'aspect-video', text: 'type-heading' },
} as const

type AdThumbProps = {
  readonly ad: Pick<Ad, 'thumbnailUrl' | 'format' | 'headline' | 'code'>
  readonly size?: keyof typeof SIZES
}

export function AdThumb({ ad, size = 'card' }: AdThumbProps) {
  const { thumbnailUrl, format, headline, code } = ad
  const { shownUrl, fail } = useUnfailed(thumbnailUrl)
  const { frame, text } = SIZES[size]
  return (
    <span className={cx('relative block w-full overflow-clip rounded-control bg-subtle', frame)}>
      {shownUrl ? (
        <AdPicture url={shownUrl} alt="" onFail={fail} className="size-full object-cover" />
      ) : (
        <span className={cx('grid size-full place-items-center p-3 text-center', text, tileToneClass(code))}>
          <span className="line-clamp-3 wrap-anywhere">{headline ?? code}</span>
        </span>
      )}
      {format && (
        <span className="absolute top-1.5 left-1.5 max-w-[80%] truncate rounded-tick bg-slab px-1.5 text-on-slab type-caption">
          {format}
        </span>
      )}
      {format && isVideoFormat(format) && (
        <span className="absolute right-1.5 bottom-1.5 grid size-6 place-items-center rounded-full bg-slab text-on-slab">
          <Play aria-hidden size={12} strokeWidth={1.5} />
        </span>
      )}
    </span>
  )
}

function isVideoFormat(format: string): boolean {
  return /video|reel/i.test(format)
}

/** The ground of an advertisement without a picture: the same one wherever it stands. */
export function tileToneClass(code: string): string {
  let sum = 0
  // Adds up the character codes: `AB` gives 65 + 66 = 131, and 131 % 8 = 3, the purple tone. Codes
  // with the same characters in another order share a tone, and an empty one gets the first.
  for (const character of code) sum += character.charCodeAt(0)
  return ANGLE_TONES[sum % ANGLE_TONES.length] ?? ANGLE_TONES[0]
}
