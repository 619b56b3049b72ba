/** The name of a moment in a call, or of a stretch: "4:05", "1:02:09", "0:45–1:10". */
const MOMENT = /^\s*\d+:\d\d/
const SCHEME = /^[a-z][a-z\d+.-]*:\S/
const FILE_OR_HOST = /[^.]\.[a-z][a-z\d]+$/

/**
 * Whether the line "[label]: target" defines a link. Agents write points such as "[4:05]: Budget" and "[Noor]: Drawings",
 * which markdown reads as definitions and hides. Unless the target looks like an address, such a line is text, also if
 * "[4:05]" stands elsewhere. After a moment only a scheme counts, since "[4:05]: Intro/Budget" is text.
 */
export function definesLink(label: string, target: string): boolean {
  if (SCHEME.test(target)) return true
  return !MOMENT.test(label) && (/[/#]/.test(target) || FILE_OR_HOST.test(target))
}
