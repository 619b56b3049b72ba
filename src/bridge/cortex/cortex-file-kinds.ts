/*
 * Settles what a document was made from by asking one piece of evidence after another: the MIME
 * type, the link's host, the extension in the link, then the one in the storage path. The first
 * lookup that gives a kind ends the search, and text is the fallback, so every source gets a kind.
 * The tables are written kind by kind and turned into maps from name to kind as the module loads.
 */
import { AUDIO, bareMimeType, extensionOf, VIDEO } from './cortex-upload'

/** What a document was made from. It decides the icon, and how the reader shows it. */
export const CORTEX_FILE_KINDS = [
  'pdf',
  'word',
  'csv',
  'image',
  'video',
  'markdown',
  'presentation',
  'google-doc',
  'google-sheet',
  'google-slide',
  'drive',
] as const
export type CortexFileKind = (typeof CORTEX_FILE_KINDS)[number]

export const CORTEX_FILE_KIND_LABELS: Readonly<Record<CortexFileKind, string>> = {
  pdf: 'PDF',
  word: 'Word document',
  csv: 'Spreadsheet',
  image: 'Image',
  video: 'Video',
  markdown: 'Text document',
  presentation: 'Presentation',
  'google-doc': 'Google Docs',
  'google-sheet': 'Google Sheets',
  'google-slide': 'Google Slides',
  drive: 'Google Drive file',
}

const CORTEX_FILE_KIND_FALLBACK = 'markdown'

/**
 * Built while the module loads, and kindsBy reads CORTEX_FILE_KINDS, so that list has to stay
 * above the tables.
 */
const MIME_EXACT = kindsBy({
  pdf: ['application/pdf'],
  word: ['application/msword'],
  csv: ['text/csv', 'application/csv', 'application/vnd.ms-excel'],
  video: VIDEO,
  presentation: ['application/vnd.ms-powerpoint', 'application/vnd.apple.keynote'],
  // Audio has no player: its description is shown as text.
  markdown: ['text/markdown', 'text/plain', ...AUDIO],
  'google-doc': ['application/vnd.google-apps.document'],
  'google-sheet': ['application/vnd.google-apps.spreadsheet'],
  'google-slide': ['application/vnd.google-apps.presentation'],
  drive: ['application/vnd.google-apps.folder'],
})
/**
 * Asked only after MIME_EXACT, which has already taken the Google document, sheet and slide types;
 * the remaining Google types become "drive".
 */
const MIME_CONTAINS = [
  ['wordprocessingml', 'word'],
  ['spreadsheetml', 'csv'],
  ['presentationml', 'presentation'],
  ['vnd.google-apps', 'drive'],
] as const
const EXTENSIONS = kindsBy({
  pdf: ['pdf'],
  word: ['doc', 'docx', 'rtf'],
  csv: ['csv', 'tsv', 'xls', 'xlsx'],
  presentation: ['ppt', 'pptx', 'key'],
  image: ['png', 'jpg', 'jpeg', 'gif', 'webp', 'svg', 'heic'],
  video: ['mp4', 'webm', 'mov'],
  markdown: ['mp3', 'm4a', 'md', 'markdown', 'txt'],
})
const GOOGLE_DOCS_PATHS = kindsBy({
  'google-doc': ['document'],
  'google-sheet': ['spreadsheets'],
  'google-slide': ['presentation'],
})

type FileSource = {
  readonly mimeType?: string | null
  readonly sourceUrl?: string | null
  readonly storagePath?: string | null
}

export function resolveCortexFileKind({ mimeType, sourceUrl, storagePath }: FileSource): CortexFileKind {
  return (
    fromMime(mimeType ?? '') ??
    fromUrl(sourceUrl ?? '') ??
    fromPath(sourceUrl ?? '') ??
    fromPath(storagePath ?? '') ??
    CORTEX_FILE_KIND_FALLBACK
  )
}

function fromMime(mimeType: string): CortexFileKind | undefined {
  const type = bareMimeType(mimeType)
  if (type.startsWith('image/')) return 'image'
  return MIME_EXACT.get(type) ?? MIME_CONTAINS.find(([piece]) => type.includes(piece))?.[1]
}

function fromUrl(link: string): CortexFileKind | undefined {
  if (!URL.canParse(link)) return undefined
  const { hostname, pathname } = new URL(link)
  // The host may be written with a closing dot: "docs.google.com." has to match as well.
  const host = hostname.toLowerCase().replace(/\.$/, '')
  if (host === 'drive.google.com') return 'drive'
  // The whole first segment must match: "/spreadsheets/d/1/edit" gives "spreadsheets", but
  // "/documentary" isn't "document" and finds nothing.
  return host === 'docs.google.com' ? GOOGLE_DOCS_PATHS.get(pathname.toLowerCase().split('/')[1] ?? '') : undefined
}

function fromPath(path: string): CortexFileKind | undefined {
  // Query and fragment go first, or "plan.png?as=a.pdf" would count as a PDF. Cutting at the last
  // slash then keeps a dot in a folder's name from passing for an extension.
  const bare = path.replace(/[?#].*/s, '')
  return EXTENSIONS.get(extensionOf(bare.slice(bare.lastIndexOf('/') + 1)))
}

/** Turns "these names mean this kind" around, for looking a name up. */
function kindsBy(names: Partial<Record<CortexFileKind, readonly string[]>>): ReadonlyMap<string, CortexFileKind> {
  // If two kinds list the same name, the one later in CORTEX_FILE_KINDS wins.
  return new Map(CORTEX_FILE_KINDS.flatMap((kind) => (names[kind] ?? []).map((name) => [name, kind] as const)))
}
