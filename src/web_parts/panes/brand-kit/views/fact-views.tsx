// The read-only views of a kit's facts. Each shows nothing at all when it has nothing to show.
import {
  BRAND_KIT_COLOR_ROLE_LABEL,
  BRAND_KIT_COLORS_HEADING,
  BRAND_KIT_FONT_ROLE_LABEL,
  BRAND_KIT_TYPOGRAPHY_HEADING,
} from '../brand-kit-copy'
import {
  type BrandKitColor,
  type BrandKitFacts,
  type BrandKitFont,
  type BrandKitVersion,
  brandKitSetBy,
} from '../record/brand-kit-facts'
import { BrandKitSwatch, EYEBROW_CLASS, Group, keyed } from './view-parts'

const BRAND_KIT_LOOK_HEADING = 'Look'
const BRAND_KIT_DIFFERENCES_HEADING = 'Where your files disagree'
const BRAND_KIT_COLOR_NOTES_HEADING = 'Notes on colors'
const BRAND_KIT_DENSITY_LABEL = 'Density'
const BRAND_KIT_COVER_STYLE_LABEL = 'Cover style'
const BRAND_KIT_FONT_SUBSTITUTED = 'A substitute, since decks can’t use this typeface'
const BRAND_KIT_SET_BY_PERSON = 'Set by hand'
/**
 * The keys are the values a kit holds for its density, and the texts are what `BrandKitLook` shows
 * for them. A new value needs an entry here, or its term is filtered out there.
 */
const BRAND_KIT_DENSITY_VALUE_LABEL = { compact: 'Compact', balanced: 'Balanced', airy: 'Airy' }
const BRAND_KIT_COVER_STYLE_VALUE_LABEL = { solid: 'Solid', split: 'Split', minimal: 'Minimal' }
const brandKitFromFile = (fileName: string) => `From ${fileName}`
const brandKitFontDrawnIn = (family: string) => `Drawn in ${family}`
/**
 * With the next helper this makes the two lines of one disagreement, such as "Using 12pt, from
 * Guide.pdf" and then "Deck.pptx says 14pt".
 */
const brandKitDifferenceChosen = (value: string, fileName: string) => `Using ${value}, from ${fileName}`
const brandKitDifferenceAlternative = (value: string, fileName: string) => `${fileName} says ${value}`

/**
 * A note tells of a color that was stated for a role another color holds. With label `Sky`, hex
 * `#3366FF`, role `accent` and holder `#FF0000`, it reads "Guide.pdf gives Sky (#3366FF) the
 * accent role, but #FF0000 already has it." Without a label the hex stands alone. The role is put
 * in as it is stored, not through the role labels the palette uses.
 */
function brandKitColorNoteLine(note: NonNullable<BrandKitFacts['colorNotes']>[number]): string {
  const name = note.label ? `${note.label} (${note.hex})` : note.hex
  return `${note.sourceFileName} gives ${name} the ${note.statedRole} role, but ${note.heldByHex} already has it.`
}

/**
 * The hex is written out under the tile because `BrandKitSwatch` is hidden from screen readers, so
 * the color would otherwise have no text. Rows are keyed by their place in the list, which works
 * as long as they keep no state of their own.
 */
export function BrandKitPalette({ colors }: Pick<BrandKitFacts, 'colors'>) {
  if (colors.length === 0) return null
  return (
    <Group id="cortex-brand-kit-colors-heading" heading={BRAND_KIT_COLORS_HEADING}>
      <ul data-testid="cortex-brand-kit-palette" className="flex flex-wrap gap-x-4 gap-y-6">
        {keyed(colors).map(({ key, item: color }) => (
          <li key={key} className="w-24">
            <BrandKitSwatch hex={color.hex} size="tile" />
            <p className={`mt-2 ${EYEBROW_CLASS}`}>{BRAND_KIT_COLOR_ROLE_LABEL[color.role]}</p>
            <p className="tabular-nums type-strong">{color.hex}</p>
            {color.label && <p className="text-secondary type-caption wrap-anywhere">{color.label}</p>}
            <BrandKitProvenance value={color} />
          </li>
        ))}
      </ul>
    </Group>
  )
}

/**
 * The heading is the typeface the kit asks for, and the line below names the one that is drawn.
 * The substitute warning depends on `isGoogleFont` alone, and the two names are not compared.
 */
export function BrandKitTypography({ fonts }: Pick<BrandKitFacts, 'fonts'>) {
  if (fonts.length === 0) return null
  return (
    <Group id="cortex-brand-kit-typography-heading" heading={BRAND_KIT_TYPOGRAPHY_HEADING}>
      <ul data-testid="cortex-brand-kit-typography" className="grid grid-cols-1 gap-4 @lg:grid-cols-2">
        {keyed(fonts).map(({ key, item: font }) => (
          <li key={key} className="rounded-card bg-subtle p-5">
            <div className="mb-3 flex items-baseline justify-between gap-3">
              <p data-tip-cut className="truncate type-display">
                {font.requested}
              </p>
              <p className={EYEBROW_CLASS}>{BRAND_KIT_FONT_ROLE_LABEL[font.role]}</p>
            </div>
            <p className="text-secondary">{brandKitFontDrawnIn(font.resolved)}</p>
            {!font.isGoogleFont && <p className="text-warning type-caption">{BRAND_KIT_FONT_SUBSTITUTED}</p>}
            <BrandKitProvenance value={font} />
          </li>
        ))}
      </ul>
    </Group>
  )
}

/**
 * Shared by colors and fonts, since both carry what `brandKitSetBy` needs and a `sourceFileName`.
 * The file name is left out when a person set the value. The text is repeated in `data-tip`
 * because the line is cut to one row, and a long file name would otherwise be unreadable.
 */
function BrandKitProvenance({ value }: { readonly value: BrandKitColor | BrandKitFont }) {
  const setBy = brandKitSetBy(value)
  const text = setBy === 'person' ? BRAND_KIT_SET_BY_PERSON : brandKitFromFile(value.sourceFileName)
  return (
    <p
      data-testid="cortex-brand-kit-provenance"
      data-set-by={setBy}
      data-tip={text}
      className="truncate text-muted type-caption"
    >
      {text}
    </p>
  )
}

/**
 * Either fact may be missing. With density `airy` and no cover style, one term is shown, "Density"
 * with "Airy", and the heading appears as long as one of the two is set.
 */
export function BrandKitLook({ density, coverStyle }: Pick<BrandKitFacts, 'density' | 'coverStyle'>) {
  if (!density && !coverStyle) return null
  // The `&&` leaves the missing value in place of a label, and the filter then drops that pair, so
  // no term is drawn without its value.
  const terms = [
    [BRAND_KIT_DENSITY_LABEL, density && BRAND_KIT_DENSITY_VALUE_LABEL[density]],
    [BRAND_KIT_COVER_STYLE_LABEL, coverStyle && BRAND_KIT_COVER_STYLE_VALUE_LABEL[coverStyle]],
  ].filter(([, value]) => value)
  return (
    <Group id="cortex-brand-kit-look-heading" heading={BRAND_KIT_LOOK_HEADING}>
      <dl data-testid="cortex-brand-kit-look" className="flex gap-12">
        {terms.map(([term, value]) => (
          <div key={term}>
            <dt className="text-muted type-caption">{term}</dt>
            <dd className="type-title">{value}</dd>
          </div>
        ))}
      </dl>
    </Group>
  )
}

type RuleListProps = {
  /**
   * Becomes the id of the heading that `Group` points to with `aria-labelledby`, so it must be
   * unique on the page when several lists are shown together.
   */
  readonly id: string
  readonly heading: string
  readonly testId: string
  readonly rules: readonly string[]
}

/**
 * Shows plain texts under a heading that the caller picks. The same rule may occur twice, because
 * rows are keyed by place and not by text.
 */
export function RuleList({ id, heading, testId, rules }: RuleListProps) {
  if (rules.length === 0) return null
  return (
    <Group id={id} heading={heading}>
      <ul data-testid={testId} className="grid gap-2 wrap-anywhere">
        {keyed(rules).map(({ key, item }) => (
          <li key={key}>{item}</li>
        ))}
      </ul>
    </Group>
  )
}

/**
 * Takes its list from the version and not from the facts, unlike the views above. The value in use
 * comes first, and the one that lost is shown in a weaker tone with the file it came from.
 */
export function BrandKitDifferences({ differences }: Pick<BrandKitVersion, 'differences'>) {
  if (differences.length === 0) return null
  return (
    <Group id="cortex-brand-kit-differences-heading" heading={BRAND_KIT_DIFFERENCES_HEADING}>
      <ul data-testid="cortex-brand-kit-differences" className="grid gap-4 wrap-anywhere">
        {keyed(differences).map(({ key, item }) => (
          <li key={key}>
            <p className={EYEBROW_CLASS}>{item.field}</p>
            <p>{brandKitDifferenceChosen(item.chosen, item.chosenFromFileName)}</p>
            <p className="text-secondary">
              {brandKitDifferenceAlternative(item.alternative, item.alternativeFromFileName)}
            </p>
          </li>
        ))}
      </ul>
    </Group>
  )
}

/**
 * `colorNotes` is optional in the facts, so a kit without the field is treated like one with an
 * empty list. The check also lets the list below be read without a fallback.
 */
export function BrandKitColorNotes({ colorNotes }: Pick<BrandKitFacts, 'colorNotes'>) {
  if (!colorNotes?.length) return null
  return (
    <Group id="cortex-brand-kit-color-notes-heading" heading={BRAND_KIT_COLOR_NOTES_HEADING}>
      <ul data-testid="cortex-brand-kit-color-notes" className="grid gap-3 wrap-anywhere">
        {keyed(colorNotes).map(({ key, item: note }) => (
          <li key={key} className="flex items-center gap-3">
            <BrandKitSwatch hex={note.hex} size="note" />
            {brandKitColorNoteLine(note)}
          </li>
        ))}
      </ul>
    </Group>
  )
}
