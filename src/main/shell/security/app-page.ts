/** Every window shows this page. What it draws is told by the hash. */
export const APP_URL = 'vemra://app/index.html'

/** The hash doesn't count; everything else must agree to the letter. */
export function isAppUrl(url: string, appUrl: string): boolean {
  return url.split('#')[0] === appUrl
}
