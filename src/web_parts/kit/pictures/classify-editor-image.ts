import {
  EDITOR_IMAGE_HEIC_MESSAGE,
  type EditorImageRefusal,
  refusal,
  STORED_EDITOR_IMAGE_TYPES,
} from './editor-image-rules'

export const PICTURE_SIGNATURE_BYTES = 64

const INPUT_TYPES = [...STORED_EDITOR_IMAGE_TYPES, 'image/gif'] as const
type InputType = (typeof INPUT_TYPES)[number]

const INPUT_TYPE_BY_EXTENSION = new Map<string, InputType>([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
])
const HEIC_TYPES = ['image/heic', 'image/heif', 'image/heic-sequence', 'image/heif-sequence']
const HEIC_EXTENSIONS = ['heic', 'heif']
const HEIC_BRANDS = ['heic', 'heix', 'hevc', 'hevx', 'heim', 'heis']
const UNSUPPORTED_IMAGE_EXTENSIONS = [...HEIC_EXTENSIONS, 'bmp', 'tif', 'tiff', 'avif', 'svg']

type NamedFile = Pick<File, 'name' | 'type'>

const declaredTypeOf = (file: NamedFile) => file.type.trim().toLowerCase()
const extensionOf = (file: NamedFile) => /\.([a-z0-9]+)$/.exec(file.name.toLowerCase())?.[1] ?? ''

/** The type of a picture that we accept. The name counts only when the file declares no type. */
export function classifyEditorImageInput(file: NamedFile): InputType | null {
  const declared = declaredTypeOf(file)
  const type = declared
    ? INPUT_TYPES.find((known) => known === declared)
    : INPUT_TYPE_BY_EXTENSION.get(extensionOf(file))
  return type ?? null
}

/** Why a file that `classifyEditorImageInput` doesn't accept is refused. */
export function refusalFor(file: NamedFile): EditorImageRefusal {
  const declared = declaredTypeOf(file)
  const isPicture = declared ? declared.startsWith('image/') : UNSUPPORTED_IMAGE_EXTENSIONS.includes(extensionOf(file))
  return isPicture ? unsupportedFormat(file) : refusal('not_an_image')
}

export function unsupportedFormat(file: NamedFile): EditorImageRefusal {
  const isHeic = HEIC_TYPES.includes(declaredTypeOf(file)) || HEIC_EXTENSIONS.includes(extensionOf(file))
  return refusal('unsupported_format', isHeic ? EDITOR_IMAGE_HEIC_MESSAGE : undefined)
}

/** What a file's first bytes say it is: a picture that we take, a HEIC photo, another picture, or none. */
export function pictureBytesOf(head: Uint8Array): 'taken' | 'heic' | 'other' | 'none' {
  const text = String.fromCharCode(...head.subarray(0, PICTURE_SIGNATURE_BYTES))
  const startsWithAny = (...signatures: string[]) => signatures.some((signature) => text.startsWith(signature))
  if (startsWithAny('\x89PNG', '\xff\xd8\xff', 'GIF8')) return 'taken'
  if (text.startsWith('RIFF') && text.startsWith('WEBP', 8)) return 'taken'
  if (text.startsWith('ftyp', 4)) {
    const boxSize = new DataView(head.buffer, head.byteOffset).getUint32(0)
    return ftypBrands(text, boxSize).some((brand) => HEIC_BRANDS.includes(brand)) ? 'heic' : 'other'
  }
  return startsWithAny('BM', 'II*\0', 'MM\0*') ? 'other' : 'none' // BMP, and TIFF in both byte orders.
}

/** The major brand of an ISO media file and, after four bytes of version, its compatible brands. */
function ftypBrands(head: string, boxSize: number): string[] {
  return [head.slice(8, 12), ...(head.slice(16, boxSize).match(/.{4}/gs) ?? [])]
}
