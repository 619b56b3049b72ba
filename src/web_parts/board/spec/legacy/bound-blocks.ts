import { type A2uiBoundSource, isRecord, readBoundSource } from '../../contract/bound-answer'

/** What the server bound to the blocks of a page, in their order. `null` when the value holds no such list. */
export function parsePrintBoundBlocks(value: unknown): readonly A2uiBoundSource[] | null {
  if (!isRecord(value) || !Array.isArray(value.blocks)) return null
  // Blocks and results are matched by place, so one that can't be read keeps its own.
  return value.blocks.map((block) => readBoundSource(block) ?? { ok: false, error: 'bind failed' })
}
