export interface EncodeTarget {
  readonly width: number
  readonly height: number
  readonly type: string
  /** From 0 to 1. */
  readonly quality?: number
}

export interface DecodedImage {
  readonly width: number
  readonly height: number
  /** The result carries its own type, which may not be the one asked for. */
  readonly encode: (target: EncodeTarget) => Promise<Blob>
  readonly release: () => void
}

/** Rejects for a file that it can't read. */
export type EditorImageDecoder = (file: Blob) => Promise<DecodedImage>

/** The bitmap is already turned as its EXIF data says, so a new encoding is upright without it. */
export const browserEditorImageDecoder: EditorImageDecoder = async (file) => {
  const bitmap = await createImageBitmap(file)
  return {
    width: bitmap.width,
    height: bitmap.height,
    encode: (target) => encodeBitmap(bitmap, target),
    release: () => bitmap.close(),
  }
}

async function encodeBitmap(bitmap: ImageBitmap, { width, height, type, quality }: EncodeTarget): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('editor-images: no 2d canvas context')
  context.imageSmoothingQuality = 'high'
  context.drawImage(bitmap, 0, 0, width, height)
  return canvas.convertToBlob({ type, quality })
}
