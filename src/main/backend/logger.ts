type Context = Readonly<Record<string, unknown>>
type Write = (event: string, context?: Context) => void

/** Context holds ids, codes, counts and durations, never secrets or what people wrote. */
export type Log = { readonly debug: Write; readonly info: Write; readonly warn: Write; readonly error: Write }

/** Every line is also written here. Start-up sets it to the log file. */
let alsoWrite: (line: string) => void = () => {}

export const logger = {
  create: createLogger,
  alsoWriteTo(write: (line: string) => void) {
    alsoWrite = write
  },
}

function createLogger(prefix: string): Log {
  const writeAt =
    (level: 'info' | 'warn' | 'error'): Write =>
    (event, context = {}) => {
      const line = formatMessage(level, prefix, event, context)
      console[level](line)
      alsoWrite(line)
    }
  return { debug() {}, info: writeAt('info'), warn: writeAt('warn'), error: writeAt('error') }
}

function formatMessage(level: string, prefix: string, event: string, context: Context): string {
  return `${new Date().toISOString()} ${level} [${prefix}] ${event} ${JSON.stringify(context)}`
}
