export const MAX_ATTACHMENT_BYTES = 20 * 1_048_576
/** All files of a message cross the bridge in one call. */
export const MAX_ATTACHMENTS_PER_MESSAGE = 5

/** No SVG: it can contain script. */
export const SHOWN_IMAGE_MIME_TYPES: readonly string[] = ['image/png', 'image/jpeg', 'image/webp', 'image/gif']

/** Systems disagree about these types (Windows calls a CSV file a spreadsheet), so the name counts too. */
const DOCUMENT_TYPES = [
  { extension: '.csv', mimeType: 'text/csv' },
  { extension: '.pdf', mimeType: 'application/pdf' },
  { extension: '.xlsx', mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet' },
]
const ATTACHABLE_TYPES = [...SHOWN_IMAGE_MIME_TYPES, ...DOCUMENT_TYPES.map(({ mimeType }) => mimeType)]

/** The `accept` of a file input. */
export const ATTACHMENT_ACCEPT = [...ATTACHABLE_TYPES, ...DOCUMENT_TYPES.map(({ extension }) => extension)].join()

/** A file as a page hands it over with a message. */
export type ChatFile = {
  readonly fileName: string
  readonly mimeType: string
  readonly bytes: Uint8Array<ArrayBuffer>
}

/** Nothing was sent. `fileName` is null when the server didn't say which file it refused. */
export type NotAttached = {
  readonly status: 'not-attached'
  readonly fileName: string | null
  readonly reason: 'unsupported' | 'too-large' | 'failed'
}

export function resolveAttachmentMimeType(fileName: string, reportedType: string): string {
  const name = fileName.toLowerCase()
  const known = DOCUMENT_TYPES.find(({ extension, mimeType }) => reportedType === mimeType || name.endsWith(extension))
  return known?.mimeType ?? reportedType
}

export const isAttachableMimeType = (mimeType: string) => ATTACHABLE_TYPES.includes(mimeType)
