/*
 * Drives the task menus by keyboard and mouse, finds their parts by role or text, and reads the
 * picks from mocks or from the menu itself. A menu is mounted either directly, with the page body
 * as its anchor, or through `Opener`, which adds a real trigger button for the cases that need
 * opening or the return of the focus.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ReactNode, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { guardTypedWords } from '../../shared/controls/guard-typed-words'
import { TaskLinkPicker } from '../panel/connections/connection-pickers'
import { SearchPanel } from '../search/task-search'
import { TaskAssigneeMenu, TaskPersonMenu, TaskPriorityMenu } from './attribute-menus'
import { rangePick, TaskDatesMenu } from './date-menus'
import type { Anchored } from './picker-card'
import { TaskMenuButton } from './task-menu-button'
import { useOpenMenu } from './use-open-menu'
import { useTaskAgents } from './use-task-agents'

const PEOPLE = ['Idris', 'Maren', 'Priya'].map((name) => ({ id: name, name }))
const button = (name: string | RegExp) => screen.getByRole('button', { name })

/**
 * Its child is mounted only while the menu is open, and gets the anchor and `onClose` from the
 * hook, so closing really unmounts the menu.
 */
function Opener({ children }: { children: (card: Anchored) => ReactNode }) {
  const menu = useOpenMenu<'menu'>()
  return (
    <>
      <button type="button" {...menu.triggerProps('menu')}>
        Open
      </button>
      {menu.card && children(menu.card)}
    </>
  )
}

function AssigneeMenu({ onPick, ...card }: Anchored & { onPick: () => void }) {
  // Read inside the mounted menu, so the request starts with the click on Open. The test can
  // therefore make it fail only after that click.
  const agents = useTaskAgents(true)
  return <TaskAssigneeMenu {...card} people={PEOPLE} agents={agents} current={PEOPLE[1] ?? null} onPick={onPick} />
}

test('the assignee menu starts at the current person, searches by group, and hands the focus back', async () => {
  const bridge = fakeBridge()
  const onPick = vi.fn()
  render(<Opener>{(card) => <AssigneeMenu {...card} onPick={onPick} />}</Opener>)
  await userEvent.click(button('Open'))
  await bridge.fail('chat.listAgents')
  screen.getByText('Agents couldn’t be listed.')

  await userEvent.keyboard('{ArrowDown}{Enter}{ArrowDown}{Enter}{ArrowDown}{Enter}')
  // The options run nobody, Idris, Maren, Priya. The menu starts at Maren, so the first ArrowDown
  // reaches Priya, the second wraps round to nobody, and the third reaches Idris. The mock doesn't
  // close the menu, which is why three picks in a row work.
  expect(onPick.mock.calls).toEqual([[PEOPLE[2]], [null], [PEOPLE[0]]])
  await userEvent.keyboard('people')
  // None of the three names contains the word, so these matches come from the group's name.
  expect(screen.getAllByRole('option')).toHaveLength(3)
  // The search now reads "peoplex". With no option left, Enter has nothing to pick and the count
  // stays at three.
  await userEvent.keyboard('x{Enter}')
  screen.getByText('No one matches')
  expect(onPick).toHaveBeenCalledTimes(3)

  await userEvent.keyboard('{Escape}')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.activeElement).toBe(button('Open'))
})

const CARD = { anchor: document.body, onPick() {}, onClose() {} }

test.each([
  ['people', <TaskAssigneeMenu key="people" {...CARD} people={PEOPLE} agents={{ status: 'loading' }} current={null} />],
  ['tasks', <SearchPanel key="tasks" spaceId="space" onOpen={() => {}} />],
  ['tasks to link', <TaskLinkPicker key="links" {...CARD} taskId="task" spaceId="space" linked={[]} />],
])('in a search for %s, a press on the magnifier leaves the cursor in the text', async (_, search) => {
  fakeBridge()
  render(search)
  // Read straight after the render, so it relies on the search taking the focus as it mounts. The
  // magnifier is the element just before the field.
  const field = document.activeElement
  await userEvent.click(field?.previousElementSibling ?? document.body)
  expect(document.activeElement).toBe(field)
})

function DatesMenu(card: Anchored) {
  const [days, setDays] = useState({ start: null, due: null })
  // The menu names the field it sets, and the other day is kept, so a later pick is checked
  // against the earlier one.
  const onPick = (field: string, day: string | null) => setDays({ ...days, [field]: day })
  return <TaskDatesMenu {...card} startDay={days.start} dueDay={days.due} today="2025-03-05" onPick={onPick} />
}

test('agents that arrive while the menu is open leave the active option where it is', async () => {
  const onPick = vi.fn()
  const menu = { anchor: document.body, people: PEOPLE, current: null, onPick, onClose: vi.fn() }
  const { rerender } = render(<TaskAssigneeMenu {...menu} agents={{ status: 'loading' }} />)
  const agents = [{ id: 'survey', name: 'Survey', agent: { picture: null } }]
  // The same component is rendered again, so its active option survives. Enter still picks nobody,
  // the first option, and ArrowUp wraps to the last one, which is now the agent.
  rerender(<TaskAssigneeMenu {...menu} agents={{ status: 'ready', agents }} />)
  await userEvent.keyboard('{Enter}{ArrowUp}{Enter}')
  // `agents` holds one agent, so it also equals the argument list of the second call.
  expect(onPick.mock.calls).toEqual([[null], agents])
})

test('a priority typed into its menu sets no other one', async () => {
  // The guard is set up for this test alone: what it returns runs as the clean-up when the test
  // ends.
  onTestFinished(guardTypedWords())
  const onPick = vi.fn()
  render(<TaskPriorityMenu {...CARD} current={null} onPick={onPick} />)
  // The Enter that ends a typed word must pick nothing. The next Enter has no letters before it,
  // so it picks the active option, urgent.
  await userEvent.keyboard('Low{Enter}')
  expect(onPick).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  expect(onPick).toHaveBeenCalledExactlyOnceWith('urgent')
})

test('the menu of people marks an agent who has the task', () => {
  const people = [...PEOPLE, { id: 'survey', name: 'Survey', agent: { picture: null } }]
  render(
    <TaskPersonMenu anchor={document.body} people={people} currentId="survey" onPick={vi.fn()} onClose={vi.fn()} />,
  )
  // `getByRole` throws on more than one match, so this also proves that no other option is marked.
  expect(screen.getByRole('option', { selected: true }).textContent).toContain('Survey')
})

test('the dates menu refuses a due day before the start, and goes on to the due day after a start', async () => {
  render(<Opener>{(card) => <DatesMenu {...card} />}</Opener>)
  // Today is Wednesday, March 5. Next Monday makes the start March 10, and the menu then turns to
  // the due day without another press. This Friday is March 7, before the start, so it is refused.
  for (const name of ['Open', /^Start/, 'Next Monday', 'This Friday']) await userEvent.click(button(name))
  expect(screen.getByRole('alert').textContent).toBe('Due can’t be before the start date (Mar 10).')

  // The start day itself is allowed as the due day, and a valid pick clears the alert.
  await userEvent.click(button('2025-03-10'))
  expect(screen.queryByRole('alert')).toBeNull()
  screen.getByRole('button', { name: 'Due Mar 10', pressed: true })
  // The rule holds from the other side too: a start of March 11 is refused while the due day is
  // March 10.
  expect(rangePick('start', '2025-03-11', null, '2025-03-10').kind).toBe('refuse')
})

test('a menu opens on its first usable item, and stays open on one that is off', async () => {
  const run = vi.fn()
  const items = [
    { key: 'off', label: 'Follow', off: 'Not yet', run },
    { key: 'on', label: 'Move', run },
  ]
  render(
    <TaskMenuButton label="More" items={items}>
      …
    </TaskMenuButton>,
  )
  await userEvent.click(button('More'))
  // The menu opens on Move, since Follow is off. ArrowUp goes to Follow, where Enter runs nothing.
  // The menu has to stay open for the next two keys to reach Move.
  await userEvent.keyboard('{ArrowUp}{Enter}')
  expect(run).not.toHaveBeenCalled()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  // The action gets the menu's button, so that a picker it opens has something to hang from.
  expect(run.mock.calls).toEqual([[button('More')]])
})
