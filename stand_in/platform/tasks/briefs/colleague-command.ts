/*
 * Edits a named place's brief as Priya through the same editBrief that a person's save uses, so
 * the text, the marks and lastEditedAt all move on.
 */
import { PEOPLE } from '../../company/people'
import type { Command } from '../../domain'
import { taskStore } from '../task-store'
import { briefOf, editBrief, textOf } from './brief-store'

/** Moves a brief's version under whoever is editing it. */
export const colleagueEditsBriefCommand: Command = {
  usage: 'colleague-edits-brief <place>',
  help: 'a colleague adds a line to the brief of a space, folder or list, such as Main hall',
  run(words, state) {
    const name = words.join(' ')
    if (name === '') return null
    const { spaces, folders, lists } = taskStore(state)
    // Names need not be unique: the first match wins, spaces before folders before lists.
    const place = [...spaces, ...folders, ...lists].find((candidate) => candidate.name === name)
    if (!place) return `There is no space, folder or list "${name}".`
    const brief = briefOf(state, place)
    // With no text yet, trimStart removes the blank lines that would otherwise open the brief.
    editBrief(state, brief, PEOPLE.priya.name, `${textOf(brief)}\n\nPriya checked this and added a line.`.trimStart())
    return `Priya edited the brief of "${name}".`
  },
}
