// The uploads of the starting content that hold more than their own text.
import { barChart, scannedPicture, writePdf } from './write-pdf'

const BANDS = ['63', '125', '250', '500', '1k', '2k', '4k', '8k']
/**
 * Seconds, paired with BANDS by position: 1.6 belongs to both 500 and 1k. The chart and the seat
 * table rely on both lists having the same length.
 */
const REVERBERATION = [2.1, 1.9, 1.7, 1.6, 1.6, 1.4, 1.1, 0.8]
const AREAS = ['Stalls', 'Side gallery', 'Balcony', 'Choir']
/**
 * One remark holds a comma and double quotes, which the seat table has to escape. Seven remarks
 * against 24 seats a row fall on different seats from one row to the next.
 */
const REMARKS = [
  '',
  'Clear and warm.',
  '',
  'A late echo comes back from the front of the balcony after about 90 ms. It is strongest with brass, and "smears" fast passages. Measure again once the canopy has been lowered.',
  '',
  'Hum from the lights, about 100 Hz.',
  '',
]

/** By the file's name. */
export const SAMPLE_FILES: Readonly<Partial<Record<string, () => Buffer>>> = {
  'Measurement report.pdf': writeReport,
  'Noise logbook.pdf': () => writeLogbook(300),
  'Level recorder strip.pdf': writeScan,
  'Damaged datasheet.pdf': () => Buffer.from('%PDF-1.4\n1 0 obj\n<< /Type /Cata'),
  'Seat by seat.csv': () => writeSeatTable(1_200),
}

function writeReport(): Buffer {
  // The pages share one frame for their charts, and each list needs one value per band.
  const chartOf = (values: readonly number[]) => barChart(BANDS, values, { x: 64, y: 440, width: 467, height: 200 })
  return writePdf([
    {
      title: 'Harbour Hall: reverberation time',
      text: 'We measured the empty hall from two source positions and eight seats. At middle frequencies it rings for 1.6 seconds, against a target of 2.0. The chart gives seconds by octave band.',
      drawing: chartOf(REVERBERATION),
    },
    {
      title: 'Clarity',
      text: 'Early sound outweighs late sound in every band above 125 Hz. The chart gives C80 in decibels.',
      drawing: chartOf([0.4, 0.9, 1.6, 2.2, 2.5, 3.1, 3.9, 4.6]),
    },
    {
      title: 'Background noise',
      text: 'With the ventilation running, the hall meets NR 20 except at 125 Hz. The chart gives decibels.',
      drawing: chartOf([48, 43, 30, 23, 19, 16, 13, 12]),
    },
  ])
}

/**
 * The level runs from 35 to 43 dB and then starts over: Night 9 says 43, Night 10 says 35 again.
 */
export function writeLogbook(nights: number): Buffer {
  return writePdf(
    Array.from({ length: nights }, (_, night) => ({
      title: `Night ${night + 1}`,
      text: `The level stayed below ${35 + (night % 9)} dB from ten in the evening until six in the morning.`,
    })),
  )
}

/** A pen's trace on squared paper. The page has no text: without its picture it is blank. */
function writeScan(): Buffer {
  const drawing = scannedPicture(420, 300, { x: 60, y: 440, width: 475, height: 340 }, (x, y) => {
    // The trace stays near 40 up to x = 80, climbs 0.9 per step and levels off at 260 from about x
    // = 325. The two sines add a wobble of at most 8 either way.
    const level = Math.min(260, 40 + Math.max(0, x - 80) * 0.9) + Math.sin(x / 3) * 3 + Math.sin(x / 7.3) * 5
    // Ruled lines lie 30 apart and are dotted, with every third point set.
    const isRuled = (x % 30 === 0 && y % 3 === 0) || (y % 30 === 0 && x % 3 === 0)
    // Within 420 by 300, the multiples of 419 and 299 are just the first and last column and row,
    // which gives the border.
    return isRuled || Math.abs(y - level) < 2 || x % 419 === 0 || y % 299 === 0
  })
  return writePdf([{ title: '', text: '', drawing }])
}

export function writeSeatTable(seats: number): Buffer {
  const header = ['Seat', 'Area', 'Remarks', ...BANDS.map((band) => `T30 ${band} (s)`), 'C80 (dB)', 'Measured by']
  // Seats count from 0, with 24 to a row and 120 to an area: seat 130 becomes “Row 6 seat 11” in
  // the Side gallery. After 480 seats the areas start over.
  const rows = Array.from({ length: seats }, (_, seat) => [
    `Row ${Math.floor(seat / 24) + 1} seat ${(seat % 24) + 1}`,
    AREAS[Math.floor(seat / 120) % AREAS.length],
    `"${REMARKS[seat % REMARKS.length]?.replaceAll('"', '""')}"`,
    ...REVERBERATION.map((seconds, band) => (seconds + Math.sin(seat * 1.7 + band) * 0.12).toFixed(2)),
    (2 + Math.cos(seat) * 1.5).toFixed(1),
    seat % 5 === 0 ? 'Lucía' : 'Tomasz',
  ])
  // The remark is the one quoted cell, so the other cells must stay free of commas and quotes.
  // Each line ends in CRLF, the last one too.
  return Buffer.from([header, ...rows].map((row) => `${row.join(',')}\r\n`).join(''))
}
