/*
 * Writes a document full of mentions, page links, dates and reminders into a library that already
 * has its folders. Folders are looked up by name, both in the library and in the task store, so
 * both have to be filled first. All dates count from the moment the platform started, which keeps
 * them equally far away on every run.
 */
import { chipMarkdown, dateChipTarget, reminderChipTarget } from '../../../../src/bridge/markdown/chip-links'
import { mentionMarkdown } from '../../../../src/bridge/markdown/mention-links'
import { pageLinkMarkdown } from '../../../../src/bridge/markdown/page-links'
import { DAY_MS } from '../../../../src/bridge/time/time-units'
import { PEOPLE, type Person } from '../../company/people'
import { stableId } from '../../company/stable-id'
import type { PlatformState } from '../../state'
import { taskStore } from '../../tasks/task-store'
import type { Library } from '../create-library'

/**
 * Adds "Balcony study", which holds every kind of chip: among its links are two pages of one name, a deleted page, and
 * one that only Daniel can open.
 */
export function addChipsDocument(state: PlatformState, library: Library): void {
  function add(folderName: string, title: string, markdown: string) {
    const folderId = [...library.folders.values()].find(({ name }) => name === folderName)?.id ?? ''
    const updatedAt = new Date(state.startedAt - 5 * DAY_MS).toISOString()
    return library.addDocument({ title, markdown, folderId, source: { kind: 'manual' }, updatedAt })
  }
  // Both notes are added before the text is put together, because it links to them by the ids they
  // get here.
  const ours = add('Harbour Hall', 'Echo notes', 'A clap on the stage comes back from the balcony after 90 ms.')
  const theirs = add('Ostrava Conservatory', 'Echo notes', 'The back wall rang until we hung two banners on it.')

  const person = ({ id, name }: Person) => mentionMarkdown(id, name)
  // Called without an id, this links to the page that counts as deleted.
  const page = (id = stableId('cortex', 'deleted')) => pageLinkMarkdown({ kind: 'cortex', id })
  // Briefs belong to the folders of the task store, not to those of the library, even where the
  // names are the same.
  const brief = (folderName: string) => {
    const id = taskStore(state).folders.find(({ name }) => name === folderName)?.id ?? ''
    return pageLinkMarkdown({ kind: 'folder-brief', id })
  }

  // This is the day in UTC: with a start at 22:00 UTC on the 10th, 6 gives the 16th.
  const dayIn = (days: number) => new Date(state.startedAt + days * DAY_MS).toISOString().slice(0, 10)
  // A date without a time is read as midnight UTC, so it must be written in UTC too. A time zone
  // further west would show the day before.
  const written = (days: number, dateStyle: 'long' | 'medium') =>
    new Date(dayIn(days)).toLocaleDateString('en-US', { dateStyle, timeZone: 'UTC' })
  // The hour has to agree with the “9:00 AM” that `morningChip` writes out.
  const morning = (days: number) => ({ at: `${dayIn(days)}T09:00:00Z` })
  const morningChip = (days: number, href: string) => chipMarkdown(`${written(days, 'medium')}, 9:00 AM`, href)
  const day = (days: number) => chipMarkdown(written(days, 'long'), dateChipTarget({ day: dayIn(days) }))
  const moment = (days: number) => morningChip(days, dateChipTarget(morning(days)))
  // The chip's id comes from the number of days, so two reminders in this text need different
  // numbers.
  const reminder = (days: number) =>
    morningChip(days, reminderChipTarget({ chipId: stableId('reminder', `${days}`), ...morning(days) }))

  // One reminder lies two days in the past and the other four days ahead, so the text shows both a
  // passed and a coming one.
  const markdown = `${person(PEOPLE.idris)} and ${person(PEOPLE.lucia)} look into the late echo that ${brief('Harbour Hall')} describes. We measure on ${day(6)}, and play the result to the client on ${moment(13)}.

## Reading

- This hall's ${page(ours.id)}, and another client's ${page(theirs.id)} to compare
- The first sketch was in ${page()}
- The budget is in ${brief('Finance')}

## To do

- Book the hall ${reminder(-2)}
- Calibrate the microphones ${reminder(4)}`

  add('Know-how', 'Balcony study', markdown)
}
