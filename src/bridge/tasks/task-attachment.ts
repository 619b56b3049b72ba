export type TaskAttachment = {
  readonly id: string
  /** "url" for a link. Anything else is a file. */
  readonly kind: string
  readonly name: string | null
  readonly sizeBytes: number | null
}
