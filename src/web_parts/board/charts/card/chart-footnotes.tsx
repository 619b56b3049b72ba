import { type ReactNode, useEffect, useEffectEvent, useId, useMemo } from 'react'
import { FootnoteLinesProvider, useFootnoteLines, useFootnoteSink } from '../../contract/card-surroundings'

interface ChartFootnotesProps {
  readonly lines: readonly string[]
  readonly children: ReactNode
}

/** Gives the card inside it footnotes, after those from further out. Each line stands once. */
export function ChartFootnotes({ lines, children }: ChartFootnotesProps) {
  const id = useId()
  const merged = useSameLines([...new Set([...useFootnoteLines(), ...lines])])
  const sink = useFootnoteSink()
  const publish = useEffectEvent((published: readonly string[] | null) => sink?.(id, published))
  useEffect(() => {
    publish(merged.length > 0 ? merged : null)
    return () => publish(null)
  }, [merged])
  return <FootnoteLinesProvider value={merged}>{children}</FootnoteLinesProvider>
}

/** The same list for as long as its lines are the same. */
function useSameLines(lines: readonly string[]): readonly string[] {
  const key = JSON.stringify(lines)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the lines.
  return useMemo(() => lines, [key])
}
