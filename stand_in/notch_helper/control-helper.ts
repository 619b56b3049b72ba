import { once } from 'node:events'
import { type AddressInfo, createServer, type Socket } from 'node:net'
import { createInterface } from 'node:readline'
import { fileURLToPath } from 'node:url'
import type { HelperCommand } from '../../src/main/floating/native/helper-protocol'

const EXECUTABLE = fileURLToPath(new URL('./notch-helper.mjs', import.meta.url))

/** `silent`: it never gets ready. `no-screen`: it can't place its surface. */
type HelperFault = 'silent' | 'ignores-quit' | 'no-screen'

/** A remote control for the stand-in helpers that are started with its `env`. Requests go to the newest one. */
export async function controlHelper(fault?: HelperFault) {
  /** One entry for each process, oldest first. */
  const runs: { readonly pid: number; readonly commands: HelperCommand[] }[] = []
  const sockets: Socket[] = []
  const server = createServer((socket) => {
    const commands: HelperCommand[] = []
    sockets.push(socket)
    const lines = createInterface(socket).on('line', (line) => {
      const { pid, command } = JSON.parse(line)
      if (command) commands.push(command)
      else runs.push({ pid, commands })
    })
    for (const source of [socket, lines]) source.on('error', () => {}) // A killed helper resets its connection.
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo // It listens on TCP.
  const request = (what: object) => void sockets.at(-1)?.write(`${JSON.stringify(what)}\n`)

  return {
    executable: EXECUTABLE,
    env: { VEMRA_NOTCH_HELPER: EXECUTABLE, STAND_IN_HELPER_PORT: String(port), STAND_IN_HELPER_FAULT: fault },
    runs,
    /** What the newest process was last told to show. */
    view: () => runs.at(-1)?.commands.findLast((command) => command.type === 'show')?.view,
    /** Sends a message to the app, such as a press. */
    say: (message: object) => request({ output: JSON.stringify(message) }),
    write: (nonsense: string) => request({ output: nonsense }),
    die: () => request({ exitCode: 1 }),
    /** Also ends every helper that is still running. */
    stop() {
      for (const socket of sockets) socket.destroy()
      server.close()
    },
  }
}

export function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}
