import type { ZodType } from 'zod'
import { parseChannel } from '../../../bridge/page-side'
import { CHECKED_BY_SERVICE } from '../../backend/argument-schemas'
import type { createIpc } from './create-ipc'

type Areas = Readonly<Record<string, object>>
type Operation = (...args: unknown[]) => unknown
type Schema = ZodType<unknown[]> | typeof CHECKED_BY_SERVICE

export type Served = {
  readonly channels: readonly string[]
  readonly services: Areas
  /** Their operations get the sender as their first argument. */
  readonly streams: Areas
  readonly schemas: Areas
}
type Deps = Pick<ReturnType<typeof createIpc>, 'handleFrom'> & {
  readonly appUrl: string
  readonly broadcast: (channel: string, payload: unknown) => void
}

/** Connects every channel to its operation: requests to handlers, and subscriptions to a broadcast to all windows. */
export function registerIpcHandlers(served: Served, { handleFrom, appUrl, broadcast }: Deps) {
  for (const channel of served.channels) {
    const address = parseChannel(channel)
    if (!address) continue
    const run = lookUp<Operation>(served.services, address)
    const stream = lookUp<Operation>(served.streams, address)
    const schema = lookUp<Schema>(served.schemas, address)
    if (address.isSubscription) {
      run?.((payload: unknown) => broadcast(channel, payload)) // Pieces have no `run`: they go to one window.
    } else if (stream) {
      handleFrom(channel, appUrl, (sender, ...args) => stream(sender, ...parseArguments(schema, args)))
    } else if (run) {
      handleFrom(channel, appUrl, (_sender, ...args) => run(...parseArguments(schema, args)))
    }
  }
}

function lookUp<Entry>(areas: Areas, { area, operation }: { area: string; operation: string }): Entry | undefined {
  return (areas[area] as Partial<Record<string, Entry>> | undefined)?.[operation] // The contract checks the types.
}

/** Only an operation without parameters has no schema. */
function parseArguments(schema: Schema | undefined, args: unknown[]): unknown[] {
  return schema === CHECKED_BY_SERVICE ? args : (schema?.parse(args) ?? [])
}
