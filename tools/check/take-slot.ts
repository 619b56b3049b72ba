import { createServer } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'

/**
 * How many checks of each kind run on one machine at once, across checkouts. A slot is a listening port, because
 * every system frees that when its process ends, however it ends.
 */
const SLOT_PORTS = {
  full: [24810],
  changed: [24811, 24812, 24813],
  filtered: [24814, 24815],
}
const RETRY_MS = 300
const WAIT_LIMIT_MS = 60 * 60_000

/** Waits for a free slot, and holds it until this process ends. */
export async function takeSlot(kind: keyof typeof SLOT_PORTS) {
  for (let waitedMs = 0; waitedMs < WAIT_LIMIT_MS; waitedMs += RETRY_MS) {
    for (const port of SLOT_PORTS[kind]) if (await tryToListen(port)) return
    if (waitedMs === 0) console.log('Waiting for another check on this machine to finish…')
    await sleep(RETRY_MS)
  }
  throw new Error(`No slot came free in an hour. What is listening on port ${SLOT_PORTS[kind].join(', ')}?`)
}

function tryToListen(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    createServer()
      .once('error', () => resolve(false))
      .listen(port, '127.0.0.1', () => resolve(true))
      .unref()
  })
}
