// Text and SVG sources are really read, line by line: "Accent: Deep water #14606E", "Body font: Lato", "Voice: …".
import {
  BRAND_KIT_COLOR_ROLES,
  type BrandKitFacts,
  type BrandKitLogo,
  type BrandKitSource,
  type BrandKitVersion,
  type DeckColorChoice,
} from '../../../src/web_parts/panes/brand-kit/record/brand-kit-facts'
import { resolveGoogleFont } from '../../../src/web_parts/panes/brand-kit/record/resolve-google-font'
import { DECK_COLOR_CHOICES, DECK_DEVICES } from './brand-kit-seeds'

/**
 * Which colour role in the kit each deck job paints.
 */
const ROLE_OF_JOB = { page: 'background', card: 'surface' }

/**
 * A source as the platform keeps it, with the text that generation reads and the place of its
 * bytes.
 */
export type StoredSource = BrandKitSource & { readonly text: string; readonly storagePath: string }

/**
 * Builds a complete new version from the sources. From the previous one it takes just the number,
 * raised by one, and the logos whose variant a person chose; other edits to the facts are not
 * carried over.
 */
export function generateBrandKit(sources: readonly StoredSource[], previous: BrandKitVersion | null): BrandKitVersion {
  // With the `g` flag, `match` returns the whole matches, and the lookbehind keeps the prefix out
  // of them: "Voice: Write for an architect in a hurry." gives the sentence alone. A text without
  // a match gives null, hence the empty list.
  const rulesOf = (pattern: RegExp) => sources.flatMap(({ text }) => text.match(pattern) ?? [])
  const kit: BrandKitVersion = {
    version: (previous?.version ?? 0) + 1,
    sources: sources.map(({ id, fileName, sourceRole, revision }) => ({
      sourceId: id,
      fileName,
      sourceRole,
      revision,
    })),
    differences: [],
    facts: {
      colors: [],
      fonts: [],
      logos: sources.filter(({ sourceRole }) => sourceRole === 'logo').map((source) => logoOf(source, previous)),
      voiceRules: rulesOf(/(?<=^Voice: ).+/gm),
      layoutHabits: rulesOf(/(?<=^Layout: ).+/gm),
    },
  }
  // The order of the sources decides which colour or font holds a role.
  for (const source of sources) {
    readColors(kit.facts, source)
    readFonts(kit, source)
  }
  // Runs after all sources are read, because it looks for the guideline's colours and may
  // overwrite them. It runs once, however many decks there are.
  if (sources.some(({ sourceRole }) => sourceRole === 'deck')) readDecks(kit.facts)
  return kit
}

/** Gives a job the colour that its choice says. */
export function applyDeckColor({ colors }: BrandKitFacts, choice: DeckColorChoice) {
  const color = colors.find(({ role }) => role === ROLE_OF_JOB[choice.job])
  // `use` is also the key of the colour to take. For `card` with `decks`, the surface goes from
  // Chalk #F1EFE8 to #DDE9EA, and its source becomes the deck.
  const { hex, sourceFileName } = choice[choice.use]
  const label = choice.use === 'guideline' ? choice.guideline.label : undefined
  // The undefined values are meant to overwrite: they remove the old label and the mark that a
  // person set the colour. If no colour has the role, nothing changes.
  if (color) Object.assign(color, { hex, label, sourceFileName, setBy: undefined })
}

function logoOf({ id, fileName, storagePath }: StoredSource, previous: BrandKitVersion | null): BrandKitLogo {
  // The id depends on the bytes, so a choice survives as long as the same file is among the
  // sources.
  const chosen = previous?.facts.logos.find(({ sourceId, setBy }) => sourceId === id && setBy === 'person')
  // The first word in this order wins, so `Wordmark dark.svg` is a `wordmark`. A name with none of
  // them is a `mark`.
  const variant = (['wordmark', 'light', 'dark'] as const).find((word) => fileName.toLowerCase().includes(word))
  return chosen ?? { sourceId: id, fileName, storagePath, variant: variant ?? 'mark' }
}

/** The first colour that asks for a role gets it. */
function readColors(facts: BrandKitFacts, { text, fileName: sourceFileName, sourceRole }: StoredSource) {
  // The part before the hex is optional. "Accent: Deep water #14606E" gives role, label and code,
  // while `fill="#C98D4B"` gives the code alone and falls to `core`.
  for (const [, roleWord, label, code = ''] of text.matchAll(/(?:^(\w+): (?:(.+) )?)?(#[\da-f]{6})\b/gim)) {
    const hex = code.toUpperCase()
    // A hex counts once across all sources; a later mention changes neither its role nor its
    // label.
    if (facts.colors.some((color) => color.hex === hex)) continue
    const statedRole = BRAND_KIT_COLOR_ROLES.find((role) => role === roleWord?.toLowerCase()) ?? 'core'
    // `core` may have many colours, so it never counts as held. Signal #E4572E asks for `accent`,
    // which #14606E holds, so it becomes `core`, keeps `accent` as its stated role and gets a note
    // that names the holder.
    const holder = facts.colors.find(({ role }) => role === statedRole && role !== 'core')
    facts.colors.push({ role: holder ? 'core' : statedRole, hex, statedRole, label, sourceFileName, sourceRole })
    if (holder)
      facts.colorNotes = [
        ...(facts.colorNotes ?? []),
        { hex, label, sourceFileName, statedRole, heldByHex: holder.hex },
      ]
  }
}

function readFonts({ facts, differences }: BrandKitVersion, { text, fileName, sourceRole }: StoredSource) {
  // Matches "Body font: Calibri" as well as `font-family="Lora"`. The second form states no role
  // and counts as the display font.
  for (const [, roleWord, name = ''] of text.matchAll(
    /(?:(display|body) (?:font|typeface): |font-family=")([^"\r\n,]+)/gi,
  )) {
    const role = roleWord?.toLowerCase() === 'body' ? 'body' : 'display'
    const holder = facts.fonts.find((font) => font.role === role)
    if (!holder) facts.fonts.push({ role, ...resolveGoogleFont(name), sourceFileName: fileName, sourceRole })
    else if (holder.requested !== name) {
      // The first font keeps the role, and a different one later is only recorded. With the seeds,
      // Fraunces stays and Lora is the alternative.
      const chosen = { chosen: holder.requested, chosenFromFileName: holder.sourceFileName }
      differences.push({ field: `${role} font`, ...chosen, alternative: name, alternativeFromFileName: fileName })
    }
  }
}

function readDecks(facts: BrandKitFacts) {
  // Cloned because a person's choice later changes `use` in place, which would otherwise alter the
  // shared table. The filter must run before any choice is applied, since applying one can replace
  // the very hex it looks for.
  const choices = structuredClone(DECK_COLOR_CHOICES).filter(({ guideline }) =>
    facts.colors.some(({ hex }) => hex === guideline.hex),
  )
  Object.assign(facts, { density: 'airy', coverStyle: 'split', deckDevices: DECK_DEVICES })
  if (choices.length > 0) facts.deckColorChoices = choices
  // Makes the colours agree with the choices from the start: the page keeps #FFFFFF, and the
  // card's surface takes the deck's colour.
  for (const choice of choices) applyDeckColor(facts, choice)
}
