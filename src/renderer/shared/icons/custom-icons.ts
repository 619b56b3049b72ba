/*
 * Builds icon components from hand-written shapes, which the icon tables use like Lucide's own.
 * Each path's `d` is also its React key, so one icon can't hold the same path twice; other shapes
 * need a key of their own.
 */
import { createLucideIcon, type LucideIconNode } from 'lucide-react'

/** Icons that the library lacks, or that are too detailed there for 16 px. They follow its grid and 2-unit padding. */

const path = (d: string): LucideIconNode => ['path', { d, key: d }]

const STAR = path(
  'M11 3.8a1 1 0 0 1 2 0l.9 4.6a2.2 2.2 0 0 0 1.7 1.7l4.6.9a1 1 0 0 1 0 2l-4.6.9a2.2 2.2 0 0 0-1.7 1.7l-.9 4.6a1 1 0 0 1-2 0l-.9-4.6a2.2 2.2 0 0 0-1.7-1.7l-4.6-.9a1 1 0 0 1 0-2l4.6-.9a2.2 2.2 0 0 0 1.7-1.7z',
)
/**
 * The closing `z` runs from 20,8 back to 14,2, which draws the cut corner.
 */
const PAGE = path('M14 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V8z')
const TWO_LINES = path('M8 13h8M8 17h5')

/**
 * The left half closes with `z` along x = 12 and so draws the middle line. The right half stays
 * open, as it would only draw that line again.
 */
export const Brain = createLucideIcon('brain', [
  path('M12 5.5a3 3 0 0 0-5.8-1A3.7 3.7 0 0 0 3.6 10a3.9 3.9 0 0 0 .7 6.4A3.9 3.9 0 0 0 12 18z'),
  path('M12 5.5a3 3 0 0 1 5.8-1 3.7 3.7 0 0 1 2.6 5.5 3.9 3.9 0 0 1-.7 6.4A3.9 3.9 0 0 1 12 18'),
])
export const FourPointedStar = createLucideIcon('four-pointed-star', [STAR])
export const StarWithCrosses = createLucideIcon('star-with-crosses', [STAR, path('M20 2v4M18 4h4M4 18v4M2 20h4')])
export const CutPage = createLucideIcon('cut-page', [PAGE, TWO_LINES])
/**
 * The extra stroke is relative: from 2,2 it goes 20 right and 20 down, to 22,22.
 */
export const CutPageOff = createLucideIcon('cut-page-off', [PAGE, TWO_LINES, path('m2 2 20 20')])
export const Sheet = createLucideIcon('sheet', [
  ['rect', { x: 4, y: 3, width: 16, height: 18, rx: 2, key: 'sheet' }],
  path('M8 8h8M8 12h8M8 16h4'),
])
export const RecordCircle = createLucideIcon('record-circle', [['circle', { cx: 12, cy: 12, r: 5, key: 'circle' }]])
export const OfficeBuilding = createLucideIcon('office-building', [
  path('M14 21V5a2 2 0 0 0-2-2H6a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-7a2 2 0 0 0-2-2h-4'),
  path('M8 7h2M8 11h2M8 15h2'),
])
export const PersonWithLines = createLucideIcon('person-with-lines', [
  ['circle', { cx: 8, cy: 8, r: 3.5, key: 'head' }],
  path('M2 20a6 6 0 0 1 12 0M16 7h6M17 12h5M18 17h4'),
])
