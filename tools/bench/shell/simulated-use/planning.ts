/*
 * Holds what a simulated user does with tasks and the inbox, as lists of acts that take a `User`.
 * An act walks to its place, waits until it is ready and then clicks or types. `openPlace` and
 * `openList` are the common ways in, and the acts on tasks build on them. A step that finds
 * nothing throws, and the caller is expected to count that and go on.
 */
import { runCommand } from '../../../../stand_in/platform/commands'
import type { Act, User } from './user'

const VIEWS = ['List', 'Board', 'Timeline', 'Calendar', 'Workload', 'Brief', 'Overview']

async function openPlace({ page, goTo, clickAny, below }: User) {
  await goTo('Tasks')
  const tree = page.getByRole('tree')
  // Expands a branch only when `below(3)` gives 0, so the tree opens up bit by bit over many acts.
  if (below(3) === 0) await clickAny(tree.getByRole('button', { name: /^Expand/ }))
  // Leaves out the buttons that fold a branch, add something or open a menu. "Harbour Hall"
  // matches, but "Expand Harbour Hall" and "Harbour Hall actions" don't.
  await clickAny(tree.getByRole('treeitem').getByRole('button', { name: /^(?!Expand|Collapse|Add to)(?!.*actions$)/ }))
}

async function openView(user: User) {
  await openPlace(user)
  await user.press(user.pick(VIEWS), user.page.getByRole('navigation', { name: 'Views' }))
  // The views have no common sign of being ready, so this waits a fixed time.
  await user.page.waitForTimeout(800)
  await user.clickAround(5)
}

async function openList(user: User) {
  await openPlace(user)
  await user.press('List', user.page.getByRole('navigation', { name: 'Views' }))
  // An empty list is ready too, so either its message or a task will do. `first` is needed because
  // Playwright refuses to wait for a locator that matches several elements.
  await user.page
    .locator('[data-view-area][aria-busy="false"] [data-task-id]')
    .or(user.page.getByText('No tasks here yet'))
    .first()
    .waitFor()
}

/** Most of what is added is deleted again, or an hour's end would show longer lists than its beginning. */
async function addTask(user: User) {
  const { page } = user
  await openList(user)
  const title = user.newWords()
  await user.press('Add task', page.locator('[data-tools-row]'))
  // The newline is typed as Enter, which submits the title.
  await page.keyboard.type(`${title}\n`)
  await page
    .getByText(/^Task added to/)
    .first()
    .waitFor()
  await page.keyboard.press('Escape')
  // Goes through the search because the new task may lie anywhere in the list, or outside what it
  // shows.
  const panel = await find(user, title)
  await writeComment(user)
  await user.press('More', panel)
  await page.getByRole('menuitem', { name: 'Delete task' }).click()
  // Only when the panel has gone is the deletion through, and the next act can start without it.
  await panel.waitFor({ state: 'detached' })
}

async function find({ page, press }: User, title: string) {
  await press('Search', page.locator('[data-tools-row]'))
  await page.getByRole('combobox', { name: 'Search tasks' }).fill(title)
  await page.getByRole('option', { name: title }).first().click()
  // The exact name keeps a task whose title merely contains this one from matching.
  const panel = page.getByRole('region', { name: title, exact: true })
  // The panel can stand there before its content does. This region shows that it has been filled.
  await panel.getByRole('region', { name: 'Time tracked' }).waitFor()
  return panel
}

async function writeComment(user: User) {
  const { page } = user
  await page.getByRole('tab', { name: 'Conversation' }).click()
  const box = page.getByRole('textbox', { name: 'Comment', exact: true })
  await box.fill(user.newWords())
  await box.press('Control+Enter')
  await page.waitForTimeout(200)
}

async function changeTask(user: User) {
  const { page } = user
  await openList(user)
  await user.clickAny(page.locator('[data-task-title]'))
  await page.getByRole('textbox', { name: 'Task name' }).first().waitFor()
  if (user.below(2) === 0) await writeComment(user)
  await user.clickAround(6)
}

async function changeRow(user: User) {
  await openList(user)
  // The colon sets the buttons in the rows, such as "Status: " with its value, apart from others
  // that begin with the same word.
  await user.clickAny(user.page.getByRole('button', { name: /^(Status|Assignee|Priority): / }))
  await user.clickAny(user.page.getByRole('option'))
}

async function openAutomations(user: User) {
  await openPlace(user)
  await user.press('Automate')
  await user.page.getByRole('dialog').waitFor()
  await user.clickAround(6)
}

async function openRecurring(user: User) {
  await user.goTo('Tasks')
  await user.press('Recurring tasks')
  await user.clickAround(3)
}

async function openInbox(user: User) {
  const { page } = user
  // Something new arrives before each visit, so the inbox has fresh things to open even late in
  // the hour.
  runCommand('inbox arrives', user.platform)
  await user.goTo('Inbox')
  await user.clickAny(page.getByRole('tablist', { name: 'Inbox boxes' }).getByRole('tab'))
  await page.waitForTimeout(300)
  await user.clickAround(6)
}

async function decide(user: User) {
  const { page } = user
  // Deciding uses up what waits for an answer, so a new arrival comes first.
  runCommand('inbox arrives', user.platform)
  await user.goTo('Inbox')
  await page.getByRole('tab', { name: /^Inbox/ }).click()
  await user.press(/^Needs you/, page.getByRole('navigation', { name: 'Inbox views' }))
  await user.clickAny(
    page.getByRole('list', { name: 'Needs you' }).getByRole('button', { name: /^(Approve|Reject): / }),
  )
}

/**
 * Repeated acts are picked more often: two of these eight are `openView` and two are `changeTask`.
 */
export const TASKS: readonly Act[] = [
  openView,
  openView,
  addTask,
  changeTask,
  changeTask,
  changeRow,
  openAutomations,
  openRecurring,
]
export const INBOX: readonly Act[] = [openInbox, decide]
