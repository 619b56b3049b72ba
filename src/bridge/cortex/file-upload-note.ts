/** A file that somebody is adding, until its outcome is known. */
export type FileUploadNote = {
  readonly uploadId: string
  readonly fileName: string
  /** Empty for somebody who hasn't chosen a workspace. */
  readonly workspaceId: string
}
