/*
 * Covers the forms of one list, the data a new form begins with, and the dialog that creates one.
 * The components run against a fake bridge: a test lets the page send its request, then answers it
 * by hand, which makes it possible to act while a request is still open. Elements are mostly found
 * by role and name, so a change of wording can fail a test.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { WebPageFrame } from '../web-page-frame'
import { newFormOf } from './form-templates'
import type { ListTree } from './list-tree'
import { NewFormModal } from './new-form-modal'
import { WebListForms } from './web-list-forms'

/**
 * `fields` is spread last, so it can replace any default, including the list that the form belongs
 * to.
 */
const form = (name: string, fields: object = {}) => ({
  id: name,
  name,
  status: 'published',
  responsesCount: 0,
  publicToken: null,
  location: { listId: 'hall' },
  ...fields,
})

test('a list shows its own forms, and a second choice meanwhile makes no second form', async () => {
  const bridge = fakeBridge()
  render(<WebListForms listId="hall" listName="Main hall" workspaceId="w" />)
  // Five entries go in and three rows come out. The form of another list is left out, and so is
  // the entry with nothing but an id, without spoiling the others.
  const forms = [
    form('Echo', { responsesCount: 1, publicToken: 't' }),
    form('Seats'),
    form('Survey', { status: 'draft' }),
    form('Elsewhere', { location: { listId: 'rooms' } }),
    { id: 'broken' },
  ]
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 200, body: JSON.stringify({ forms }) })
  const rows = await screen.findAllByRole('listitem')
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    'Echo1 response',
    'Seats0 responses',
    'SurveyDraft — not accepting responses',
  ])
  screen.getByRole('button', { name: 'Copy public link for Echo' })
  expect(screen.getByRole('button', { name: 'Seats has no public link yet' }).ariaDisabled).toBe('true')

  // The first choice sends a POST that is still unanswered when the second is made, so the second
  // must not send another.
  for (const template of [/^Ideas/, /^Blank form/]) {
    await userEvent.click(screen.getByRole('button', { name: 'New form' }))
    await userEvent.click(await screen.findByRole('button', { name: template }))
  }
  expect(bridge.requests('tasks.webRequest').filter(([{ method }]) => method === 'POST')).toHaveLength(1)
  // A plain failure ends the wait, and the next choice can send a request again.
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 500, body: null })
  await screen.findByText('Could not create the form — try again')

  await userEvent.click(screen.getByRole('button', { name: 'New form' }))
  await userEvent.click(await screen.findByRole('button', { name: /^Ideas/ }))
  // Success without a body doesn't describe the new form, so the message says only that it was
  // probably created.
  await bridge.answer('tasks.webRequest', { kind: 'answer', status: 201, body: null })
  await screen.findByText(/^The form was probably created/)
})

test('a blank form and one of an unknown template begin without questions', () => {
  const untitled = { listId: 'hall', name: 'Untitled form' }
  // Neither result may have a `questions` array, not even an empty one.
  expect([newFormOf('scratch', 'hall'), newFormOf('gone', 'hall')]).toEqual([untitled, untitled])
  expect(newFormOf('bug', 'hall').questions).toHaveLength(3)
})

/**
 * The space and its first folder share an id, so ids can't be taken as unique across the two
 * kinds.
 */
const TREE: ListTree = [
  {
    spaceId: 'same',
    spaceName: 'Projects',
    folders: [
      { folderId: 'same', folderName: 'Harbour', lists: [{ listId: 'hall', listName: 'Main hall' }] },
      { folderId: 'f', folderName: 'Museum', lists: [] },
    ],
  },
]

test('without a list the dialog asks for one, and a search looks into closed folders', async () => {
  fakeBridge()
  const onCreate = vi.fn()
  render(
    <WebPageFrame workspaceId="w">
      <NewFormModal hierarchy={TREE} onCreate={onCreate} />
    </WebPageFrame>,
  )
  await userEvent.click(await screen.findByRole('button', { name: /^Ideas/ }))
  // A function, so that each step looks up the tree as it is then.
  const tree = () => within(screen.getByRole('tree'))
  // Folders start open, so this click closes the one that holds the list.
  await userEvent.click(tree().getByRole('button', { name: 'Harbour' }))
  expect(tree().queryByText('Main hall')).toBeNull()
  await userEvent.type(screen.getByRole('searchbox'), 'MAIN')
  await userEvent.click(tree().getByRole('button', { name: 'Main hall' }))
  // The search only reveals the list for as long as it lasts. Once it is cleared, the folder is
  // closed as before.
  await userEvent.clear(screen.getByRole('searchbox'))
  expect(tree().queryByText('Main hall')).toBeNull()
  // This matches the folder's name but no list's, and only lists count.
  await userEvent.type(screen.getByRole('searchbox'), 'harbour')
  screen.getByText('No lists match your search')
  await userEvent.click(screen.getByRole('button', { name: 'Create form' }))
  // The list picked during the first search is still the chosen one, though it has been out of
  // sight since.
  expect(onCreate).toHaveBeenCalledWith('idea', 'hall', expect.any(Array))
})

test('where the lists have no route, the dialog says that they did not load', async () => {
  fakeBridge()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  render(
    <WebPageFrame workspaceId="w">
      <NewFormModal onCreate={() => {}} />
    </WebPageFrame>,
  )
  // Without a `hierarchy` the dialog has to read the lists itself, and here that read can't
  // succeed.
  await userEvent.click(await screen.findByRole('button', { name: /^Ideas/ }))
  await screen.findByText("Couldn't load your lists. Close and reopen to try again.")
})
