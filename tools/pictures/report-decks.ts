import { galleryPicture, type Picture } from './picture'

export const PICTURES: readonly Picture[] = [
  galleryPicture('report-deck-labels', 'report-decks/gallery/labels', ['CTR'], 'Ambiguous'),
  galleryPicture('report-deck-metrics', 'report-decks/gallery/metrics', [], 'Net Profit Margin'),
]
