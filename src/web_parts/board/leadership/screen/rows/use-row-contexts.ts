import { useMemo } from 'react'
import type { BoardValueContext } from '../cells/board-value-context'

/**
 * What the cells of each row get, by its place. Changes are stored by key: those of a person on two lines of the sheet
 * belong to the first one. The other shows its own line, and can't be changed.
 */
export function useRowContexts(keys: readonly string[], ctx: BoardValueContext, sharedKeyTip: string) {
  const places = useMemo(() => new Map(keys.map((key, at) => [key, at] as const).toReversed()), [keys])
  const repeatedCtx = useMemo(
    () => ({ ...ctx, marks: {}, editor: null, tip: ctx.editor ? sharedKeyTip : ctx.tip }),
    [ctx, sharedKeyTip],
  )
  return (key: string, at: number): BoardValueContext => (places.get(key) === at ? ctx : repeatedCtx)
}
