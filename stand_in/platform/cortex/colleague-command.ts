/*
 * Edits a document of the Tidewell workspace from the terminal. The text goes through
 * `library.change`, which also moves `updatedAt`, the document's version; writing to the document
 * directly would leave the version as it was.
 */
import type { Command } from '../domain'
import { cortexStore } from './cortex-store'

/** Moves a document's version under whoever is editing it. */
export const colleagueEditsCommand: Command = {
  usage: 'colleague-edits <slug>',
  help: 'a colleague adds a line to a document, such as how-we-work',
  run([slug], state) {
    if (!slug) return null
    const library = cortexStore(state).libraryOf(state.company.workspaces.tidewell)
    const document = library.documents.get(slug)
    if (!document) return `There is no document "${slug}".`
    library.change(document, { markdown: `${document.markdown}\n\nPriya checked this and added a line.` })
    return `Priya edited "${document.title}".`
  },
}
