import { errorName } from '../../../bridge/error-name'

/** Lets paths be resolved and compared before the real origin is known. It leads nowhere. */
export const PLACEHOLDER_ORIGIN = 'https://web.invalid'

let origin: string | null = null
let learning: Promise<void> | null = null

/** Asks main for the web app's origin, until it has one. Never rejects: ask `webOriginKnown` afterwards. */
export function learnWebOrigin(): Promise<void> {
  learning ??= readOrigin().then((read) => {
    origin = read
    if (read === null) learning = null
  })
  return learning
}

export function webOriginKnown(): boolean {
  return origin !== null
}

export function webOrigin(): string {
  return origin ?? PLACEHOLDER_ORIGIN
}

async function readOrigin(): Promise<string | null> {
  try {
    return (await vemra.app.getInfo()).webOrigin
  } catch (error) {
    console.error('web.origin_unread', errorName(error))
    return null
  }
}
