/*
 * Pictures the gallery's tables in a narrow, tall window, signed out.
 */
import { galleryPicture, type Picture } from '../picture'

export const PICTURES: readonly Picture[] = [
  galleryPicture('tables-gallery', 'tables.gallery', [], 'Hang the baffles', { width: 960, height: 2600 }),
]
