const LINE_EVERY_MS = 60_000
const CLEAR_LINE = '\r\x1b[K'

const counts = new Map<string, string>()
const inTerminal = process.stdout.isTTY
if (!inTerminal) setInterval(() => counts.size > 0 && console.log(countsLine()), LINE_EVERY_MS).unref()

/** In a terminal, the last line counts what each step has done. Elsewhere such a line comes once a minute. */
export function showCount(step: string, count: string | null) {
  if (count) counts.set(step, `${step} ${count}`)
  else counts.delete(step)
  if (inTerminal) process.stdout.write(CLEAR_LINE + countsLine())
}

/** Prints above the line of counts. */
export function print(text: string) {
  if (inTerminal) process.stdout.write(CLEAR_LINE)
  console.log(text)
  if (inTerminal) process.stdout.write(countsLine())
}

const countsLine = () => [...counts.values()].join(', ')
