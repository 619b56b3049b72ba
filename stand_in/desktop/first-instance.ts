import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Says whether this is the only process with that data. If it isn't, the first one is told of this start. */
export function isFirstInstance(userData: string, onLaterStart: () => void): boolean {
  const file = join(userData, 'first-instance')
  const first = runningHost(file)
  if (first) {
    process.kill(first, 'SIGUSR2')
    return false
  }
  mkdirSync(userData, { recursive: true })
  writeFileSync(file, String(process.pid))
  process.on('SIGUSR2', onLaterStart)
  return true
}

/** Its number may have gone to another program since, which the signal would end. */
function runningHost(file: string): number | null {
  try {
    const id = readFileSync(file, 'utf8')
    return readFileSync(`/proc/${id}/cmdline`, 'utf8').includes('take-electrons-place') ? Number(id) : null
  } catch {
    return null // Nobody was first, or they are gone.
  }
}
