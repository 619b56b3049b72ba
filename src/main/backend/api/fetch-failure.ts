import { errorMessage } from '../error-message'

/** Chromium's errors for a connection that was never established. A reset or a closed one may have carried the request. */
const NEVER_CONNECTED = new Set([
  'net::ERR_ADDRESS_UNREACHABLE',
  'net::ERR_CONNECTION_REFUSED',
  'net::ERR_CONNECTION_TIMED_OUT',
  'net::ERR_INTERNET_DISCONNECTED',
  'net::ERR_MANDATORY_PROXY_CONFIGURATION_FAILED',
  'net::ERR_NAME_NOT_RESOLVED',
  'net::ERR_NAME_RESOLUTION_FAILED',
  'net::ERR_NO_SUPPORTED_PROXIES',
  'net::ERR_PROXY_CERTIFICATE_INVALID',
  'net::ERR_PROXY_CONNECTION_FAILED',
  'net::ERR_SOCKS_CONNECTION_FAILED',
  'net::ERR_SSL_VERSION_OR_CIPHER_MISMATCH',
  'net::ERR_TUNNEL_CONNECTION_FAILED',
])
/** Such as a captive portal that answers with a certificate of its own. */
const CERTIFICATE_ERROR_PREFIX = 'net::ERR_CERT_'

/** True only when the server can't have received the request. Electron puts the reason in the message alone. */
export function failedBeforeSending(error: unknown): boolean {
  const message = errorMessage(error)
  return NEVER_CONNECTED.has(message) || message.startsWith(CERTIFICATE_ERROR_PREFIX)
}

/** For the log. A `TypeError` can quote the request's headers, the access token included, so only its name is given. */
export function fetchFailureReason(error: unknown): string {
  return error instanceof TypeError ? error.name : errorMessage(error)
}
