/*
 * Shows the logo of a call's platform as an image, or a camera icon for a source without one. The
 * drawings become data URLs once, when the module loads, so showing a logo needs no request. As
 * images they keep their own colours, whatever the text colour around them is.
 */
import type { CallSource } from '../../../bridge/calls/call-values'
import { CallIcon } from './call-icon'

/**
 * The encoding is needed because a bare `#`, as in the fill colours, would start the URL's
 * fragment and cut the drawing off. The remark becomes an XML comment, so it must not contain two
 * hyphens in a row.
 */
const svgAddress = (remark: string, drawing: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<!-- ${remark} --><svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">${drawing}</svg>`,
  )}`

const meetLogoUrl = svgAddress(
  "Google Meet's mark, drawn for Vemra",
  `<path fill="#2684fc" d="M1.5 9.5h4.5v9.5H3.3a1.8 1.8 0 0 1-1.8-1.8z"/><path fill="#ea4335" d="M1.5 9.5 6 5v4.5z"/>
  <path fill="#ffba00" d="M6 5h8.7a1.8 1.8 0 0 1 1.8 1.8V12l-4.5-2.500H6z"/>
  <path fill="#00ac47" d="M6 14.500h6l4.5-2.500v5.200a1.8 1.8 0 0 1-1.8 1.800H6z"/>
  <path fill="#00832d" d="m12 12 8.8-6.900c.7-.6 1.7-.1 1.7.8v12.200c0 .9-1 1.4-1.7.8z"/>`,
)
const slackLogoUrl = svgAddress(
  "Slack's mark, drawn for Vemra",
  `<g fill="#36c5f0"><rect x="2" y="7" width="9" height="4" rx="2"/><path d="M11 6V4a2 2 0 1 0-2 2z"/></g>
  <g fill="#2eb67d"><rect x="13" y="2" width="4" height="9" rx="2"/><path d="M18 11h2a2 2 0 1 0-2-2z"/></g>
  <g fill="#ecb22e"><rect x="13" y="13" width="9" height="4" rx="2"/><path d="M13 18v2a2 2 0 1 0 2-2z"/></g>
  <g fill="#e01e5a"><rect x="7" y="13" width="4" height="9" rx="2"/><path d="M6 13H4a2 2 0 1 0 2 2z"/></g>`,
)
const zoomLogoUrl = svgAddress(
  "A camera in Zoom's blue, drawn for Vemra",
  `<rect x="1.5" y="1.5" width="21" height="21" rx="6" fill="#0b5cff"/>
  <path fill="#fff" d="M5.5 8.500h6.700a2 2 0 0 1 2 2v5H7.500a2 2 0 0 1-2-2zM15.3 11l3.2-2.300v6.600L15.3 13z"/>`,
)
const teamsLogoUrl = svgAddress(
  "A letter in Microsoft Teams' violet, drawn for Vemra",
  `<rect x="1.5" y="1.5" width="21" height="21" rx="6" fill="#5059c9"/><path fill="#fff" d="M7 7h10v2.300h-3.800V17h-2.400V9.300H7z"/>`,
)

/**
 * `Partial` lets a new call source compile without a logo, and makes the lookup possibly
 * undefined, which `PlatformLogo` has to handle.
 */
const LOGO_URLS: Readonly<Partial<Record<CallSource, string>>> = {
  meet: meetLogoUrl,
  slack: slackLogoUrl,
  zoom: zoomLogoUrl,
  teams: teamsLogoUrl,
}

/** The meeting platform's logo, decorative. `className` sets the size. */
export function PlatformLogo({ source, className }: { source: CallSource; className: string }) {
  const url = LOGO_URLS[source]
  // The fallback takes the same class, so it fills the same space as a logo would.
  if (!url) return <CallIcon name="video" className={className} />
  return <img src={url} alt="" aria-hidden="true" draggable={false} className={className} />
}
