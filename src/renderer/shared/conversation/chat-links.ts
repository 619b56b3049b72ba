import { isChatLink } from '../../../bridge/is-chat-link'

const MAX_LINK_CARDS = 3

const FENCED_CODE = /^(```|~~~)[\s\S]*?(?:^\1.*|(?![\s\S]))/gm
const INLINE_CODE = /(?<!`)`+[^`\n]+`+/g
/** `[text](address "title")`, or a picture. Brackets in the text end a match early, which keeps the search linear. */
const MARKDOWN_LINK =
  /(?<picture>!?)\[[^[\]\n]*\]\( *<?(?<address>(?:[^\s<>()]|\([^\s()]*\))+)>?(?:\s+(?:"[^"\n]*"|'[^'\n]*'))? *\)/g
const BARE_LINK = /https?:\/\/[^\s<>"`]+/gi
const CHARACTER_REFERENCE = /&[a-z\d]+;$/i
const PUNCTUATION = /[?!.,:;*_~']/

/** The links of a message that get a card, in the order in which they stand. */
export function chatLinks(markdown: string): string[] {
  const prose = markdown.replace(FENCED_CODE, blank).replace(INLINE_CODE, blank)
  const written = [...prose.matchAll(MARKDOWN_LINK)]
    .filter(({ groups }) => !groups?.picture)
    .map(({ index, groups }) => ({ index, address: groups?.address ?? '' }))
  const bare = [...prose.replace(MARKDOWN_LINK, blank).matchAll(BARE_LINK)].map((match) => ({
    index: match.index,
    address: trimEnd(match[0]),
  }))

  const linksByPage = new Map<string, string>()
  for (const { address } of [...written, ...bare].sort((a, b) => a.index - b.index)) {
    if (!isChatLink(address)) continue
    const { href } = new URL(address)
    const page = href.replace(/#.*/, '')
    if (!linksByPage.has(page)) linksByPage.set(page, href)
  }
  return [...linksByPage.values()].slice(0, MAX_LINK_CARDS)
}

/** Keeps the positions of everything after it. */
function blank(text: string): string {
  return ' '.repeat(text.length)
}

/** Takes off what belongs to the sentence around an address. */
function trimEnd(found: string): string {
  let address = found
  let unopened = found.split(')').length - found.split('(').length
  for (;;) {
    const last = address.slice(-1)
    // Before the punctuation, which would take the semicolon and leave "&amp".
    if (last === ';' && CHARACTER_REFERENCE.test(address)) {
      address = address.slice(0, address.lastIndexOf('&'))
    } else if (PUNCTUATION.test(last)) {
      address = address.slice(0, -1)
    } else if (last === ')' && unopened > 0) {
      address = address.slice(0, -1)
      unopened -= 1
    } else {
      return address
    }
  }
}

/** The host name without "www.". */
export function linkSite(url: string): string {
  return new URL(url).hostname.replace(/^www\./, '')
}
