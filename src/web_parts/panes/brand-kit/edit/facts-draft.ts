import type { BrandKitColor, BrandKitFacts, BrandKitFont } from '../record/brand-kit-facts'
import { resolveGoogleFont } from '../record/resolve-google-font'

/** The record asks every value for a file. One that a person added has none, and its `setBy` says so. */
const ADDED_BY_PERSON = { sourceFileName: '', sourceRole: 'guideline', setBy: 'person' } as const

/** `seeded` is the value as editing began. A new row has none, and an empty `hex` or `requested`. */
export type ColorDraft = Pick<BrandKitColor, 'role' | 'hex'> & { readonly key: number; readonly seeded?: BrandKitColor }
export type FontDraft = Pick<BrandKitFont, 'role' | 'requested'> & {
  readonly key: number
  readonly seeded?: BrandKitFont
}

export type FactsDraft = {
  readonly colors: readonly ColorDraft[]
  readonly fonts: readonly FontDraft[]
  readonly removedDeviceIds: readonly string[]
}

export function draftOf({ colors, fonts }: BrandKitFacts): FactsDraft {
  return {
    colors: colors.map((seeded, key) => ({ key, seeded, role: seeded.role, hex: seeded.hex })),
    fonts: fonts.map((seeded, key) => ({ key, seeded, role: seeded.role, requested: seeded.requested })),
    removedDeviceIds: [],
  }
}

/** The whole facts to save. What wasn't changed goes back as it came, and what was absent stays absent. */
export function factsWithDraft(facts: BrandKitFacts, draft: FactsDraft): BrandKitFacts {
  const edited = { ...facts, colors: draft.colors.map(colorOf), fonts: draft.fonts.map(fontOf) }
  const { deckDevices = [], removedDeckDevices = [] } = facts
  const removed = deckDevices.filter(({ id }) => draft.removedDeviceIds.includes(id))
  if (removed.length === 0) return edited
  return {
    ...edited,
    deckDevices: deckDevices.filter((device) => !removed.includes(device)),
    removedDeckDevices: [...removedDeckDevices, ...removed.map(({ id, sentence }) => ({ id, sentence }))],
  }
}

function colorOf({ seeded, role, hex }: ColorDraft): BrandKitColor {
  if (seeded?.role === role && seeded.hex === hex) return seeded
  return { ...ADDED_BY_PERSON, ...seeded, role, hex, setBy: 'person' }
}

function fontOf({ seeded, role, requested }: FontDraft): BrandKitFont {
  if (seeded?.requested === requested) return seeded.role === role ? seeded : { ...seeded, role, setBy: 'person' }
  return { ...ADDED_BY_PERSON, ...seeded, role, ...resolveGoogleFont(requested), setBy: 'person' }
}
