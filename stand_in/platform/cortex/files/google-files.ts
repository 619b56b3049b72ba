// What Google holds for the mirrored documents.
import type { StoredDocument } from '../create-library'

type GoogleFile = {
  /** Why a deck has no PDF export. A private one can still be read through the connector. */
  readonly exportRefusal?: 'private' | 'too_large'
  /** The owner stopped sharing it before a reading copy was made. */
  readonly isAccessLost?: boolean
}

/** By the id in the file's address. Every other file is public and in good order. */
const GOOGLE_FILES: Readonly<Partial<Record<string, GoogleFile>>> = {
  'tidewell-fee-review': { exportRefusal: 'private' },
  'tidewell-twenty-years': { exportRefusal: 'too_large' },
  'architect-comments': { isAccessLost: true },
}

/** Every deck's slides. */
export const SLIDES = [
  'Who we are',
  'How a room sounds',
  'The room today',
  'What we measured',
  'What the audience hears',
  'What the players hear',
  'The target',
  'Option one: banners',
  'Option two: a canopy',
  'Option three: a new ceiling',
  'What we recommend',
  'Fee and schedule',
]

const WEEKS = Array.from({ length: 40 }, (_, week) => `Week ${week + 1}`)

/** Every sheet's tabs: two small ones, one larger than an export holds, and an empty one. */
export const SHEET: Readonly<Record<string, readonly (readonly string[])[]>> = {
  Open: [
    ['Tender', 'Due', 'Fee', 'Chance'],
    ['Town library reading room', '14 March', '18,000', '60%'],
    ['School sports hall', '2 April', '12,500', '40%'],
    ['Radio drama studio', '30 April', '46,000', '25%'],
  ],
  Won: [
    ['Tender', 'Signed', 'Fee'],
    ['Chamber music hall', '9 January', '64,000'],
  ],
  Hours: [
    ['Bid', ...WEEKS],
    ...Array.from({ length: 240 }, (_, bid) => [
      `Bid ${bid + 1}`,
      ...WEEKS.map((_, week) => `${(bid * 7 + week * 3) % 13}`),
    ]),
  ],
  'Next year': [],
}

export function googleFileOf({ source }: StoredDocument): GoogleFile {
  const id = source.kind === 'link' ? /\/d\/([\w-]+)/.exec(source.url)?.[1] : undefined
  return GOOGLE_FILES[id ?? ''] ?? {}
}

export const googleSyncStateOf = (document: StoredDocument) =>
  googleFileOf(document).isAccessLost ? 'access_lost' : 'synced'
