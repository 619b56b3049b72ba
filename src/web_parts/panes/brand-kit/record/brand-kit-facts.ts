// The record of a brand kit. What the edit form sends back keeps the fields that this version doesn't know.
import { z } from 'zod'

/**
 * The schemas and the `ColorRole` type both derive from this list, so a role added here is
 * accepted by parsing and by the type checker at once.
 */
export const BRAND_KIT_COLOR_ROLES = [
  'background',
  'surface',
  'text',
  'muted',
  'accent',
  'border',
  'positive',
  'warning',
  'negative',
  'core',
] as const
/**
 * Also the list of variants that a logo may have, so removing one makes stored kits that use it
 * fail to parse.
 */
export const BRAND_KIT_LOGO_VARIANT_ORDER = ['light', 'dark', 'mark', 'wordmark'] as const
export const BRAND_KIT_DECK_COLOR_JOBS = ['page', 'card'] as const
export const BRAND_KIT_DECK_COLOR_USES = ['decks', 'guideline'] as const
const BRAND_KIT_SET_BY = ['file', 'person'] as const
const BRAND_KIT_DENSITIES = ['compact', 'balanced', 'airy'] as const
const BRAND_KIT_COVER_STYLES = ['solid', 'split', 'minimal'] as const
/**
 * The table of drawings in `deck-device-outcomes.ts` is a record over these kinds, so a new kind
 * doesn't compile until it has an entry there.
 */
const BRAND_KIT_DECK_DEVICE_KINDS = [
  'label',
  'rule',
  'card',
  'table',
  'number',
  'cover',
  'closing',
  'footer',
  'other',
] as const
/**
 * Not every edge can be drawn: a card with `bottom` gets the outcome `noLayout`, and a rule is
 * drawn only at the top.
 */
const BRAND_KIT_DECK_DEVICE_EDGES = ['top', 'left', 'bottom', 'full'] as const
const BRAND_KIT_DECK_DEVICE_WEIGHTS = ['hairline', 'bold'] as const
const BRAND_KIT_DECK_DEVICE_TEXT_CASES = ['upper', 'sentence'] as const
const BRAND_KIT_DECK_DEVICE_POSITIONS = ['top', 'bottom'] as const
/**
 * A footer needs `client` or `report` among its contents to be drawn. One with just `pageNumber`
 * gets the outcome `footerAlreadyShows`.
 */
const BRAND_KIT_DECK_DEVICE_FOOTER_CONTENTS = ['client', 'report', 'period', 'pageNumber', 'logo'] as const
/**
 * Only `wordmark` has a layout; the other two are kept in the record but end as `noLayout`.
 */
const BRAND_KIT_DECK_DEVICE_CLOSING_KINDS = ['wordmark', 'nextSteps', 'summary'] as const
/**
 * Anything but `sure` rules a device out before its layout or colour is looked at.
 */
const BRAND_KIT_DECK_DEVICE_CONFIDENCES = ['sure', 'notSure'] as const
/**
 * Checks and never converts: `#1A2B3C` passes, while `#1a2b3c`, `#ABC` and `#1A2B3CFF` fail. One
 * spelling per colour means that equal colours are equal strings.
 */
const CANONICAL_HEX_PATTERN = /^#[0-9A-F]{6}$/

export const hexSchema = z.string().regex(CANONICAL_HEX_PATTERN, 'hex must be canonical uppercase #RRGGBB')
export const colorRoleSchema = z.enum(BRAND_KIT_COLOR_ROLES)
const brandKitSourceRoleSchema = z.enum(['guideline', 'deck', 'logo'])
const setBy = z.enum(BRAND_KIT_SET_BY).optional()
const label = z.string().optional()
const sourceFileName = z.string()
/**
 * Spread into colours and fonts. Logos take only `setBy`, since they carry their own source id and
 * file name.
 */
const provenance = { sourceFileName, sourceRole: brandKitSourceRoleSchema, setBy }

/**
 * `looseObject` is what keeps unknown fields; a plain `z.object` would drop them on parsing, and
 * they would be lost at the next save.
 */
const brandKitColorSchema = z.looseObject({
  role: colorRoleSchema,
  hex: hexSchema,
  statedRole: colorRoleSchema.optional(),
  label,
  ...provenance,
})

/** A colour that the kit placed somewhere other than where its file asked. */
const brandKitColorNoteSchema = z.looseObject({
  hex: hexSchema,
  label,
  sourceFileName,
  statedRole: colorRoleSchema,
  heldByHex: hexSchema,
})

const brandKitFontSchema = z.looseObject({
  role: z.enum(['display', 'body']),
  /** What the brand's files call the typeface. */
  requested: z.string(),
  /** The family that decks are rendered with. */
  resolved: z.string(),
  isGoogleFont: z.boolean(),
  ...provenance,
})

/**
 * `z.guid` checks only the shape of the id, not the UUID version bits that `z.uuid` insists on.
 */
const brandKitLogoSchema = z.looseObject({
  sourceId: z.guid(),
  fileName: z.string(),
  storagePath: z.string(),
  variant: z.enum(BRAND_KIT_LOGO_VARIANT_ORDER),
  setBy,
})

/**
 * The part that a live device and a removed one share. The full device schema extends it and stays
 * loose, so unknown fields survive there too.
 */
const brandKitRemovedDeckDeviceSchema = z.looseObject({ id: z.string().min(1), sentence: z.string().min(1) })

/** A design habit of the brand's decks. Ids need not be unique. */
const brandKitDeckDeviceSchema = brandKitRemovedDeckDeviceSchema.extend({
  kind: z.enum(BRAND_KIT_DECK_DEVICE_KINDS),
  colorRole: colorRoleSchema.optional(),
  edge: z.enum(BRAND_KIT_DECK_DEVICE_EDGES).optional(),
  weight: z.enum(BRAND_KIT_DECK_DEVICE_WEIGHTS).optional(),
  textCase: z.enum(BRAND_KIT_DECK_DEVICE_TEXT_CASES).optional(),
  position: z.enum(BRAND_KIT_DECK_DEVICE_POSITIONS).optional(),
  contents: z.enum(BRAND_KIT_DECK_DEVICE_FOOTER_CONTENTS).array().min(1).optional(),
  closingKind: z.enum(BRAND_KIT_DECK_DEVICE_CLOSING_KINDS).optional(),
  citations: z
    .looseObject({ sourceFileName, slideNumbers: z.int().min(1).array().min(1) })
    .array()
    .min(1),
  confidence: z.enum(BRAND_KIT_DECK_DEVICE_CONFIDENCES),
})

/** A job for which the decks and the written guideline name different colours. */
const brandKitDeckColorChoiceSchema = z.looseObject({
  job: z.enum(BRAND_KIT_DECK_COLOR_JOBS),
  guideline: z.looseObject({ hex: hexSchema, label, sourceFileName }),
  decks: z.looseObject({ hex: hexSchema, deckCount: z.int().min(1), sourceFileName }),
  use: z.enum(BRAND_KIT_DECK_COLOR_USES),
})

/**
 * The five fields without `optional` must be present, though their lists may be empty. One invalid
 * entry in any list fails the whole parse, so tightening a nested schema can make kits that are
 * already stored unreadable.
 */
export const brandKitFactsSchema = z.looseObject({
  colors: brandKitColorSchema.array(),
  fonts: brandKitFontSchema.array(),
  logos: brandKitLogoSchema.array(),
  voiceRules: z.string().array(),
  layoutHabits: z.string().array(),
  density: z.enum(BRAND_KIT_DENSITIES).optional(),
  coverStyle: z.enum(BRAND_KIT_COVER_STYLES).optional(),
  colorNotes: brandKitColorNoteSchema.array().optional(),
  /** Absent: no deck was looked at. Empty: the decks showed nothing. */
  deckDevices: brandKitDeckDeviceSchema.array().optional(),
  removedDeckDevices: brandKitRemovedDeckDeviceSchema.array().optional(),
  deckColorChoices: brandKitDeckColorChoiceSchema.array().optional(),
})

/**
 * Shared by the snapshot inside a version and the source row. The two differ in the name of the
 * id: `sourceId` in a snapshot, `id` in a row.
 */
const sourceFile = { fileName: z.string(), sourceRole: brandKitSourceRoleSchema, revision: z.string() }
const brandKitSourceSnapshotSchema = z.object({ sourceId: z.guid(), ...sourceFile })
export const sourceRowSchema = z.object({
  id: z.guid(),
  ...sourceFile,
  extractionError: z.string().optional(),
  notes: z.string().array().optional(),
})

/** A fact on which two sources disagreed. */
const brandKitDifferenceSchema = z.object({
  field: z.string(),
  chosen: z.string(),
  chosenFromFileName: z.string(),
  alternative: z.string(),
  alternativeFromFileName: z.string(),
})

/**
 * Unknown keys are dropped at this level and kept inside `facts`, so a new field beside `facts`
 * has to be added here to survive parsing.
 */
export const brandKitVersionSchema = z.object({
  version: z.int(),
  facts: brandKitFactsSchema,
  sources: brandKitSourceSnapshotSchema.array(),
  differences: brandKitDifferenceSchema.array(),
})

/**
 * These types are inferred from the schemas, so a change of shape belongs in the schema.
 */
export type BrandKitVersion = z.infer<typeof brandKitVersionSchema>
export type BrandKitFacts = z.infer<typeof brandKitFactsSchema>
export type BrandKitColor = z.infer<typeof brandKitColorSchema>
export type BrandKitFont = z.infer<typeof brandKitFontSchema>
export type BrandKitLogo = z.infer<typeof brandKitLogoSchema>
export type DeckDevice = z.infer<typeof brandKitDeckDeviceSchema>
export type DeckColorChoice = z.infer<typeof brandKitDeckColorChoiceSchema>
export type BrandKitSource = z.infer<typeof sourceRowSchema>
export type ColorRole = BrandKitColor['role']

/** An absent `setBy` means a file. */
export const brandKitSetBy = (value: BrandKitColor | BrandKitFont | BrandKitLogo) => value.setBy ?? 'file'
