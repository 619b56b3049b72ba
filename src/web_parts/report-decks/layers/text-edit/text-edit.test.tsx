/*
 * Checks the editing layer through its rendered buttons, and the deck schema through the issues it
 * reports. The first test is one long session, in which each step depends on the drafts and the
 * open editor left by the steps before it. The second feeds the schema a deck with several faults
 * at once and compares the whole list, order included.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { deckExtractionSchema } from './deck-extraction'
import { SlideTextEditLayer } from './slide-text-edit-layer'

const boundingBox = { x: 0, y: 0, width: 0.5, height: 0.1 }
const element = (objectId: string, text: string, hasMarker = false) => ({ objectId, text, hasMarker, boundingBox })

test('texts are edited one at a time, and a text that a field fills is locked', async () => {
  const onSaveEdit = vi.fn()
  // The id 'constructor' is also the name of a property that plain objects inherit, and its editor
  // must still start from the element's own text.
  render(
    <SlideTextEditLayer
      elements={[element('title', 'Sales'), element('constructor', 'Notes'), element('bound', '{{orders}}', true)]}
      presentationId="deck/1"
      editsByObjectId={{ title: { after: 'Our sales' } }}
      onSaveEdit={onSaveEdit}
    />,
  )
  const open = (text: string) => userEvent.click(screen.getByRole('button', { name: `Edit text: ${text}` }))
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: 'Text on the slide' })
  await userEvent.click(screen.getByRole('button', { name: 'A field fills this text, so it can’t be edited here' }))
  expect(screen.queryByRole('dialog')).toBeNull()

  await open('Sales')
  // The editor starts from the saved edit, while the button is still named after the deck's text.
  expect(field().value).toBe('Our sales')
  expect(screen.getByRole('link').getAttribute('href')).toBe('https://docs.google.com/presentation/d/deck%2F1/edit')
  const save = () => screen.getByRole<HTMLButtonElement>('button', { name: 'Save text' })
  expect(save().disabled).toBe(true)
  await userEvent.type(field(), ' in March')
  await open('Notes') // The press beside the first editor closes it, but loses nothing.
  expect(field().value).toBe('Notes')
  await userEvent.type(field(), '!')
  // Escape drops the '!' that was typed, so the next opening shows 'Notes' again.
  await userEvent.keyboard('{Escape}')
  await open('Notes')
  expect(field().value).toBe('Notes')
  await open('Sales')
  // Saving works without typing again, because the draft ' in March' was kept when the press on
  // 'Notes' closed this editor.
  await userEvent.click(save())
  expect(onSaveEdit.mock.calls).toEqual([['title', 'Sales', 'Our sales in March']])
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('an extracted deck must hold together', () => {
  const slides = [
    { slideIndex: 0, elements: [{ elementId: 'a' }], pairings: [] },
    { slideIndex: 4, elements: [{ elementId: 'a' }], pairings: [{ labelElementId: 'x', valueElementId: 'a' }] },
  ]
  // Both candidates share the id 'c', and only 'a' exists, so the second one gives two issues: the
  // duplicate first, then the unknown element.
  const candidates = ['a', 'y'].map((elementId) => ({ candidateId: 'c', elementId }))
  const { error } = deckExtractionSchema.safeParse({ slides, candidates })
  expect(error?.issues.map(({ path, message }) => [path.join('.'), message])).toEqual([
    ['slides.4.elements', 'duplicate elementId "a" — element ids must be unique across the deck'],
    ['slides.4.pairings.labelElementId', 'pairing references "x", which is not an element on slide 4'],
    ['candidates', 'duplicate candidateId "c"'],
    ['candidates', 'candidate "c" references element "y", which does not exist on any slide'],
  ])
})
