/*
 * Puts together one folder of starting documents as plain outline data, without reading or writing
 * a file. The optional third argument of `doc` marks how an entry came in: a `url` for an import,
 * a `lostType` for a file that wasn't kept, and nothing where the extension in the name already
 * tells that it was uploaded. The guidelines refer to their picture through the exported constant,
 * so the text and whoever supplies the picture agree on one name.
 */
import { stableId } from '../../company/stable-id'
import { doc, folder } from './outline'

/** The picture in the reading copy of "Hall design guidelines". */
export const GUIDELINES_PICTURE_FILE = `${stableId('cortex', 'guidelines picture')}.png`

/**
 * The result goes in as the third argument of `doc`, which spreads it over the entry and so sets
 * `url`. `kind` is the path segment before `/d/`, here `document` or `presentation`, and `id` the
 * one after it.
 */
const google = (kind: string, id: string) => ({ url: `https://docs.google.com/${kind}/d/${id}/edit` })

/**
 * A file for every path through the document reader. The uploads' bytes are in `files/sample-files.ts`, and what Google
 * answers for the others is in `files/google-files.ts`.
 */
export const FILE_DOCUMENTS = folder('Reports and data', [
  doc('Measurement report.pdf', 'The hall rings for 1.6 seconds at middle frequencies, against a target of 2.0.'),
  doc('Noise logbook.pdf', 'Three hundred nights beside the ring road, one to a page.'),
  doc('Level recorder strip.pdf', 'A decay of the old hall, written by pen in 1987.'),
  doc('Damaged datasheet.pdf', 'The panel absorbs 85 percent of the sound at 1 kHz.'),
  doc('Supplier catalogue', 'Ceiling panels, baffles and wall absorbers, with last year’s prices.', {
    lostType: 'application/pdf',
  }),
  doc('Seat by seat.csv', 'Every measurement of the last hall survey, by seat and octave band.'),
  doc(
    'Hall design guidelines',
    `A good hall is narrow, tall and a little irregular. These are the rules that we break only with a reason.

## Shape

Keep the side walls within 25 metres of each other, so that their reflections arrive early.

![A narrow hall from above, with the stage at the left](${GUIDELINES_PICTURE_FILE})

## Volume

| Use | Volume per seat |
| --- | --- |
| Speech | 4 m³ |
| Opera | 7 m³ |
| Symphony | 10 m³ |`,
    google('document', 'tidewell-hall-guidelines'),
  ),
  doc(
    'Architect’s comments',
    'The canopy may hang no lower than nine metres.',
    google('document', 'architect-comments'),
  ),
  doc('Fee review', 'Fees by work stage, and where we ran over.', google('presentation', 'tidewell-fee-review')),
  doc(
    'Twenty years in pictures',
    'Every room that we have worked on.',
    google('presentation', 'tidewell-twenty-years'),
  ),
])
