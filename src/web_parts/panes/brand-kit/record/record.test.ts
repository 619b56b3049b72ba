/*
 * Pins down four rules of the brand kit record with tables of cases: which color codes the schema
 * accepts, which family a typeface is drawn in, how an upload's type and size are judged, and what
 * becomes of each design device. The tables call the real functions, so their expected values also
 * depend on the font and device data behind them. The device cases go through one helper that
 * turns outcomes into short texts.
 */
import { describe, expect, test } from 'vitest'
import { brandKitFactsSchema, type DeckDevice } from './brand-kit-facts'
import { brandKitFileRejection, resolveBrandKitMime } from './brand-kit-files'
import { deckDeviceOutcomes } from './deck-device-outcomes'
import { resolveGoogleFont } from './resolve-google-font'

/**
 * Valid by itself, so in the color cases only the code under test can make the schema fail.
 */
const NO_FACTS = { colors: [], fonts: [], logos: [], voiceRules: [], layoutHabits: [] }

/**
 * The defaults describe a device that can be used. `slides` sets how many slides cite it: 3 gives
 * the slide numbers 1, 2 and 3.
 */
function device(kind: DeckDevice['kind'], fields: Partial<DeckDevice> = {}, slides = 1): DeckDevice {
  const citations = [{ sourceFileName: 'Deck.pptx', slideNumbers: Array.from({ length: slides }, (_, at) => at + 1) }]
  return { id: 'a', kind, sentence: 'A habit.', confidence: 'sure', citations, ...fields }
}

// Only six uppercase digits after the # pass. Lowercase, short and alpha forms are refused, not
// converted.
test.each([
  ['#A1B2C3', true],
  ['#a1b2c3', false],
  ['#ABC', false],
  ['#A1B2C3FF', false],
])('a kit with the code %s is valid: %s', (hex, isValid) => {
  const colors = [{ role: 'accent', hex, sourceFileName: 'Guideline.md', sourceRole: 'guideline' }]
  expect(brandKitFactsSchema.safeParse({ ...NO_FACTS, colors }).success).toBe(isValid)
})

// A weight or style after the name still counts as the Google font, while a metric alias or a
// merely similar family gives false. A name without Latin letters scores 0 everywhere and gets the
// first family of the index.
test.each([
  ['open  SANS', 'Open Sans', true],
  ['Calibri Light', 'Carlito', false],
  ['Roboto Condensed Bold 700', 'Roboto Condensed', true],
  ['Montserrat-SemiBold', 'Montserrat', true],
  ['Adobe Garamond', 'EB Garamond', false],
  ['Operator Mono', 'Roboto Mono', false],
  ['', 'Inter', false],
  ['微软雅黑', 'Inter', false],
])('"%s" is drawn in %s', (requested, resolved, isGoogleFont) => {
  expect(resolveGoogleFont(requested)).toEqual({ requested, resolved, isGoogleFont })
})

// The last two columns are the resolved type and the rejection, null for an accepted file. The
// extension counts in any case, a declared type loses its parameters, and "pdf" without a dot is
// no extension. One byte above 20 MiB is too large.
test.each([
  ['Guide.PDF', 'application/octet-stream', 1, 'application/pdf', null],
  ['notes', 'Text/Plain; charset=utf-8', 1, 'text/plain', null],
  ['pdf', '', 1, '', expect.stringContaining('kind')],
  ['logo.png', '', 0, 'image/png', expect.stringContaining('empty')],
  ['logo.png', '', 20 * 2 ** 20 + 1, 'image/png', expect.stringContaining('larger')],
])('the file %s, declared "%s", of %i bytes', (name, type, size, mimeType, rejection) => {
  const file = { name, type, size }
  expect([resolveBrandKitMime(file), brandKitFileRejection(file)]).toEqual([mimeType, rejection])
})

describe('design devices', () => {
  // Keeps the order of the devices given. There are no logos, which is why the wordmark closing
  // ends as `noLogo`.
  const outcomesOf = (...deckDevices: DeckDevice[]) =>
    deckDeviceOutcomes({ deckDevices, logos: [] }).map(({ outcome }) =>
      outcome.kind === 'usedInPart' ? `without ${outcome.part}` : outcome.kind,
    )

  test.each<[string, DeckDevice]>([
    ['notSure', device('other', { confidence: 'notSure' })],
    ['noLayout', device('rule', { edge: 'left', position: 'top' })],
    ['noLayout', device('rule', { position: 'bottom' })],
    ['used', device('rule')],
    ['colourHasNoUse', device('number', { colorRole: 'negative' })],
    ['noLogo', device('closing', { closingKind: 'wordmark', colorRole: 'negative' })],
    ['footerAlreadyShows', device('footer', { contents: ['period', 'pageNumber'] })],
    ['without logo', device('footer', { contents: ['client', 'logo'] })],
    ['without letterCase', device('table', { textCase: 'upper' })],
  ])('a single one can be %s', (outcome, only) => {
    expect(outcomesOf(only)).toEqual([outcome])
  })

  // In the first two rows the winner has the later id, so slide count and cover color are shown to
  // outrank the id. In the last row only the ids differ.
  test.each([
    ['more slides', device('number', {}, 3), device('number', { id: 'b' }, 5)],
    ['a dark cover', device('cover', { colorRole: 'background' }), device('cover', { id: 'b', colorRole: 'text' })],
    ['the first id', device('label', { id: 'b' }), device('label')],
  ])('of two of a kind, %s wins in either order', (_rule, loser, winner) => {
    expect(outcomesOf(loser, winner)).toEqual(['anotherStyle', 'used'])
    expect(outcomesOf(winner, loser)).toEqual(['used', 'anotherStyle'])
  })
})
