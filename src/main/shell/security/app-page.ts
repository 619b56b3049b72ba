/** Every window loads this page. The hash says what it renders. */
export const APP_URL = 'vemra://app/index.html'

/** The hash is ignored; everything else must match exactly. */
export function isAppUrl(url: string, appUrl: string): boolean {
  return url.split('#')[0] === appUrl
}
