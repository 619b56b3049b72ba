/** One piece of a streamed answer. The page chose `requestId`; `seq` counts from 0; a piece of kind "ended" is the last. */
export type StreamMessage<Piece extends { readonly kind: string }> = {
  readonly requestId: string
  readonly seq: number
  readonly piece: Piece
}
