import { errorName } from '../../bridge/error-name'

let origin: string | null = null
let request: Promise<void> | null = null

/** The web app's origin; null until `learnWebOrigin` has found one. */
export const webOrigin = () => origin
export const webOriginKnown = () => origin !== null

/** Never rejects. All callers share one request, which is made again only if it found no origin. */
export function learnWebOrigin(): Promise<void> {
  request ??= vemra.app
    .getInfo()
    .then((info) => {
      origin = info.webOrigin
    })
    .catch((error) => console.warn('web.origin_unread', { error: errorName(error) }))
    .finally(() => {
      if (origin === null) request = null
    })
  return request
}
