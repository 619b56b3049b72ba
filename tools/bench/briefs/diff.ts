import { computeLineDiffLines } from '../../../src/web_parts/briefs/diff/line-diff'
import type { Figure } from '../figure'

const LINES_IN_ALL = 1_000_000

/** A text in which every twentieth line has changed, against one of a tenth of its length. */
export async function measure(): Promise<Figure[]> {
  diffMs(5_000) // Until the compiler has optimised the diff, which would otherwise count against the first size.
  const value = diffMs(20_000)
  const baseline = { name: 'of 2,000', value: diffMs(2_000) }
  return [{ name: 'The diff of 20,000 lines with scattered changes', unit: 'ms', value, baseline }]
}

function diffMs(lineCount: number): number {
  const before = Array.from({ length: lineCount }, (_, at) => (at % 2 ? '' : `Seat ${at} was measured twice.`))
  const after = before.map((line, at) => (at % 20 ? line : `${line} It rang.`))

  // Processor time over equal work: on a busy machine a long diff is interrupted, and a short one is not.
  const rounds = LINES_IN_ALL / lineCount
  const start = process.cpuUsage()
  for (let round = 0; round < rounds; round++) computeLineDiffLines(before, after)
  const { user, system } = process.cpuUsage(start)
  return (user + system) / 1_000 / rounds
}
