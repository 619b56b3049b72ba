/*
 * Supplies the logo addresses and chart colours of a brand, and the routes that answer those
 * addresses with SVG drawn in code. Both sides build on `LOGOS`, so a changed folder stays in
 * step, but the two file names are written twice.
 */
import { file, type Route } from '../../../route'

const LOGOS = '/storage/v1/object/public/brand-logos'

/**
 * `LOGOS` begins with a slash, so `backendUrl` must not end with one. Both series have ten
 * colours.
 */
export const tidewellBrand = (backendUrl: string) => ({
  source: 'tidewell.example.com',
  logoUrl: `${backendUrl}${LOGOS}/for-light-pages.svg`,
  logoDarkUrl: `${backendUrl}${LOGOS}/for-dark-pages.svg`,
  series: {
    light: '#2F6F8F #C0703A #4D8C6F #A05C7B #7B7F3A #5F6FA8 #7A8087 #B0563F #3E8A9A #8A6BA3'.split(' '),
    dark: '#7FBAD6 #E3A676 #8FCBAE #D59DB8 #BEC27C #A5B3E3 #B4BAC1 #E59C88 #82C8D6 #C4A9DC'.split(' '),
  },
})

/** The storage serves the logos, as it does all pictures that the app may show. */
export function logoRoutes(): Route[] {
  return [
    { method: 'GET', path: `${LOGOS}/for-light-pages.svg`, answer: () => file(logo('#1d3f52'), 'image/svg+xml') },
    { method: 'GET', path: `${LOGOS}/for-dark-pages.svg`, answer: () => file(logo('#e8f1f5'), 'image/svg+xml') },
  ]
}

/**
 * The waves need `fill="none"`, or they would inherit the fill of the whole picture.
 */
const logo = (color: string) =>
  Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="168" height="28" viewBox="0 0 168 28" fill="${color}">
<path d="M2 10c4-5 8-5 12 0s8 5 12 0M2 19c4-5 8-5 12 0s8 5 12 0" fill="none" stroke="${color}" stroke-width="3" stroke-linecap="round"/>
<text x="36" y="21" font-family="sans-serif" font-size="20" font-weight="600">Tidewell</text></svg>`)
