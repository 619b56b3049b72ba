/*
 * Checks the selection of tests on a small made-up repository, held as a map from path to content.
 * Contents matter only where the selection reads them: for imports, folder lists and the length of
 * a journey.
 */
import { expect, test } from 'vitest'
import { type Project, selectByChanges, selectByFilter, WALLS_TEST } from './select-tests'

/**
 * Not among the sources below, and neither is the walls test: a selection by changes adds both
 * without looking for them.
 */
const SMOKE = 'tests/journeys/smoke.test.ts'
const SOURCES = {
  'src/shared/button.tsx': '',
  'src/cortex/page.tsx': "import { Button } from '../shared/button'",
  'src/cortex/page.test.tsx': "const { Page } = await import('./page')",
  'src/tasks/board.ts': '',
  'src/tasks/board.test.ts': "import { board } from './board'",
  'tests/journeys/tasks/board.test.ts': '',
  'tests/journeys/tasks/panel.test.ts': 'the longest',
  'tests/journeys/knowledge/pages.test.ts': '',
  'tests/journeys/knowledge/folders.txt': 'cortex\n',
  'src/web_parts/chart/axis.ts': '',
  'tests/journeys/dashboards/cards.test.ts': '',
  'tests/journeys/dashboards/folders.txt': 'chart\n',
  'tests/journeys/web-parts/kit.test.ts': '',
  'tests/journeys/web-parts/folders.txt': 'web_parts\n',
}

function projectOf(sources: Record<string, string>): Project {
  return { files: Object.keys(sources), read: (file) => sources[file] ?? '' }
}

// The button reaches its test through two imports, the second a dynamic one. For `board.ts`, the
// board journey beats the longer panel journey, because it shares the word "board" as well as
// "tasks".
test.each([
  ['src/shared/button.tsx', ['src/cortex/page.test.tsx'], []],
  ['src/tasks/board.ts', ['src/tasks/board.test.ts'], ['tests/journeys/tasks/board.test.ts']],
  ['src/cortex/deleted.ts', [], ['tests/journeys/knowledge/pages.test.ts']],
  ['src/web_parts/chart/axis.ts', [], ['tests/journeys/dashboards/cards.test.ts']], // Not for its layer's name.
  ['src/app/tasks/cortex/deleted.ts', [], ['tests/journeys/tasks/panel.test.ts']], // Of two, the longer.
  ['README.md', [], []],
])('a change to %s selects its tests', (changed, unitTests, journeys) => {
  expect(selectByChanges(projectOf(SOURCES), [changed])).toEqual({
    unitTests: [WALLS_TEST, ...unitTests],
    journeys: [SMOKE, ...journeys],
  })
})

test('when too many tests are related, the closest are kept', () => {
  const distant = Array.from({ length: 200 }, (_, at) => [`src/cortex/${at}.test.ts`, "import './page'"])
  const project = projectOf({ ...Object.fromEntries(distant), ...SOURCES })
  // The 200 distant tests are two imports away from the button, but the board's test is one away
  // from the board. It therefore ranks first and survives the cut to 16.
  const { unitTests } = selectByChanges(project, ['src/shared/button.tsx', 'src/tasks/board.ts'])
  expect(unitTests).toContain('src/tasks/board.test.ts')
  expect(unitTests.length).toBeLessThan(100)
})

test("a domain's name also selects the tests in its other folders", () => {
  // The filter also stands for `/cortex/`, from the domain's `folders.txt`. Unlike a selection by
  // changes, it adds no walls test or smoke journey.
  expect(selectByFilter(projectOf(SOURCES), ['knowledge'])).toEqual({
    unitTests: ['src/cortex/page.test.tsx'],
    journeys: ['tests/journeys/knowledge/pages.test.ts'],
  })
})
