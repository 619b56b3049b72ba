import { galleryPicture, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  galleryPicture('connected-tools', 'views.gallery', [], 'Funnels, findings, marks', { width: 1280, height: 9000 }),
]
