import { NOT_IN_APP, ON_THE_WEB } from '../relay/fixed-answers'

const REFUSAL_CODE = /^[\w.-]+$/

/** A request that was answered, but not with a success. */
export class RequestFailure extends Error {
  override readonly name = 'RequestFailure'
  readonly status: number
  /** The answer's JSON, or null. */
  readonly body: unknown

  constructor(status: number, body: unknown) {
    const code = codeFrom(body)
    super(`Request failed with status ${status}${code ? ` (${code})` : ''}`)
    this.status = status
    this.body = body
  }

  /** Never fails because of the body. */
  static async fromResponse(response: Response): Promise<RequestFailure> {
    return new RequestFailure(response.status, await response.json().catch(() => null))
  }
}

/** The refusal code, such as "version_conflict". A sentence in `error` is no code. */
export function codeFrom(body: unknown): string | null {
  const error = textField(body, 'error')
  return error && REFUSAL_CODE.test(error) ? error : null
}

/** A sentence that was written for the user. The relay's own two refusals carry theirs in `error`. */
export function userMessageFrom(body: unknown): string | null {
  const error = textField(body, 'error')
  return textField(body, 'userMessage') ?? (error === ON_THE_WEB.error || error === NOT_IN_APP.error ? error : null)
}

/** For the log only. */
export function serverMessageFrom(body: unknown): string | null {
  return textField(body, 'message') ?? userMessageFrom(body)
}

/** A cancelled request is no failure to describe: test for it first. */
export function isAbortError(error: unknown): boolean {
  return (error instanceof Error || error instanceof DOMException) && error.name === 'AbortError'
}

function textField(body: unknown, name: string): string | null {
  const value: unknown = typeof body === 'object' && body !== null ? Reflect.get(body, name) : null
  return typeof value === 'string' && value.trim() !== '' ? value : null
}
