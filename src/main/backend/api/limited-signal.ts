/**
 * Aborts with `signal`, and after the time limit at the latest. On Node 20 `AbortSignal.any` lets a timeout signal be
 * garbage-collected before it fires.
 */
export function limitedSignal(signal: AbortSignal, limitMs: number): AbortSignal {
  const limited = new AbortController()
  const abort = () => end(signal.reason)
  const timer = setTimeout(() => end(new DOMException('No answer in time', 'TimeoutError')), limitMs)
  timer.unref()
  function end(reason: unknown) {
    clearTimeout(timer)
    signal.removeEventListener('abort', abort)
    limited.abort(reason)
  }
  if (signal.aborted) abort()
  else signal.addEventListener('abort', abort)
  return limited.signal
}
