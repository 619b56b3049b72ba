/*
 * Holds fixed sample answers for the cockpits, plus a function that builds a people review for a
 * chosen month. The figures are meant to agree with each other: tiles are sums over the clients,
 * and role labor is the sum over that role's people. Gaps such as null figures, empty lists and
 * unread months are spread over particular places, so changing a number or an index can break a
 * total or remove a case. Nothing is random, so the same input gives the same sample.
 */
import type { CapacityCockpitState } from './capacity/capacity-cockpit-view'
import type { PeopleMonth, PeopleReviewAnswer, PeopleReviewPerson } from './people/people-review-view'
import type { RolePerformanceAnswer, RolePerformanceRole } from './role-performance/role-performance-view'
import { yearUpTo } from './v10/cockpit-months'
import type { CockpitV10Served } from './v10/cockpit-v10-served'

// What the gallery and the tests read.

const NAMES = ['Aurelie Blanc', 'Bram Visser', 'Carmen Oduya', 'Dmitri Falk', 'Esther Nakamura']

/**
 * Revenue is 9,800 + 4,900 + 12,300 = 27,000 and labor 7,200 + 5,400 + 5,200 = 17,800, which
 * leaves 9,200 or 34.1 percent. The client with null figures adds nothing. Labor by person falls
 * by 220 from 4,000: the first three make 11,340 and the last two 6,460, together 17,800 again.
 */
export const SAMPLE_CAPACITY: CapacityCockpitState = {
  status: 'ready',
  view: {
    range: { startDate: '2026-03-01', endDate: '2026-03-31' },
    salaries: 'shown',
    tiles: { revenue: 27_000, labor: 17_800, profit: 9_200, margin: 34.1 },
    clients: [
      { name: 'Harbour Hall', revenue: 9_800, labor: 7_200, profit: 2_600, margin: 26.5 },
      { name: 'Sundial Hotels', revenue: 4_900, labor: 5_400, profit: -500, margin: -10.2 },
      { name: 'Kiyose Library', revenue: 12_300, labor: 5_200, profit: 7_100, margin: 57.7 },
      { name: 'Museum of Tides', revenue: null, labor: null, profit: null, margin: null },
    ],
    roles: [
      { label: 'Strategists', labor: 11_340, role: 'Strategist' },
      { label: 'Designers', labor: 6_460, role: 'Designer' },
    ],
    persons: NAMES.map((label, place) => ({
      ...{ label, labor: 4_000 - 220 * place },
      role: place < 3 ? 'Strategist' : 'Designer',
    })),
  },
}

/**
 * Retention runs 96, 90, 84 against a target of 90, so two are on target and one is below, as the
 * summary says. The third person has departed and has no activity in launches; the others stand at
 * 5 and 4 of 8. Cells follow the order of kpis.
 */
const strategists: RolePerformanceRole = {
  name: 'Strategist',
  summary: { people: 3, onTarget: 2, belowTarget: 1, unscored: 0 },
  labor: 11_340,
  kpis: [
    { key: 'retention', name: 'Retention', target: 90, unit: 'percent' },
    { key: 'launches', name: 'Launches', target: 8, unit: 'count' },
  ],
  people: [0, 1, 2].map((place) => ({
    ...{ person: String(place + 1), name: NAMES[place] ?? null, departed: place === 2, labor: 4_000 - 220 * place },
    cells: [
      { kind: 'rate', value: 96 - 6 * place, unit: 'percent', onTarget: place < 2 },
      place === 2 ? { kind: 'no_activity' } : { kind: 'pace', done: 5 - place, due: 8 },
    ],
  })),
}

/**
 * The people day lies before the 2026-03-31 on which the capacity sample ends, so showing both
 * together brings up the note about differing days. The second role has no KPIs, people or labor
 * figure and exercises the empty states.
 */
export const SAMPLE_ROLE_PERFORMANCE: RolePerformanceAnswer = {
  status: 'ready',
  view: {
    ...{ month: '2026-03', salaries: 'shown', peopleDay: '2026-03-28' },
    counts: { notYetTrackable: 3, sourceNotRunning: 1, openDataGaps: 0 },
    peopleNote: 'People who left this month are in the list.',
    roles: [
      strategists,
      {
        ...{ name: 'Designer', labor: null, kpis: [], people: [] },
        summary: { people: 0, onTarget: 0, belowTarget: 0, unscored: 0 },
      },
    ],
  },
}

const KPIS = [
  { key: 'retention', name: 'Client retention', target: 90 },
  { key: 'launches', name: 'Launches on time', target: 80 },
]

/** A year of months up to the given one. */
export function samplePeopleReview(newestMonth: string, unread = 0): PeopleReviewAnswer {
  const months = yearUpTo(newestMonth)
  // The place decides which case a person shows. Place 2 has null clients and several capacity
  // matches, place 3 an empty client list, place 1 null churn. Place 0 has churned clients, and
  // its average of 64,000 rests on the one known value. Place 4 is the only designer here, unlike
  // in the capacity sample, where place 3 is one too.
  const people = NAMES.map((name, place): PeopleReviewPerson => {
    const isDesigner = place === 4
    return {
      ...{ id: `person-${place}`, name, role: isDesigner ? 'Designer' : 'Strategist', kpis: isDesigner ? [] : KPIS },
      department: isDesigner ? 'creative' : 'ecom',
      months: months.map((key, at) => sampleMonth(key, place, at)),
      clients: place === 2 ? null : place === 3 ? [] : clientsOf(place),
      capacityMatch: place === 2 ? 'several' : 'matched',
      churn:
        place === 1
          ? null
          : { clients: place === 0 ? churnedBefore(months) : [], averageLtv: place === 0 ? 64_000 : null },
      labor: 4_000 - 220 * place,
    }
  })
  return { status: 'ready', view: { people, unread, salaries: 'shown' } }
}

/** Two people carry the hall. */
function clientsOf(place: number) {
  const hall = { name: 'Harbour Hall', retainer: 9_800, bonus: 1_150 }
  // Place 0 alone gets a second client, one without a bonus.
  return place === 0 ? [hall, { name: 'Sundial Hotels', retainer: 4_900, bonus: 0 }] : [hall]
}

function churnedBefore(months: readonly string[]) {
  // Indexes 7 and 2 count from the start of the list of months; a shorter list gives an empty
  // month. The second entry has neither start nor value.
  return [
    { name: 'Museum of Tides', startMonth: '2024-02', churnMonth: months[7] ?? '', months: 24, ltv: 64_000 },
    { name: 'Old Mill', startMonth: null, churnMonth: months[2] ?? '', months: null, ltv: null },
  ]
}

/**
 * Here person is the place in the list of people and place the position of the month. Person 3 has
 * no data in any month, and person 1 has one unread month, at position 4.
 */
function sampleMonth(month: string, person: number, place: number): PeopleMonth {
  if (person === 3) return { kind: 'no_data', month }
  if (place === 4 && person === 1) return { kind: 'unread', month }
  const results = KPIS.map(({ key, target }, kpi) => {
    // The remainder of 31 keeps the percentage between 70 and 100. Person 0 in the first month
    // gets 70 for retention, below 90, and 81 for launches, above 80, so met is 1 of 2.
    const percent = 70 + ((person * 7 + place * 5 + kpi * 11) % 31)
    return { key, target, percent, onTarget: percent >= target }
  })
  return {
    kind: 'data',
    month,
    results,
    scored: results.length,
    met: results.filter(({ onTarget }) => onTarget).length,
  }
}

/**
 * Profit leaves the bonus out: 14,700 retainer less 12,600 labor is 2,100, or 14.3 percent. The
 * second client has no strategist and a loss.
 */
export const SAMPLE_COCKPIT_V10: CockpitV10Served = {
  facing: 'internal',
  state: {
    status: 'ready',
    view: {
      variant: 'internal-salaries',
      range: { startDate: '2026-03-01', endDate: '2026-03-31' },
      tiles: { retainerRevenue: 14_700, bonusRevenue: 1_150, labor: 12_600, profit: 2_100, margin: 14.3 },
      clients: [
        {
          ...{ name: 'Harbour Hall', strategist: 'Aurelie Blanc', retainerRevenue: 9_800, bonusRevenue: 1_150 },
          ...{ laborSalary: 7_200, profit: 2_600, margin: 26.5, decision2027: 'Keep' },
        },
        {
          ...{ name: 'Sundial Hotels', strategist: null, retainerRevenue: 4_900, bonusRevenue: 0 },
          ...{ laborSalary: 5_400, profit: -500, margin: -10.2, decision2027: 'Reprice' },
        },
      ],
    },
  },
  channelPeaks: null,
}
