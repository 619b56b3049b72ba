/*
 * Pictures report decks and their review from the gallery. The listed buttons lead to a slide or a
 * remark before the text is waited for.
 */
import { galleryPicture, type Picture } from './picture'

export const PICTURES: readonly Picture[] = [
  galleryPicture('report-decks', 'report-decks', ['CTR'], 'Ambiguous'),
  galleryPicture(
    'report-decks-review',
    'review.gallery',
    ['Next slide', '507 — same text as another spot, but another field'],
    'collides with',
    { width: 1280, height: 1000 },
  ),
]
