export const BRAND_KIT_BUCKET = 'brand-kit'

/** A file for the brand kit, with the signed upload that the platform issued for it. */
export type BrandKitUpload = {
  /** Where the upload began. */
  readonly workspaceId: string
  readonly bucket: string
  readonly storagePath: string
  readonly token: string
  readonly mimeType: string
  readonly bytes: Uint8Array<ArrayBuffer>
}
