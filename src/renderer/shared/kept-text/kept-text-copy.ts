/*
 * Supplies the wording for texts that aren't saved yet. Two tables turn the kind of a place into a
 * noun, and the copy object builds its sentences around such nouns. Both tables are typed over
 * every `KeptPlace` kind, so a new kind doesn't compile until it has a word in each.
 */
import type { KeptPlace } from './kept-text-state'

/** What the text is called. */
export const KEPT_WORDS: Readonly<Record<KeptPlace['kind'], string>> = {
  space: 'brief',
  folder: 'brief',
  list: 'brief',
  document: 'document',
  'task-description': 'description',
}

/** What to open to get back to it. */
export const KEPT_OPENS: Readonly<Record<KeptPlace['kind'], string>> = {
  space: 'space',
  folder: 'folder',
  list: 'list',
  document: 'document',
  'task-description': 'task',
}

/**
 * Entries are functions where a noun, a name or a count goes into the sentence, and plain strings
 * elsewhere. Tests find buttons and notices by these exact words, curly apostrophes included, so a
 * new wording can break them.
 */
export const KEPT_TEXT_COPY = {
  /** Above an editor. */
  notice: {
    conflictTitle: 'Your changes aren’t being saved',
    conflictText: (word: string) =>
      `This ${word} was changed somewhere else since you opened it. Your version is kept until you choose.`,
    // Speaks of text still to come, not of a version already typed. It holds because `typed` marks
    // text as a conflict while saving is paused, and `sendableText` returns null for a conflict.
    conflictEmptyText: (word: string) =>
      `This ${word} was changed somewhere else since you opened it. What you type here isn’t saved until you open the newer one.`,
    replacedTitle: 'This isn’t the newest version any more',
    replacedText: 'What you type here isn’t saved until you open the newest one. It’s kept.',
    openNewest: 'Open the newest one',
    openNewer: 'Open the newer one',
    hereOnly: 'It’s only in this window until Vemra quits.',
    cannotKeepYet: 'What you type can’t be kept on this computer just now. Wait for it to be saved before you quit.',
    notKeptTitle: 'Your text couldn’t be kept on this computer',
    notKeptText: (word: string) => `Copy it before you leave this ${word} or quit.`,
    failedTitle: 'Your last changes aren’t saved yet',
    failedText: 'They’re kept until they’re saved.',
    tooLongTitle: (word: string) => `This ${word} is too long to save`,
    tooLongText: 'Your text is kept. Make it shorter to save it.',
    useMine: 'Use my version',
    asideTitle: 'You have an unsaved version',
    // The plural is fixed, so this suits two or more: 2 gives “You have 2 unsaved versions”. A
    // single one has `asideTitle`.
    asidesTitle: (count: number) => `You have ${count} unsaved versions`,
    asideText: (word: string) =>
      `The ${word} was changed somewhere else before yours was saved. The newer one is open; yours is here.`,
    showMine: 'Your unsaved version',
    keepMine: 'Keep mine',
    useNewer: 'Use the newer one',
    sure: 'Your version will be deleted.',
    deleteMine: 'Delete my version',
    goBack: 'Go back',
    copy: 'Copy my text',
    copied: 'Copied',
    copyFailed: 'Couldn’t copy. Try again.',
    tryAgain: 'Try again',
    keepFailed: 'Couldn’t save your version. It’s still kept here. Try again.',
    readFailed: 'Couldn’t read the newer one. Your version is still here. Try again.',
  },
  /** On any screen, about a text that was left unsaved. */
  left: {
    // Takes the noun for the text, where `text` below takes the noun for what to open. For a space
    // these differ: the text is a “brief”, but the person opens the “space”.
    title: (word: string, name: string) => `Your text in the ${word} “${name}” isn’t saved yet`,
    text: (place: string) => `It’s kept on this computer. Open the ${place} to finish.`,
    hereOnly: (place: string) => `It’s only in this window until Vemra quits. Copy it, or open the ${place} to finish.`,
    /** While the document is on screen. */
    shown: 'It’s kept on this computer. Press “Edit” to finish.',
    shownHereOnly: 'It’s only in this window until Vemra quits. Copy it, or press “Edit” to finish.',
    gone: (place: string) =>
      `The ${place} was deleted, or you can’t change it any more. Copy your text if you need it.`,
    tryAgain: 'Try again',
    remove: 'Delete…',
    sure: 'Your text will be deleted. Copy it first if you need it.',
    deleteText: 'Delete my text',
    goBack: 'Go back',
    untitled: 'Untitled',
  },
}
