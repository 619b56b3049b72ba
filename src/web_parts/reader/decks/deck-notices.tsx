/*
 * Holds what stands in for a deck when there are no slides on screen: a loading note, a notice for
 * an empty deck and a fallback notice. The two notices share one frame, which puts the badge above
 * their text and the link to the source below it.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { CortexIcon } from '../../../renderer/shared/icons/cortex-icon'
import {
  GOOGLE_BADGE_CLASS,
  GOOGLE_EMBED_HEIGHT_CLASS,
  GOOGLE_KIND_LABEL,
  GOOGLE_OPEN_LABEL,
  SLIDE_DECK_LOADING,
  SLIDES_EMPTY_NOTICE,
  SLIDES_FALLBACK_BODY,
  SLIDES_FALLBACK_BODY_NO_LINK,
  SLIDES_FALLBACK_TITLE,
} from '../../editor/viewer/google-copy'
import { OutsideLink, ViewerNote } from '../viewer-pieces'

type NoticeProps = { readonly sourceUrl: string | null }

export function SlidesLoading() {
  return <ViewerNote size={GOOGLE_EMBED_HEIGHT_CLASS}>{SLIDE_DECK_LOADING}</ViewerNote>
}

export function SlidesEmptyNotice({ sourceUrl }: NoticeProps) {
  return (
    <DeckNotice sourceUrl={sourceUrl}>
      <p className="text-secondary">{SLIDES_EMPTY_NOTICE}</p>
    </DeckNotice>
  )
}

export function SlidesFallbackNotice({ sourceUrl }: NoticeProps) {
  // The title is the same with or without a link, but the body text has a version of its own for a
  // deck whose sourceUrl is null.
  return (
    <DeckNotice sourceUrl={sourceUrl}>
      <strong className="type-strong">{SLIDES_FALLBACK_TITLE}</strong>
      <p className="text-secondary">{sourceUrl ? SLIDES_FALLBACK_BODY : SLIDES_FALLBACK_BODY_NO_LINK}</p>
    </DeckNotice>
  )
}

/**
 * Passes sourceUrl on even when it is null, so OutsideLink has to accept that.
 */
function DeckNotice({ sourceUrl, children }: NoticeProps & { readonly children: ReactNode }) {
  return (
    <div role="note" className="grid max-w-3xl justify-items-start gap-3 rounded-card bg-subtle px-4 py-3">
      <span className="flex items-center gap-2 text-secondary type-caption">
        <span className={cx('grid size-6 place-items-center rounded-control', GOOGLE_BADGE_CLASS['google-slide'])}>
          <CortexIcon name="slides" size={14} />
        </span>
        {GOOGLE_KIND_LABEL['google-slide']}
      </span>
      <div>{children}</div>
      <OutsideLink href={sourceUrl}>{GOOGLE_OPEN_LABEL['google-slide']}</OutsideLink>
    </div>
  )
}
