import { galleryPicture, type Picture } from '../picture'

const WINDOW = { width: 1280, height: 1600 }

export const PICTURES: readonly Picture[] = [
  galleryPicture('charts-trends', 'trends.gallery', [], 'Sparkline', WINDOW),
  galleryPicture('charts-cards', 'cards.gallery', [], 'card-12', WINDOW),
]
