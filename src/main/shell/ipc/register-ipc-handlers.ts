import { IPC_CHANNELS, type Services } from '../../../bridge/contract'
import { ARGUMENT_SCHEMAS } from './argument-schemas'
import type { createIpc } from './create-ipc'

type Areas = Record<string, Record<string, (...args: unknown[]) => unknown> | undefined>
type Deps = Pick<ReturnType<typeof createIpc>, 'handleFrom'> & {
  readonly appUrl: string
  readonly broadcast: (channel: string, news: unknown) => void
}

export function registerIpcHandlers(services: Services, { handleFrom, appUrl, broadcast }: Deps) {
  for (const channel of Object.values(IPC_CHANNELS)) {
    const [area, operation] = channel.split('.')
    if (!area || !operation) continue // The capture window's own.
    const run = (services as unknown as Areas)[area]?.[operation] // The contract has checked the names.
    const check = (args: unknown[]) => ARGUMENT_SCHEMAS[channel]?.parse(args) ?? args
    if (operation.startsWith('on')) run?.((news: unknown) => broadcast(channel, news))
    else handleFrom(channel, appUrl, (_asker, ...args) => run?.(...check(args)))
  }
}
