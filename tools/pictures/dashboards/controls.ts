/*
 * Pictures three gallery sections about boards and their controls, each signed out, in the same
 * window and ready once its given text is visible.
 */
import { galleryPicture, type Picture } from '../picture'

const WINDOW = { width: 1280, height: 1100 }

export const PICTURES: readonly Picture[] = [
  galleryPicture('board-controls', 'board/controls/controls.gallery', [], 'Only the owner may choose', WINDOW),
  galleryPicture('planned-board', 'planned-board.gallery', [], 'Shown as a bar chart', WINDOW),
  galleryPicture('board-pieces', 'board-pieces.gallery', [], 'The sheet of a board', WINDOW),
]
