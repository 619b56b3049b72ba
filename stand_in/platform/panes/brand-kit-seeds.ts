/*
 * Supplies what the first brand kit is made of: source files with their text, the findings a deck
 * contributes, the colour choices between guideline and deck, and the proposals that wait for a
 * decision. The source texts go through the same reading as an added file, so changing a line here
 * changes the generated kit. The hex codes tie the tables together: a choice or a colour proposal
 * takes effect only while its guideline or starting hex is among the kit's colours.
 */
import type { DeckColorChoice, DeckDevice } from '../../../src/web_parts/panes/brand-kit/record/brand-kit-facts'

/**
 * The tables below refer to sources by file name, so these constants keep them in step with
 * `SOURCE_SEEDS`.
 */
const GUIDELINE = 'Guideline.md'
const DECK = 'Board deck.pptx'

/**
 * The order counts, since the first colour to ask for a role gets it. Deep water takes `accent`,
 * so Signal, which asks for it later, is filed under `core` with a note. Each statement needs a
 * line of its own, because the patterns match from the start of a line.
 */
const GUIDELINE_TEXT = `
Background: Paper #FFFFFF
Surface: Chalk #F1EFE8
Text: Ink #000000
Accent: Deep water #14606E
Core: Oak #C98D4B
Muted: Slate #66737A
Accent: Signal #E4572E
Display font: Fraunces
Body font: Calibri
Voice: Give the number, then what it means for the room.
Voice: Write for an architect in a hurry.
Voice: Say what we measured, also when it is unwelcome.
Layout: One finding on each page.
Layout: Charts run the full width, with their unit in the title.
`

/**
 * The logos exercise the reading as well. `Logo dark.svg` gets the variant `dark` from its name,
 * and its Lora competes with Fraunces for the display font, which is recorded as a difference. The
 * fills repeat hex codes of the guideline and so add no colours.
 */
export const SOURCE_SEEDS = [
  { fileName: GUIDELINE, text: GUIDELINE_TEXT },
  { fileName: DECK, text: '' },
  { fileName: 'Logo dark.svg', text: '<svg><text font-family="Lora" fill="#14606E">Tidewell</text></svg>' },
  { fileName: 'Mark.svg', text: '<svg><circle r="8" fill="#C98D4B"/></svg>' },
]

/** What every deck is taken to show. Between them, the devices have every outcome. */
// biome-ignore format: a table
export const DECK_DEVICES: DeckDevice[] = [
  device('label', 'A small accent label sits above each title.', [2, 3, 5], { colorRole: 'accent' }),
  device('label', 'A grey label names the section.', [4], { colorRole: 'muted' }),
  device('table', 'Tables have a dark header row in capitals.', [6, 7], { colorRole: 'text', textCase: 'upper' }),
  device('rule', 'A hairline runs down the left edge.', [3], { edge: 'left' }),
  device('number', 'Figures over the limit are red.', [8], { colorRole: 'negative' }),
  device('card', 'Cards may have an oak edge.', [9], { edge: 'top', confidence: 'notSure' }),
  device('closing', 'The last slide shows only the wordmark.', [12], { closingKind: 'wordmark' }),
  device('footer', 'The footer holds the page number.', [2, 3], { contents: ['pageNumber'] }),
]

// biome-ignore format: a table
export const DECK_COLOR_CHOICES: DeckColorChoice[] = [
  { job: 'page', use: 'guideline', guideline: { hex: '#FFFFFF', label: 'Paper', sourceFileName: GUIDELINE },
    decks: { hex: '#FBFAF6', deckCount: 1, sourceFileName: DECK } },
  { job: 'card', use: 'decks', guideline: { hex: '#F1EFE8', label: 'Chalk', sourceFileName: GUIDELINE },
    decks: { hex: '#DDE9EA', deckCount: 1, sourceFileName: DECK } },
]

// biome-ignore format: a table
export const PROPOSAL_SEEDS = [
  { key: 'summary-first', sentence: 'Open every report with a one-slide summary.', evidenceDeckCount: 6 },
  { key: 'octave-bands', sentence: 'Show results by octave band, never as one figure.', evidenceDeckCount: 4 },
  { key: 'muted', sentence: 'Use a darker muted colour.', evidenceDeckCount: 3,
    kitRole: 'muted', fromLabel: 'Slate', fromColour: '#66737A', toColour: '#4B5B63' },
]

/**
 * The id joins the kind and the first slide, as in `label-2` and `label-4`, so two devices of one
 * kind must start on different slides.
 */
function device(
  kind: DeckDevice['kind'],
  sentence: string,
  slideNumbers: number[],
  more: Partial<DeckDevice>,
): DeckDevice {
  const citations = [{ sourceFileName: DECK, slideNumbers }]
  // `more` is spread last so that it can override the default confidence, as the card does with
  // `notSure`.
  return { id: `${kind}-${slideNumbers[0]}`, kind, sentence, citations, confidence: 'sure', ...more }
}
