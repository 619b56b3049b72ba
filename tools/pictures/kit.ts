/*
 * Pictures the shared controls from the gallery, signed out. Where buttons are listed, they are
 * pressed in turn before the text is waited for: "kit-modal" presses Modal, Options and More, then
 * waits for "Show totals". The same section can serve several pictures with different buttons.
 */
import { galleryPicture, type Picture } from './picture'

export const PICTURES: readonly Picture[] = [
  galleryPicture('kit-controls', 'kit', [], 'No forms yet'),
  galleryPicture('kit-modal', 'kit', ['Modal', 'Options', 'More'], 'Show totals'),
  galleryPicture('kit-drawer', 'kit', ['Drawer'], 'Revision 40'),
  galleryPicture('kit-sheet', 'kit', ['Bottom sheet'], 'Revision 40'),
  galleryPicture('data-table', 'data-table', [], 'Harbour Hotel 1'),
  galleryPicture('row-moves', 'row-moves', [], 'Book the venue'),
  galleryPicture('task-cells', 'field-cells', [], 'Book the photographer'),
  galleryPicture('task-cells-status', 'field-cells', ['Change status (currently In progress)'], 'To do'),
  galleryPicture('task-cells-date', 'field-cells', ['Review'], 'Next Monday'),
  galleryPicture('kit-icon-picker', 'pickers', ['Pick an icon'], 'Smileys and people'),
]
