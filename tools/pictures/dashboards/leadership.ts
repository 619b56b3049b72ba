/*
 * Pictures one gallery section about the pieces of a board, signed out.
 */
import { galleryPicture, type Picture } from '../picture'

const WINDOW = { width: 1280, height: 1100 }

export const PICTURES: readonly Picture[] = [
  galleryPicture('board-pieces', 'board-pieces.gallery', [], 'The sheet of a board', WINDOW),
]
