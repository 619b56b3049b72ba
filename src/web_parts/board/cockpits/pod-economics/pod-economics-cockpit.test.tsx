/*
 * Tests the whole board through what a reader sees and does, with one sample view as the sheet.
 * `show` mounts the board and hands back a function that serves it a new view, while the other
 * helpers find fields, regions and a brand's contribution by their accessible names. The tests
 * cover typed assumptions, plans, damaged or missing figures and the states without any figures.
 * Amounts in them follow from the sample, so changing the sample changes what they expect.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { WebPartRoot } from '../../../kit/web-part-root'
import { A2uiPodEconomicsBoard } from './a2ui-pod-economics-board'
import type { PodEconomicsView } from './pod-economics-view'
import { samplePodEconomics } from './sample-pod-economics'

const VIEW = samplePodEconomics()

function show(view: PodEconomicsView = VIEW) {
  const board = (next: PodEconomicsView) => (
    <WebPartRoot>
      <A2uiPodEconomicsBoard title="Pod economics" data={{ state: 'ready', view: next }} />
    </WebPartRoot>
  )
  const { rerender } = render(board(view))
  // Rerenders the same tree and doesn't mount a second one, so typed texts, focus and the picked
  // plan survive, as they would when the sheet brings new figures.
  return (next: PodEconomicsView) => rerender(board(next))
}

const field = (name: RegExp) => screen.getByRole<HTMLInputElement>('textbox', { name })
const region = (name: string) => within(screen.getByRole('region', { name }))
const openAssumptions = () => userEvent.click(screen.getByRole('button', { name: 'Assumptions' }))
/**
 * Cell 6 is the contribution only while net terms are hidden: revenue, variable, strategist,
 * deliverables, talent and agents are cells 0 to 5, and the name is a `th` and isn't counted.
 */
const contributionOf = (name: string) => {
  const row = region('Client economics').getByRole('rowheader', { name }).closest('tr')
  return row?.querySelectorAll('td')[6]?.textContent
}

test('a typed rate changes every figure at once, and a reset brings the sheet’s back', async () => {
  show()
  await openAssumptions()
  await userEvent.clear(field(/Agent rate/))
  // Typed in two steps, so the field has to keep its text after the figures were counted with 2,
  // and the next digit has to make it 20.
  await userEvent.type(field(/Agent rate/), '2')
  await userEvent.type(field(/Agent rate/), '0')
  expect(region('Key figures').getByText('$10,000')).toBeTruthy()
  expect(region('From revenue to operating margin').getByText('-$2,000')).toBeTruthy()
  // The ten points more cost this brand $600: $6,400 at a rate of 10 becomes $5,800 at 20.
  expect(contributionOf('Harbour Hall')).toContain('$5,800')
  expect(region('Scenarios').getByRole('radio', { name: /As it is/ }).textContent).toContain('$10,000')
  await userEvent.click(screen.getByRole('button', { name: 'Reset to the sheet' }))
  expect(field(/Agent rate/).value).toBe('10')
  expect(contributionOf('Harbour Hall')).toContain('$6,400')
})

test('a text that is no amount changes nothing and says so, and new figures of the sheet keep what was typed', async () => {
  const serve = show()
  await openAssumptions()
  await userEvent.clear(field(/Software/))
  expect(field(/Software/).ariaInvalid).toBe('true')
  expect(region('Key figures').getByText('$9,000')).toBeTruthy()
  await userEvent.clear(field(/Target/))
  await userEvent.type(field(/Target/), '25.')
  // Three cases meet here. The target was edited and keeps its text, dot included. The agent rate
  // wasn't touched and follows the sheet to 12. The emptied software field stays empty, but as an
  // empty text never became an amount, the figures use the sheet's 900.
  serve({ ...VIEW, assumptions: { agentRate: 12, softwarePerMonth: 900, targetMarginPct: 50 } })
  expect(field(/Target/).value).toBe('25.')
  expect(document.activeElement).toBe(field(/Target/))
  expect([field(/Agent rate/).value, field(/Software/).value]).toEqual(['12', ''])
  expect(screen.getByText(/The figures still use 900/)).toBeTruthy()
})

test('a picked plan fills the cards, and the live one brings today back', async () => {
  show()
  const scenarios = region('Scenarios')
  await userEvent.click(scenarios.getByRole('radio', { name: /More retainers/ }))
  expect(region('Key figures').getByText('$28,000')).toBeTruthy()
  // The arrow moves the choice up to the live row, which switches back to today without forgetting
  // the pick. That is why "Planned" below brings the $28,000 back.
  await userEvent.keyboard('{ArrowUp}')
  expect(region('Key figures').getByText('$20,000')).toBeTruthy()
  await userEvent.click(scenarios.getByRole('radio', { name: 'Planned' }))
  expect(region('Key figures').getByText('$28,000')).toBeTruthy()
})

test('a damaged brand costs itself alone, also in what people do for it', () => {
  const [hall, ...others] = VIEW.brands
  // What the server sends isn't checked yet.
  show({ ...VIEW, brands: [{ ...hall, name: null }, ...others] as unknown as PodEconomicsView['brands'] })
  // What a person does is listed by the place of the brand. The damaged brand has to leave those
  // lists as well, or Ada's numbers would slide under the wrong names.
  const map = region('Who works for whom')
  expect(map.getAllByRole('columnheader').map(({ textContent }) => textContent)).toEqual([
    ...['Sundial Hotels', 'Museum of Tides'],
  ])
  expect(map.getAllByRole('rowheader', { name: 'Ada' })[0]?.closest('tr')?.textContent).toBe('Ada20')
})

test('a figure that the sheet lacks is blank, as all that follows from it, and the others stay', () => {
  const [hall, ...others] = VIEW.brands
  const talentless = hall && { ...hall, talentCost: null }
  show({ ...VIEW, totals: { ...VIEW.totals, idleCost: null }, brands: talentless ? [talentless, ...others] : [] })
  const steps = region('From revenue to operating margin').getAllByRole('listitem')
  // Of seven steps only the fifth and the seventh end in a dash: the missing idle cost and what
  // follows from it. The brand's missing talent cost blanks no step, as the steps use the month's
  // totals.
  expect(steps.map(({ textContent }) => /—$/.test(textContent ?? ''))).toEqual([
    ...[false, false, false, false, true, false, true],
  ])
  expect(region('Key figures').getByText('$20,000')).toBeTruthy()
  expect(region('Revenue target').getByText(/lacks a figure/)).toBeTruthy()
  expect(contributionOf('Harbour Hall')).toBe('—')
  expect(contributionOf('Sundial Hotels')).toContain('$')
})

test('a target that the model can’t reach is refused, and amounts are edited without their commas', async () => {
  show({ ...VIEW, assumptions: { ...VIEW.assumptions, softwarePerMonth: 1200 } })
  await openAssumptions()
  await userEvent.clear(field(/Target/))
  await userEvent.type(field(/Target/), '96')
  // 96 is above the limit of 95, so the field explains itself and the figures never show it.
  expect(screen.getByText(/95% at most/)).toBeTruthy()
  expect(region('Revenue target').queryByText('96%')).toBeNull()
  expect(field(/Software/).value).toBe('1,200')
  await userEvent.click(field(/Software/))
  // Focus has taken the comma out, so the added digit turns 1200 into 12000. Leaving the field
  // puts the comma back.
  await userEvent.keyboard('{End}0')
  expect(region('From revenue to operating margin').getByText('-$12,000')).toBeTruthy()
  await userEvent.tab()
  expect(field(/Software/).value).toBe('12,000')
  await userEvent.clear(field(/Software/))
  // A comma in the wrong place makes this no amount. The text is left as typed and isn't read as
  // 145,050.
  await userEvent.type(field(/Software/), '1450,50{Tab}')
  expect(field(/Software/).value).toBe('1450,50')
})

test.each([
  [{ state: 'cannot_read', reason: 'Its Pod Economics tab is gone.' }, /tab is gone/],
  [{ state: 'not_available' }, /isn’t available/],
  [{ state: 'ready', view: { ...VIEW, totals: null } }, /can’t be read/],
  ['nonsense', /can’t be read/],
])('%o shows why there are no figures', (data, reason) => {
  render(<A2uiPodEconomicsBoard title="Pod economics" data={data} />)
  expect(screen.getByText(reason)).toBeTruthy()
})
