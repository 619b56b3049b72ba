/*
 * Decides whether a file can go into a brand kit and words the refusal if not. One table of kinds
 * feeds the extension map, the chooser's filter, the drop zone's text and the type check, so they
 * can't drift apart. A check first resolves the file's type, then tests kind, emptiness and size
 * in that order.
 */
import { bareMimeType, extensionOf } from '../../../../bridge/cortex/cortex-upload'

const MAX_FILE_MB = 20

/** The files that a brand kit takes. The checks, the file chooser and the drop zone's line all follow this table. */
const FILE_KINDS = [
  { name: 'PDF', mimeType: 'application/pdf', extensions: ['pdf'] },
  {
    name: 'PPTX',
    mimeType: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
    extensions: ['pptx'],
  },
  { name: 'TXT', mimeType: 'text/plain', extensions: ['txt'] },
  { name: 'MD', mimeType: 'text/markdown', extensions: ['md'] },
  { name: 'SVG', mimeType: 'image/svg+xml', extensions: ['svg'] },
  { name: 'PNG', mimeType: 'image/png', extensions: ['png'] },
  { name: 'JPG', mimeType: 'image/jpeg', extensions: ['jpg', 'jpeg'] },
]

const BRAND_KIT_EXTENSION_TO_MIME = new Map(
  FILE_KINDS.flatMap(({ mimeType, extensions }) => extensions.map((extension) => [extension, mimeType] as const)),
)

/**
 * `join` without an argument puts commas between the items, giving `.pdf,.pptx,.txt` and so on,
 * with both `.jpg` and `.jpeg`.
 */
export const BRAND_KIT_UPLOAD_ACCEPT = [...BRAND_KIT_EXTENSION_TO_MIME.keys()]
  .map((extension) => `.${extension}`)
  .join()
export const BRAND_KIT_DROP_TYPES = `${FILE_KINDS.map(({ name }) => name).join(', ')}, up to ${MAX_FILE_MB} MB each`

type FileFacts = { readonly name: string; readonly type: string; readonly size: number }

/** The declared type, or the extension's where the system declared nothing useful. */
export function resolveBrandKitMime({ name, type }: FileFacts): string {
  const declared = bareMimeType(type)
  // A useful declared type wins over the extension: `a.pdf` declared as `image/png` counts as a
  // PNG. `notes.md` declared as `application/octet-stream` falls through and becomes
  // `text/markdown`.
  if (declared && declared !== 'application/octet-stream') return declared
  return BRAND_KIT_EXTENSION_TO_MIME.get(extensionOf(name)) ?? declared
}

export function brandKitFileRejection(file: FileFacts): string | null {
  if (!FILE_KINDS.some(({ mimeType }) => mimeType === resolveBrandKitMime(file)))
    return "This kind of file can't be used."
  if (file.size === 0) return 'The file is empty.'
  // The limit is 20 × 1,048,576 = 20,971,520 bytes, and a file of exactly that size is accepted.
  return file.size > MAX_FILE_MB * 2 ** 20 ? `The file is larger than ${MAX_FILE_MB} MB.` : null
}
