/*
 * Pictures one gallery page twice in the same window size, the second time with its further tags
 * opened.
 */
import { galleryPicture, type Picture } from '../picture'

const WINDOW = { width: 1360, height: 1250 }
const shown = 'In a row of the task table'

export const PICTURES: readonly Picture[] = [
  galleryPicture('custom-fields', 'custom-fields', [], shown, WINDOW),
  galleryPicture('custom-fields-tags', 'custom-fields', ['2 more in Areas'], shown, WINDOW),
]
