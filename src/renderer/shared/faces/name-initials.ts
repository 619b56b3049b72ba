const INITIALS_FALLBACK = '·'

const IN_PARENTHESES = /\([^)]*\)/g
const IN_BRACKETS = /\[[^\]]*\]/g
const BRACKETS_AFTER_A_NAME = /(?<=\S\s*)\[[^\]]*\]/g
const NEVER_CLOSED = /[([][^)\]]*$/

/** Initials of a person or an agent: "Ann Lee (Acme)" is AL. Text in parentheses counts only after a single name. */
export function nameInitials(name: string): string {
  const kept = name.replace(NEVER_CLOSED, ' ').replace(BRACKETS_AFTER_A_NAME, ' ')
  const outside = wordsOf(kept.replace(IN_PARENTHESES, ' '))
  return initialsOf(outside.length > 1 ? outside : wordsOf(kept))
}

/**
 * Initials of a call participant, whose name the meeting app may have annotated anywhere: "[Guest] Ann (Acme)" is A.
 */
export function participantInitials(name: string): string {
  return initialsOf(wordsOf(name.replace(IN_PARENTHESES, ' ').replace(IN_BRACKETS, ' ').replace(NEVER_CLOSED, ' ')))
}

export function workspaceInitial(name: string): string {
  return initialsOf(wordsOf(name).slice(0, 1))
}

function wordsOf(text: string): string[] {
  return text
    .normalize()
    .split(/\s+/)
    .map((word) => word.replace(/\P{L}/gu, ''))
    .filter(Boolean)
}

function initialsOf(words: readonly string[]): string {
  const ends = words.length > 1 ? [words[0], words.at(-1)] : words
  return ends.map((word = '') => firstCapital(word)).join('') || INITIALS_FALLBACK
}

/** Upper-casing can expand a letter ("ß" becomes "SS"), so only the first is taken. */
function firstCapital(word: string): string {
  return [...word.toUpperCase()].find((letter) => /(?!\p{Lm})\p{L}/u.test(letter)) ?? ''
}
