/*
 * Turns a line from the terminal into a change of the platform's state and a message. The fault
 * commands are built here and the others come from the domains; they share one table, keyed by the
 * first word of each usage. A command that returns null has not understood its arguments, and its
 * usage is printed instead.
 */
import type { Command } from './domain'
import { DOMAINS, START_OPTIONS } from './domains'
import type { FaultEffect } from './faults'
import { METHODS } from './route'
import type { PlatformState } from './state'

const FILTER_HELP = 'A fault can be limited to a method, a path prefix and a count: lose POST /api/desktop/calls x2'

const COMMANDS = byName([
  faultCommand('slow <ms>', 'delay every answer', ([ms]) => (Number(ms) > 0 ? { kind: 'slow', ms: Number(ms) } : null)),
  faultCommand('refuse <status> [code]', 'answer with this error', ([text, code = 'refused']) => {
    // A missing or non-numeric status becomes NaN, which fails both comparisons, so the command
    // returns null.
    const status = Number(text)
    return status >= 400 && status < 600 ? { kind: 'refuse', status, code } : null
  }),
  faultCommand('drop', 'close the connection without carrying out the request', () => ({ kind: 'drop' })),
  faultCommand('lose', 'carry out the request, then drop its answer', () => ({ kind: 'lose' })),
  faultCommand('half', 'accept half a piece of an upload, then drop the connection', () => ({ kind: 'half' })),
  faultCommand('missing', 'answer like an older server without the route', () => ({ kind: 'missing' })),
  faultCommand('nonsense', 'answer with a Wi-Fi sign-in page', () => ({ kind: 'nonsense' })),
  {
    usage: 'clear',
    help: 'remove all faults',
    run(_args, { faults }) {
      faults.clear()
      return 'Faults cleared.'
    },
  },
  ...DOMAINS.flatMap(({ commands = [] }) => commands),
  { usage: 'help', help: 'show this list', run: helpText },
])

/** Runs a line typed into the terminal, and returns the message to print. */
export function runCommand(line: string, state: PlatformState): string {
  // An empty line splits into one empty string, which is looked up like any other name and
  // reported as unknown.
  const [name = '', ...args] = line.trim().split(/\s+/)
  const command = COMMANDS.get(name)
  if (!command) return `Unknown command "${name}". Type help for the list.`
  return command.run(args, state) ?? `Usage: ${command.usage}`
}

function byName(commands: readonly Command[]): ReadonlyMap<string, Command> {
  const table = new Map<string, Command>()
  for (const command of commands) {
    const [name = ''] = command.usage.split(' ')
    // The table is built when the module loads, so a clash between two domains stops the start
    // instead of letting the later command replace the earlier one.
    if (table.has(name)) throw new Error(`Duplicate command: ${name}`)
    table.set(name, command)
  }
  return table
}

/** `parse` gets the arguments that are left after the method, the path and the count are taken out. */
function faultCommand(usage: string, help: string, parse: (args: string[]) => FaultEffect | null): Command {
  return {
    usage,
    help,
    run(args, { faults }) {
      // The filters are recognised by their form, so they may stand anywhere: `lose x1 POST`
      // equals `lose POST x1`. Methods must be typed exactly as in METHODS.
      const method = METHODS.find((name) => args.includes(name))
      const path = args.find((arg) => arg.startsWith('/'))
      const count = args.find((arg) => /^x[1-9]\d*$/.test(arg))
      // From `refuse 429 busy /api/ x2` only '429' and 'busy' reach `parse`. A word such as 'x0'
      // is no count and stays among the arguments.
      const effect = parse(args.filter((arg) => arg !== method && arg !== path && arg !== count))
      if (!effect) return null
      faults.add({ ...effect, method, path, times: count ? Number(count.slice(1)) : undefined })
      return `Fault added: ${[effect.kind, ...args].join(' ')}`
    },
  }
}

function helpText(): string {
  const commands = [...COMMANDS.values()].map(({ usage, help }) => [usage, help] as const)
  const options = Object.entries(START_OPTIONS).map(([name, help]) => [`--${name} <n>`, help] as const)
  // Measured over commands and options together, so that the help texts of both lists line up.
  const width = Math.max(...[...commands, ...options].map(([usage]) => usage.length))
  const row = ([usage, help]: readonly [string, string]) => `  ${usage.padEnd(width)}  ${help}`
  return ['Commands:', ...commands.map(row), FILTER_HELP, 'Options after "npm start --":', ...options.map(row)].join(
    '\n',
  )
}
