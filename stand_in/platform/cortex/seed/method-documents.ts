/*
 * Writes out the documents whose markdown has to refer to something besides itself. Widgets and
 * the floor plan get their ids from `stableId` first, and the template strings then insert them,
 * so the constants have to stand above the list that uses them. The exported constants let other
 * code attach the picture and the widget code under the same ids. A document's own id isn't known
 * at this point, which is why the picture's path carries `OWN_ID` until something replaces it.
 */
import { buildWidgetEnvelope } from '../../../../src/bridge/markdown/widget-envelopes'
import { stableId } from '../../company/stable-id'
import { doc, type Entry, OWN_ID } from './outline'

/**
 * The field guide's image path ends in this name, right after `OWN_ID`. A picture stored under
 * another name would leave that image without a source.
 */
export const FLOOR_PLAN_FILE = `${stableId('cortex', 'floor plan')}.png`

/** The widgets that these documents hold. Their code is in the widgets domain. */
export const CALCULATOR = { widgetId: stableId('cortex', 'calculator'), slug: 'sabine-calculator' }
/**
 * The slug is the title of the document that holds the widget, in lower case and with a hyphen:
 * "Survey week" becomes `survey-week`.
 */
export const CHECKLIST = { widgetId: stableId('cortex', 'checklist'), slug: 'survey-week' }
/**
 * Shares its slug with `CHECKLIST`, because both stand in the same document. Only `widgetId` tells
 * the two apart.
 */
export const ACTIVITY_CHART = { widgetId: stableId('cortex', 'activity chart'), slug: 'survey-week' }

/** Documents that hold more than plain text: every kind of block, a picture, a widget, a file that wasn't kept. */
export const METHOD_DOCUMENTS: readonly Entry[] = [
  doc(
    'Field guide to room surveys',
    `A survey tells us how a room sounds before anybody changes it. Done well, it takes **half a day** and settles every argument that follows. This guide is what we wish we had known on our first one.

## Before you leave

Agree on a time when the room is empty and the ventilation can be switched off. Read the [travel policy](/cortex/travel-policy) if the site is more than two hours away.

- [x] Book the sound source and two microphones
- [x] Check the calibration certificates
- [ ] Ask for plans and a section of the room

> Walk through the room and clap before you unpack anything. If the numbers later disagree with your ears, suspect the numbers first.

## Where the microphones go

Use two source positions and at least eight microphone positions, each a metre from the nearest wall.

![Eight microphone positions in two rows, with the source at the left](/api/attachments/images/doc/${OWN_ID}/${FLOOR_PLAN_FILE})

### In a hall with a balcony

1. Measure the stalls first, from front to back.
2. Add two positions *under* the balcony.
3. Finish with the last row upstairs.

## What good looks like

| Room | Volume | Target T30 | Background |
| --- | --- | --- | --- |
| Classroom | 200 m³ | 0.5 s | 35 dB |
| Lecture theatre | 1,500 m³ | 0.9 s | 30 dB |
| Chamber music hall | 4,000 m³ | 1.6 s | 20 dB |

## Naming the files

Name every recording after its source and microphone, such as \`S1-M4.wav\`, and keep one folder for each day:

\`\`\`text
2026-03-07 main hall/
  S1-M1.wav
  S1-M2.wav
  background.wav
\`\`\`

---

Something missing? Write to [the lab](mailto:lab@tidewell.example).`,
    { usedBy: ['Report writer'], category: 'Acoustics' },
  ),
  doc(
    'Sabine calculator',
    `A first guess at how long a room rings, from its volume and its absorption.

${buildWidgetEnvelope(CALCULATOR.widgetId)}

It overestimates in very dry rooms.`,
  ),
  doc(
    'Survey week',
    `Tick things off as they go into the van. Everybody sees the same list.

${buildWidgetEnvelope(CHECKLIST.widgetId)}

## Who is helping

The agents draft each report while we drive back.

${buildWidgetEnvelope(ACTIVITY_CHART.widgetId)}

Ask Priya if a day looks too quiet.`,
  ),
  doc('Acoustics for architects', 'Twelve slides on why hard, parallel walls are never a good idea.', {
    lostType: 'application/vnd.ms-powerpoint',
  }),
]
