/*
 * Runs the mention menu in an editor, with a fake bridge to answer its requests. `writing` gives
 * the same two stores to the feeds and to the editor, so a typed "@" travels through the stores
 * and feeds to `briefMention` and comes back as rows. The tests read rows by their labels and
 * judge a pick by the Markdown it leaves. `lateAnswer` holds an answer back where the order of
 * events matters.
 */
import { act, render, screen, waitFor } from '@testing-library/react'
import { userEvent } from '@testing-library/user-event'
import type { Editor } from '@tiptap/core'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { pressIn, testEditor, typeInto } from '../../../../tests/test-editor'
import type { MentionAsk } from '../../../bridge/tasks/brief'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { documentEditorExtensions } from '../extensions/document-editor-extensions'
import { markdownOf } from '../markdown/lossless-markdown'
import { nameMatches } from './name-matches'
import { MentionPagesFeed } from './pages/mention-pages-feed'
import { createMentionPagesStore } from './pages/mention-pages-store'
import { MentionPeopleFeed } from './people/mention-people-feed'
import { createMentionPeopleStore } from './people/mention-people-store'

const id = (number: number) => `00000000-0000-4000-8000-00000000000${number}`
/**
 * Just the first and the last make a row: the guest, the missing id, the malformed id and the
 * unknown role drop out. The first name loses its extra spaces, and the blank one gives way to the
 * email.
 */
const MEMBERS = [
  { userId: id(1), name: ' Lucía  Ferrer', role: 'member' },
  { userId: id(2), name: 'Gus Guest', role: 'guest' },
  { name: 'No id' },
  { userId: 'abc', name: 'Bad id', role: 'owner' },
  { userId: id(3), name: 'Bot', role: 'robot' },
  { userId: id(4), name: ' ', email: 'may@example.com' },
]
const PAGES = [{ kind: 'cortex', id: id(5), name: 'Travel policy', location: 'Handbook' }]
const MADE = webJson(201, { page: { kind: 'cortex', id: id(6) } })
const NEW_LINK = `[Linked page](page:cortex/${id(6)})`

type Answers = Partial<Record<MentionAsk['ask'], () => Promise<WebAnswer>>>

function writing(answers: Answers = {}, markdown = '') {
  const asked: MentionAsk[] = []
  // The default answer serves people and pages alike, and filters the pages by `q`, so that a
  // query without a hit gets none.
  async function briefMention(request: MentionAsk) {
    asked.push(request)
    const query = new URLSearchParams(request.query ?? '').get('q') ?? ''
    const pages = PAGES.filter(({ name }) => nameMatches(name, query))
    return answers[request.ask]?.() ?? webJson(200, { members: MEMBERS, pages, newPage: { available: true } })
  }
  fakeBridge({ tasks: { briefMention } })

  const [mentionPeople, mentionPages] = [createMentionPeopleStore(), createMentionPagesStore(0)]
  render(
    <WorkspaceQueryProvider workspaceId="w">
      <MentionPeopleFeed people={mentionPeople} />
      <MentionPagesFeed pages={mentionPages} excludeSlug="notes" />
    </WorkspaceQueryProvider>,
  )
  const editor = testEditor(markdown, documentEditorExtensions({ placeholder: '', mentionPeople, mentionPages }))
  editor.view.focus()
  return { editor, asked }
}

function lateAnswer() {
  let resolve = (_answer: WebAnswer) => {}
  const promise = new Promise<WebAnswer>((settle) => (resolve = settle))
  return { promise, resolve }
}

const rows = () => screen.queryAllByRole('option').map((row) => row.getAttribute('aria-label'))
const activeRow = () => screen.queryByRole('option', { selected: true })?.getAttribute('aria-label')
const findRow = (name: string | RegExp) => screen.findByRole('option', { name })

async function pickNewPage(editor: Editor, title: string) {
  await typeInto(editor, `@${title}`)
  await findRow(`New page, ${title}`)
  // The new page row is not active by itself. Without the arrow, Enter would not pick it.
  expect(activeRow()).toBeUndefined()
  await pressIn(editor, 'ArrowDown')
  await pressIn(editor, 'Enter')
}

test('a lone "@" offers dates at once, and rows that arrive leave the chosen one chosen', async () => {
  const team = lateAnswer()
  const { editor, asked } = writing({ team: () => team.promise })
  expect(asked).toEqual([])
  await typeInto(editor, '@')
  await findRow('Travel policy, Handbook')
  // The page stands first, so one step chooses "Today". The two people then push it from the
  // second row to the fourth, and it must stay chosen.
  await pressIn(editor, 'ArrowDown')

  team.resolve(webJson(200, { members: MEMBERS }))
  await findRow('Lucía Ferrer')
  expect(rows()).toEqual([
    ...['Lucía Ferrer', 'may@example.com', 'Travel policy, Handbook'],
    ...['Today', 'Remind me, Tomorrow, 9:00 AM', 'Pick a date…'],
  ])
  expect(activeRow()).toBe('Today')
})

// Words may come in another order, cut short and without accents, as in "FER luci". With "may",
// the person keeps the month from being offered.
test.each([
  ['FER luci', 'Lucía Ferrer', 'Enter', `[@Lucía Ferrer](mention:${id(1)}) `],
  ['may', 'may@example.com', 'Enter', `[@may@example.com](mention:${id(4)}) `],
  ['pol', 'Travel policy, Handbook', 'Tab', `[Linked page](page:cortex/${id(5)}) `],
  ['march 3 2090', 'March 3, 2090', 'Enter', '[@March 3, 2090](date:2090-03-03) '],
])('"@%s" offers %s first, and %s picks it', async (query, row, key, markdown) => {
  const { editor } = writing()
  await typeInto(editor, `@${query}`)
  await waitFor(() => expect(activeRow()).toBe(row))
  await pressIn(editor, key)
  expect(markdownOf(editor)).toBe(markdown)
})

// A mark that ends a word must occur in the name: the full stop of "j." does, the comma of
// "lucia," doesn't. The two Hindi words differ in one vowel sign, so these signs must count, while
// a decomposed "à" equals the composed one.
test.each([
  ['Lucía Ferrer', 'fer luci', true],
  ['Lucía Ferrer', 'lucia,', false],
  ['Lucía Ferrer', 'lucia, f', false],
  ['Lucía Ferrer', 'lucia) ', false],
  ['J. O’Brien', 'j. o’b', true],
  ['मोना सिंह', 'मोना', true],
  ['मोना सिंह', 'मीना', false],
  ['Hà Nguyễn', 'Ha\u0300', true],
  ['Hà Nguyễn', 'Ha\u0300 ❤️', false],
])('of the person %s, "@%s" is a part: %s', (name, query, isPart) => {
  expect(nameMatches(name, query)).toBe(isPart)
})

// Three separate reasons: a letter before the "@", a space after it, and a caret in code. The last
// types a space first, so that only the code can be the reason.
test.each([
  ['', 'ann@'],
  ['', '@ a'],
  ['```\ncode\n```', ' @'],
])('in %j, typing %j opens nothing', async (markdown, typed) => {
  const { editor } = writing({}, markdown)
  editor.commands.setTextSelection(1)
  await typeInto(editor, typed)
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('without a connection it says so, and the picker still makes a reminder', async () => {
  const lost = async () => ({ kind: 'unreachable' }) as const
  const { editor } = writing({ team: lost, pages: lost })
  await typeInto(editor, '@')
  await screen.findByText(/Couldn't load people/)
  await screen.findByText(/Couldn't search pages/)

  // The picker starts from the typed date, so "Remind me" needs no choice of a day, and the time
  // comes out as 9:00 AM.
  await typeInto(editor, 'march 3 2090')
  await userEvent.click(await findRow('Pick a date…'))
  await userEvent.click(await screen.findByRole('button', { name: 'Remind me' }))
  expect(markdownOf(editor)).toMatch(/^\[@Mar 3, 2090, 9:00 AM\]\(remind:\S+\) $/)
  expect(rows()).toEqual([])
})

test.each<[string, (editor: Editor) => unknown, string]>([
  ['types on', (editor) => typeInto(editor, ' and more'), `See ${NEW_LINK} and more`],
  ['shortens the title', ({ commands }) => commands.deleteRange({ from: 9, to: 12 }), `See ${NEW_LINK} @Big`],
  ['retypes the line', ({ commands }) => commands.setContent('Now @Big up'), `Now ${NEW_LINK} `],
])('a new page is linked in its place when the writer %s meanwhile', async (_, edit, markdown) => {
  const made = lateAnswer()
  const { editor, asked } = writing({ 'new-page': () => made.promise })
  await typeInto(editor, 'See ')
  await pickNewPage(editor, 'Big up')
  await act(async () => edit(editor))
  made.resolve(MADE)

  await waitFor(() => expect(markdownOf(editor)).toBe(markdown))
  // Requests without a body drop out, so this also shows that one page was asked for, not two.
  expect(asked.flatMap(({ body }) => body ?? [])).toEqual(['{"title":"Big up","nextToSlug":"notes"}'])
})

test('no second page is made while one is on its way', async () => {
  const { editor, asked } = writing({ 'new-page': () => new Promise(() => {}) })
  await pickNewPage(editor, 'One')
  await typeInto(editor, ' ')
  await pickNewPage(editor, 'Two')
  expect(asked.filter(({ ask }) => ask === 'new-page')).toHaveLength(1)
})

test('a refused page leaves the typed text, says why, and disables the row', async () => {
  const { editor } = writing({
    'new-page': async () => webJson(403, { error: 'new_page_refused', reason: 'forbidden' }),
  })
  await pickNewPage(editor, 'One')
  await screen.findByText("You can't add a page next to this page.")
  expect(markdownOf(editor)).toBe('@One')

  // The refusal outlasts the query it came from: another title meets a disabled row too.
  await typeInto(editor, ' @Two')
  expect((await findRow('New page, Two')).getAttribute('aria-disabled')).toBe('true')
})
