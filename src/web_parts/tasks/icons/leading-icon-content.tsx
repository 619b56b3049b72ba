/*
 * Draws a parsed icon as a glyph, a picture or an emoji, in the size of its placement. The
 * placements are the keys of the pixel table, so a new key there won't compile until each class
 * table has it too.
 */
import { useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { LeadingIconGlyph } from '../../kit/icons/icon-set'
import type { LeadingIcon } from '../../kit/icons/icon-value'

/** Where an icon stands, which sets its sizes. */
export type IconPlacement = keyof typeof LEADING_PICTURE_SIZE_PX

export const LEADING_PICTURE_SIZE_PX = { title: 20 } as const
const LEADING_PICTURE_CLASS: Readonly<Record<IconPlacement, string>> = { title: 'rounded-tick object-cover' }
/**
 * At default sizes this is 20 pixels, the same as the picture.
 */
const LEADING_GLYPH_CLASS: Readonly<Record<IconPlacement, string>> = { title: 'size-5' }
const EMOJI_CLASS: Readonly<Record<IconPlacement, string>> = { title: 'text-lg/5' }

type LeadingIconContentProps = { readonly icon: LeadingIcon; readonly reveal: IconPlacement }

export function LeadingIconContent({ icon, reveal }: LeadingIconContentProps) {
  switch (icon.kind) {
    case 'icon':
      return <LeadingIconGlyph name={icon.name} className={LEADING_GLYPH_CLASS[reveal]} />
    case 'picture':
      // The key gives a new source a new component, so an earlier picture's failure doesn't hide
      // its successor.
      return <LeadingPicture key={icon.src} src={icon.src} reveal={reveal} />
    case 'emoji':
      return (
        <span aria-hidden className={cx('leading-none', EMOJI_CLASS[reveal])}>
          {icon.char}
        </span>
      )
  }
}

/** Nothing once it has failed to load. */
function LeadingPicture({ src, reveal }: { readonly src: string; readonly reveal: IconPlacement }) {
  const [hasFailed, setFailed] = useState(false)
  if (hasFailed) return null
  // Fixed width and height hold the place while the picture loads, so the text beside it doesn't
  // jump.
  const size = LEADING_PICTURE_SIZE_PX[reveal]
  return (
    <img
      src={src}
      alt=""
      width={size}
      height={size}
      loading="lazy"
      decoding="async"
      draggable={false}
      onError={() => setFailed(true)}
      className={LEADING_PICTURE_CLASS[reveal]}
    />
  )
}
