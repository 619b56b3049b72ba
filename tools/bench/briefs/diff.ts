import { computeLineDiffLines } from '../../../src/web_parts/briefs/diff/line-diff'
import { type Figure, median, timeOf } from '../figure'

/** A text in which every twentieth line has changed, against one of a tenth of its length. */
export async function measure(): Promise<Figure[]> {
  const value = await diffMs(20_000)
  const baseline = { name: 'of 2,000', value: await diffMs(2_000) }
  return [{ name: 'The diff of 20,000 lines with scattered changes', unit: 'ms', value, baseline }]
}

async function diffMs(lineCount: number): Promise<number> {
  const before = Array.from({ length: lineCount }, (_, at) => (at % 2 ? '' : `Seat ${at} was measured twice.`))
  const after = before.map((line, at) => (at % 20 ? line : `${line} It rang.`))
  const times: number[] = []
  for (let round = 0; round < 15; round++) times.push(await timeOf(() => computeLineDiffLines(before, after)))
  return median(times)
}
