const PASTED_PICTURE_ALT = 'Pasted picture'
const GENERIC_FILE_NAMES = ['image', 'blob']

/** Clipboard markup that is neither content nor container, and markup that only wraps. */
const INCIDENTAL_TAGS = new Set('META STYLE SCRIPT TEMPLATE LINK TITLE BR'.split(' '))
const WRAPPER_TAGS = new Set('HTML HEAD BODY DIV SPAN P A B I EM STRONG PICTURE SOURCE FIGURE'.split(' '))

type Clipboard = { readonly plain: string; readonly html: string; readonly files: readonly Pick<File, 'name'>[] }

export const filesOf = (data: DataTransfer | null): File[] => [...(data?.files ?? [])]

/**
 * Whether a paste is about more than its files. An office program adds a picture of the copied text, which must not be
 * uploaded; a browser or a file manager adds the copied picture's address or path, which must not be pasted.
 */
export function clipboardCarriesContent({ plain, html, files }: Clipboard): boolean {
  const { meaningful, imageSrc } = readClipboardHtml(html)
  return meaningful || !textOnlyIdentifiesThePaste(plain, imageSrc, files)
}

/** The content policy refuses styles in markup, even while it is only read, and reports each one. Code may set them. */
export const withoutStyles = (html: string) => html.replace(/(<\w[^<>]*?\s)style=/gi, '$1data-style=')

function readClipboardHtml(html: string) {
  const images: Element[] = []
  function isContent(node: Node): boolean {
    if (node instanceof Text) return node.data.trim() !== ''
    if (!(node instanceof Element) || INCIDENTAL_TAGS.has(node.tagName)) return false
    if (node.tagName === 'IMG') return images.push(node) > 1
    return !WRAPPER_TAGS.has(node.tagName) || [...node.childNodes].some(isContent)
  }
  const meaningful = isContent(new DOMParser().parseFromString(withoutStyles(html), 'text/html').body)
  return { meaningful, imageSrc: images[0]?.getAttribute('src') ?? null }
}

function textOnlyIdentifiesThePaste(plain: string, imageSrc: string | null, files: Clipboard['files']): boolean {
  const lines = plain
    .split(/[\r\n]/)
    .map((line) => line.trim())
    .filter((line) => line !== '')
  const namesAFile = (line: string) =>
    files.some(({ name }) => name === line || (isPathLike(line) && name === lastPathSegment(line)))
  if (lines.every(namesAFile)) return true

  const [line = ''] = lines
  if (lines.length > 1 || /\s/.test(line)) return false
  return imageSrc === null ? /^https?:\/\//i.test(line) || isPathLike(line) : line === imageSrc
}

const isPathLike = (line: string) => /^(?:~?\/|[a-z]:[/\\]|file:\/\/)/i.test(line)

function lastPathSegment(line: string): string | null {
  const segment = line.split(/[/\\]/).at(-1) ?? ''
  try {
    return /^file:\/\//i.test(line) ? decodeURIComponent(segment) : segment
  } catch {
    return null // A malformed escape.
  }
}

export function altTextForFile(fileName: string): string {
  const alt = withoutEscapedCharacters(fileName.replace(/\.[^./\\]*$/, ''))
  return alt === '' || GENERIC_FILE_NAMES.includes(alt.toLowerCase()) ? PASTED_PICTURE_ALT : alt
}

/** Without what markdown would need a backslash for. An underscore inside a word needs none. */
function withoutEscapedCharacters(text: string): string {
  return text
    .replace(/[`*\\~[\]]|(?<!\w)_|_(?!\w)/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
}
