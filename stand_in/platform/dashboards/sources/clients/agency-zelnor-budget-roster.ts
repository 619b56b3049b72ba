/*
 * Shows the team of the budget sheet as a roster, as totals or as the list of those left out.
 * SOURCE splits the people by the names in `excluded_people`, decides whether pay may be seen, and
 * only then picks a table. Pay comes from the agency's month input, while role, capacity and
 * allocation come from the budget month; both use the same summary month.
 */
import { textsOf } from '../../../../../src/web_parts/board/contract/payload-readers'
import { PEOPLE } from '../../../company/people'
import type { PlatformState } from '../../../state'
import { agencyMonthInput } from '../../agency-month-input'
import { budgetMonth, summaryMonth } from '../../leadership/budget-months'
import { count, dollars, month, points, type SheetTable, sheetSource, text } from '../../leadership/sheet-table'

/** The team on the budget sheet. Without people to leave out it shows no pay, and those who are left out never have any. */
export const SOURCE = sheetSource('agency.zelnor_budget_roster', ({ state, params }) => {
  const excluded = textsOf(params.excluded_people)
  const everybody = peopleOf(state)
  // One matching name is enough, and one name can leave out several people.
  const isLeftOut = ({ person }: Person) => excluded.some((name) => holdsWords(person, name))
  const leftOut = everybody.filter(isLeftOut)
  const listed = everybody.filter((person) => !isLeftOut(person))
  // Every name must match somebody, or nobody's pay is shown: a misspelt name would otherwise
  // leave that person's pay in the table. The length is checked first because `every` is true for
  // an empty list.
  const showsPay =
    excluded.length > 0 && excluded.every((name) => leftOut.some(({ person }) => holdsWords(person, name)))
  if (params.table === 'roster_excluded') return excludedTable(leftOut)
  // Null hides the amounts and also the numbers of people.
  if (params.table === 'roster_totals') return totalsTable(state, showsPay ? listed : null)
  return rosterTable(state, listed, showsPay)
})

/**
 * A pay of null means that none is listed, which is not the same as a pay of 0.
 */
type Person = { readonly person: string; readonly pay: number | null }

/** The tab has the people of the leadership board, and Daniel, whom the boards leave out. */
function peopleOf(state: PlatformState): readonly Person[] {
  const { roster } = agencyMonthInput(state, summaryMonth(state))
  return [
    ...roster.map(({ person, salaryPerMonth }) => ({ person, pay: salaryPerMonth })),
    { person: PEOPLE.daniel.name, pay: null },
  ]
}

function holdsWords(person: string, name: string): boolean {
  // Accents and capitals don't count, and the spaces around both texts allow only whole words to
  // match: 'zoe' finds 'Zoë', but 'zo' doesn't.
  const wordsOf = (words: string) => ` ${words.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()} `
  return wordsOf(person).includes(wordsOf(name))
}

function excludedTable(people: readonly Person[]): SheetTable {
  return {
    columns: [text('person', 'Person'), text('excluded', 'Left out')],
    rows: people.map(({ person }) => [person, 'yes']),
  }
}

/** `null` shows no pay. */
function totalsTable(state: PlatformState, people: readonly Person[] | null): SheetTable {
  // Falling back to an empty list makes flatMap drop the missing pay, while a pay of 0 stays.
  const paid = people?.flatMap(({ pay }) => pay ?? []) ?? []
  // Pays of 5000, null and 4000 give a total of 9000 for 3 people, 1 of them blank. With no pay at
  // all the total is null and not 0.
  const total = paid.length > 0 ? paid.reduce((sum, pay) => sum + pay, 0) : null
  const blank = people ? people.length - paid.length : null
  const of = summaryMonth(state)
  // The second line is the month's own figure and doesn't depend on the people passed in.
  const { fixedOpex } = budgetMonth(state, of).pnl
  return {
    columns: [
      text('line', 'Line'),
      dollars('amount', 'Amount'),
      count('people', 'People'),
      count('blank', 'Without pay'),
      month(),
      count('order', 'Order'),
    ],
    rows: [
      ['Team and contractors only', total, people?.length ?? null, blank, of, 1],
      ['Leadership and admin', fixedOpex, null, null, of, 2],
    ],
  }
}

function rosterTable(state: PlatformState, people: readonly Person[], showsPay: boolean): SheetTable {
  // Used for role, capacity and allocation only; the pay arrives with `people`.
  const { roster } = budgetMonth(state, summaryMonth(state)).input
  return {
    columns: [
      text('person_id', 'Person ID'),
      text('person', 'Person'),
      text('role', 'Role'),
      dollars('salary_month', 'Monthly cost (loaded)'),
      text('business_unit', 'Business unit'),
      text('salary_status', 'Pay'),
      count('capacity_per_fte', 'Capacity per FTE'),
      points('grow_allocation', 'Grow allocation'),
      { ...month('start_date', 'Start date') },
      { ...month('end_date', 'End date') },
      text('dates_status', 'Dates'),
    ],
    rows: people.map(({ person, pay }) => {
      // Names must be equal here, unlike in holdsWords. Role and capacity come from the first line
      // found, the allocation from all of them: 60 and 40 give 100. Somebody without a line gets
      // null for all three.
      const rows = roster.filter((member) => member.person === person)
      const [row] = rows
      // The sheet lists some people on two lines, each with a part of their time.
      const allocation = row ? rows.reduce((sum, { growAllocationPct }) => sum + (growAllocationPct ?? 0), 0) : null
      // 'blank' tells that no pay is listed. It is replaced by 'not shown' while pay is hidden, so
      // the table doesn't reveal who has none.
      const payStatus = pay === null ? 'blank' : 'listed'
      return [
        ...[person.toLowerCase().replaceAll(' ', '-'), person, row?.roleText ?? null, showsPay ? pay : null, 'Grow'],
        ...[showsPay ? payStatus : 'not shown', row?.capacityAccounts ?? null, allocation],
        ...[null, null, null],
      ]
    }),
  }
}
