/*
 * Checks how a brand's colours are read, measured and turned into style variables, and when a
 * theme counts as in effect. The cases follow one path: raw text becomes a hex colour or null, hex
 * becomes channels, and a board's props use either the brand's channels or a palette name.
 */
import { expect, test } from 'vitest'
import { boardThemeProps, dashboardBrandSchema, effectiveDashboardTheme } from './board-theme-props'
import { canonicalBrandHex, hexToChannelTriple, seriesSeparation } from './brand-colors'
import { normaliseDashboardTheme } from './dashboard-theme'

test.each([
  { color: ' #6b84b0 ', hex: '#6B84B0' },
  { color: '#abc', hex: null },
  { color: '#6b84b0ff', hex: null },
  { color: '6b84b0', hex: null },
  { color: 'red;background:url(x)', hex: null },
  { color: 7, hex: null },
])('the brand colour $color reads as $hex', ({ color, hex }) => {
  expect(canonicalBrandHex(color)).toBe(hex)
})

test('colours become channels, which tell how far apart they are', () => {
  // Two hex digits make one channel: 6B is 6 × 16 + 11 = 107.
  expect(hexToChannelTriple('#6B84B0')).toBe('107 132 176')
  // Black and white differ by 255 in three channels: √(3 × 255²) ≈ 441.67.
  expect(seriesSeparation('#000000', '#FFFFFF')).toBeCloseTo(441.67, 1)
})

test('only an exact name is a theme, and the brand needs one', () => {
  expect(['brand', 'Ocean', undefined].map(normaliseDashboardTheme)).toEqual(['brand', null, null])
  expect(effectiveDashboardTheme('brand', null)).toBeNull()
  expect(boardThemeProps('forest', null)).toEqual({ 'data-board-palette': 'forest' })
  expect(boardThemeProps('brand', null)).toEqual({})
})

test('a brand colour that cannot be read is replaced alone', () => {
  // "teal" fails on its own as no hex colour, while "none" is no list, so the whole dark side
  // becomes empty.
  const brand = dashboardBrandSchema.parse({ series: { light: ['#000001', 'teal'], dark: 'none' } })
  const props = boardThemeProps('brand', brand)
  expect(props).toMatchObject({
    style: {
      '--board-brand-light-0': '0 0 1',
      '--board-brand-light-1': '176 133 53',
      '--board-brand-dark-9': '139 198 147',
    },
  })
})
