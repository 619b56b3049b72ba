import { galleryPicture, type Picture } from './picture'

export const PICTURES: readonly Picture[] = [galleryPicture('report-decks', 'report-decks', ['CTR'], 'Ambiguous')]
