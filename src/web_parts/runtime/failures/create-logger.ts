import { scrubString, scrubValue } from './scrub-value'

type LogContext = Readonly<Record<string, unknown>>
type Log = (event: string, context?: LogContext) => void

/** Writes to the console. The context is scrubbed of secrets; the event is not, so keep it a fixed text. */
export function createLogger(prefix: string): Readonly<Record<'debug' | 'info' | 'warn' | 'error', Log>> {
  function logAt(level: 'info' | 'warn' | 'error'): Log {
    return (event, context) => {
      const details = context ? [scrubValue(context)] : []
      console[level](`[${prefix}] ${event}`, ...details)
    }
  }
  return { debug: () => {}, info: logAt('info'), warn: logAt('warn'), error: logAt('error') }
}

/** For error boundaries. Gives the id of the report, which is empty: web parts report to the console only. */
export function captureException(error: unknown, context?: LogContext): string {
  const text = (error instanceof Error && error.stack) || String(error)
  console.error('[dashboards] web part failed', scrubString(text), scrubValue(context))
  return ''
}
