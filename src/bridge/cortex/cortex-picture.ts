const UUID = '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}'
const FILE = `${UUID}\\.(?:png|jpg|webp)`

export const CORTEX_PICTURE_MAX_BYTES = 4 * 1_048_576
export const CORTEX_PICTURE_FILE = new RegExp(`^${FILE}$`)
/** How a document's text names a picture that was pasted into it: by its owner's id and its file. */
const CORTEX_PICTURE_SRC = new RegExp(`^/api/attachments/images/doc/(${UUID})/(${FILE})$`)

export type CortexPictureRef = { readonly documentId: string; readonly file: string }

export function cortexPictureOf(src: string | null | undefined): CortexPictureRef | null {
  const [, documentId, file] = CORTEX_PICTURE_SRC.exec(src ?? '') ?? []
  return documentId && file ? { documentId, file } : null
}
