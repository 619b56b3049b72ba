export type CodeLanguage = 'html' | 'css' | 'js'
export type CodeSegment = { readonly text: string; readonly isComment: boolean }

/**
 * Finds the comments, in the first group. Strings are matched too, only so that a delimiter inside one doesn't count.
 * A string ends with its line unless it is in backquotes, and an unclosed block comment runs to the end of the text.
 */
const COMMENTS: Readonly<Record<CodeLanguage, RegExp>> = {
  html: /(<!--[\s\S]*?(?:-->|$))/g,
  css: /(\/\*[\s\S]*?(?:\*\/|$))|"(?:\\[^\n]|[^"\n])*"?|'(?:\\[^\n]|[^'\n])*'?/g,
  js: /(\/\/[^\n]*|\/\*[\s\S]*?(?:\*\/|$))|"(?:\\[^\n]|[^"\n])*"?|'(?:\\[^\n]|[^'\n])*'?|`(?:\\[^\n]|[^`])*`?/g,
}

/** Splits code into lines, and each line into comments and the rest. A line without text has no segments. */
export function tokenizeCodeLines(code: string, language: CodeLanguage): CodeSegment[][] {
  const lines: CodeSegment[][] = [[]]
  function add(stretch: string, isComment: boolean) {
    for (const [at, text] of stretch.split('\n').entries()) {
      if (at > 0) lines.push([])
      if (text !== '') lines.at(-1)?.push({ text, isComment })
    }
  }

  let position = 0
  for (const { 1: comment, index } of code.matchAll(COMMENTS[language])) {
    if (comment === undefined) continue
    add(code.slice(position, index), false)
    add(comment, true)
    position = index + comment.length
  }
  add(code.slice(position), false)
  return lines
}
