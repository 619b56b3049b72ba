/*
 * Shows two things about a kit's decks: the design devices, with a line on whether decks draw
 * them, and the places where the guideline's color and the decks' color differ, with a button to
 * switch between them. The device lines are worked out from the facts through `deckDeviceOutcomes`
 * and can't be changed here. A color choice goes through `useKeyedWrites` to the parent's
 * `onChoose`, and the new state comes back in the `choices` prop. The small functions that end in
 * `Line` or `SeenIn` turn the records into sentences.
 */
import { useMemo } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import {
  BRAND_KIT_DECK_COLOR_DENIED_REASON,
  BRAND_KIT_DEVICES_HEADING,
  BRAND_KIT_PREFERENCES_BUSY_REASON,
  srOnlySentence,
} from '../brand-kit-copy'
import type { BrandKitFacts, DeckColorChoice, DeckDevice } from '../record/brand-kit-facts'
import { type DeviceOutcome, deckDeviceOutcomes } from '../record/deck-device-outcomes'
import { useKeyedWrites } from '../use-keyed-writes'
import { ActionRow, ColorCode, Group, keyed, ROWS_CLASS } from './view-parts'

/**
 * The values are ends of the sentence "Used on …", so they start in lower case. A device of kind
 * `other` has no place to name, and `brandKitDeviceLine` then falls back to the `noLayout` line.
 */
const BRAND_KIT_DEVICE_USED_WHERE = {
  label: 'the label above a slide’s title',
  rule: 'the top of each slide',
  card: 'cards',
  table: 'the header row of tables',
  number: 'key figures',
  cover: 'the cover',
  closing: 'the closing slide',
  footer: 'the footer',
  other: null,
}
const BRAND_KIT_DEVICE_PART_NAME = { letterCase: 'the letter case', weight: 'the weight', logo: 'the logo' }
/**
 * The keys are the outcome kinds besides `used` and `usedInPart`. A new kind of that sort needs a
 * line here, since `brandKitDeviceLine` looks it up directly.
 */
const BRAND_KIT_DEVICE_NOT_DRAWN_LINE = {
  notSure: 'Not used: the reading isn’t sure',
  noLayout: 'Not used: decks have no layout for it',
  colourHasNoUse: 'Not used: its color can’t be used there',
  noLogo: 'Not used: the kit has no light logo or wordmark',
  footerAlreadyShows: 'Not used: it adds nothing to the usual footer',
  anotherStyle: 'Not used: decks use another style for this',
}
const BRAND_KIT_DECK_COLORS_HEADING = 'Colors in your decks'
const BRAND_KIT_DECK_COLOR_GUIDELINE_LABEL = 'Guideline'
const BRAND_KIT_DECK_COLOR_DECKS_LABEL = 'Decks'
const BRAND_KIT_DECK_COLOR_USE_DECKS_LABEL = 'Use the decks’ color'
const BRAND_KIT_DECK_COLOR_USE_GUIDELINE_LABEL = 'Use the guideline’s color'
const BRAND_KIT_DECK_COLOR_JOB_LABEL = { page: 'Page', card: 'Card' }
const BRAND_KIT_DECK_COLOR_JOB_PLURAL = { page: 'pages', card: 'cards' }

export function BrandKitDesignDevices({ facts }: { readonly facts: BrandKitFacts }) {
  // Worked out again when the `facts` object is replaced. A change made inside the same object
  // would leave the old outcomes on screen.
  const outcomes = useMemo(() => deckDeviceOutcomes(facts), [facts])
  if (outcomes.length === 0) return null
  return (
    <Group id="cortex-brand-kit-devices-heading" heading={BRAND_KIT_DEVICES_HEADING}>
      <ul data-testid="cortex-brand-kit-devices" className="grid gap-x-8 gap-y-4 wrap-anywhere @lg:grid-cols-2">
        {keyed(outcomes).map(({ key, item: { device, outcome } }) => (
          <li key={key}>
            <p>{device.sentence}</p>
            <p
              data-testid="cortex-brand-kit-device-line"
              className={`type-caption ${outcome.kind.startsWith('used') ? 'text-success' : 'text-secondary'}`}
            >
              {brandKitDeviceLine(device.kind, outcome)}
            </p>
            <p className="text-muted type-caption">{brandKitDeviceSeenIn(device.citations)}</p>
          </li>
        ))}
      </ul>
    </Group>
  )
}

/**
 * The order of the checks matters: `usedInPart` is the outcome with a `part` to name, and once it
 * and `used` are out, what remains is a key of the not-drawn lines. A `table` device that is
 * `used` gives "Used on the header row of tables", and one used in part without its `weight` gives
 * "Used in part: the weight is not drawn".
 */
function brandKitDeviceLine(kind: DeckDevice['kind'], outcome: DeviceOutcome): string {
  if (outcome.kind === 'usedInPart') return `Used in part: ${BRAND_KIT_DEVICE_PART_NAME[outcome.part]} is not drawn`
  if (outcome.kind !== 'used') return BRAND_KIT_DEVICE_NOT_DRAWN_LINE[outcome.kind]
  const place = BRAND_KIT_DEVICE_USED_WHERE[kind]
  return place ? `Used on ${place}` : BRAND_KIT_DEVICE_NOT_DRAWN_LINE.noLayout
}

/**
 * Files are joined by semicolons because the slide numbers within them already use commas: "Seen
 * in Guide.pdf (slides 2, 5); Deck.pptx (slide 1)".
 */
function brandKitDeviceSeenIn(citations: DeckDevice['citations']): string {
  const entries = citations.map(
    ({ sourceFileName, slideNumbers }) =>
      `${sourceFileName} (${slideNumbers.length === 1 ? 'slide' : 'slides'} ${slideNumbers.join(', ')})`,
  )
  return `Seen in ${entries.join('; ')}`
}

type ChoicesProps = {
  readonly choices: BrandKitFacts['deckColorChoices']
  readonly canManage: boolean
  /**
   * Resolves to the text of a failure, or to null once the choice is saved.
   */
  readonly onChoose: (job: DeckColorChoice['job'], use: DeckColorChoice['use']) => Promise<string | null>
}

export function BrandKitDeckColorChoices({ choices, canManage, onChoose }: ChoicesProps) {
  // Keyed by job, so the page color and the card color can be saved at the same time without
  // blocking each other. The same value is the React key, so a job may appear once in `choices`.
  const writes = useKeyedWrites()
  // The list may be missing as well as empty, and both cases show nothing.
  if (!choices?.length) return null
  return (
    <Group id="cortex-brand-kit-deck-colors-heading" heading={BRAND_KIT_DECK_COLORS_HEADING}>
      <ul data-testid="cortex-brand-kit-deck-colors" className={ROWS_CLASS}>
        {choices.map((choice) => (
          <BrandKitDeckColorRow
            key={choice.job}
            {...{ choice, canManage }}
            {...writes.stateOf(choice.job)}
            onChoose={(use) => writes.run(choice.job, () => onChoose(choice.job, use))}
          />
        ))}
      </ul>
    </Group>
  )
}

type RowProps = {
  readonly choice: DeckColorChoice
  readonly canManage: boolean
  readonly busy: boolean
  readonly errorMessage: string | null
  readonly onChoose: (use: DeckColorChoice['use']) => void
}

/**
 * The button works as a toggle and its label names what a click will do, not what holds now: with
 * `use` at `decks` it offers the guideline's color and sends `guideline`. The row doesn't flip its
 * own state, so it keeps showing the old choice until the prop changes. Its hidden text adds the
 * job, which tells the page button from the card button for a screen reader.
 */
function BrandKitDeckColorRow({ choice, canManage, busy, errorMessage, onChoose }: RowProps) {
  const usesDecks = choice.use === 'decks'
  const busyReason = busy ? BRAND_KIT_PREFERENCES_BUSY_REASON : null
  const button = (
    <FoundationButton
      size="sm"
      disabledReason={canManage ? busyReason : BRAND_KIT_DECK_COLOR_DENIED_REASON}
      onClick={() => onChoose(usesDecks ? 'guideline' : 'decks')}
    >
      {usesDecks ? BRAND_KIT_DECK_COLOR_USE_GUIDELINE_LABEL : BRAND_KIT_DECK_COLOR_USE_DECKS_LABEL}
      <span className="sr-only">{srOnlySentence(BRAND_KIT_DECK_COLOR_JOB_LABEL[choice.job])}</span>
    </FoundationButton>
  )
  return (
    <ActionRow testId="cortex-brand-kit-deck-color-choice" busy={busy} actions={button}>
      <p data-testid="cortex-brand-kit-deck-color-codes">
        <ColorCode label={BRAND_KIT_DECK_COLOR_GUIDELINE_LABEL} hex={choice.guideline.hex} />
        <ColorCode label={BRAND_KIT_DECK_COLOR_DECKS_LABEL} hex={choice.decks.hex} />
      </p>
      <p data-testid="cortex-brand-kit-deck-color-sentence">{brandKitDeckColorLine(choice)}</p>
      {errorMessage && (
        <p role="alert" data-testid="cortex-brand-kit-deck-color-error" className="text-destructive">
          {errorMessage}
        </p>
      )}
    </ActionRow>
  )
}

/**
 * For job `page`, label `Paper`, guideline `#FFFFFF`, decks `#F5F5F5`, a `deckCount` of 3 and
 * `use` at `decks`, this gives "Your guideline says pages are Paper (#FFFFFF), but all 3 of your
 * decks use #F5F5F5. Decks use #F5F5F5."
 */
function brandKitDeckColorLine({ job, guideline, decks, use }: DeckColorChoice): string {
  const jobs = BRAND_KIT_DECK_COLOR_JOB_PLURAL[job]
  // A label of nothing but spaces trims to an empty text and counts as no label, so the hex stands
  // alone without brackets.
  const label = guideline.label?.trim()
  const written = label ? `${label} (${guideline.hex})` : guideline.hex
  const decksUse = decks.deckCount === 1 ? 'your 1 deck uses' : `all ${decks.deckCount} of your decks use`
  const held = use === 'decks' ? `Decks use ${decks.hex}.` : `You chose the guideline's colour for ${jobs}.`
  return `Your guideline says ${jobs} are ${written}, but ${decksUse} ${decks.hex}. ${held}`
}
