/** Stands for a value that the platform doesn't have. */
export const DASH = '—'

/**
 * Some of these texts are also the accessible names by which the tests find controls, such as
 * "Person" and "Clear filters". Rewording one means changing its test as well.
 */
export const CALL_ANALYZER_COPY = {
  // The column's section
  section: 'Scores',
  loading: 'Loading scores…',
  failed: "Couldn't load the scores.",
  empty: 'No dashboards yet.',
  grade: 'Grade',
  gradeExplained: 'The average grade of its calls',
  newDashboard: 'New dashboard',
  newDashboardTitle: 'Make a dashboard in your browser',
  newDashboardUnavailable: 'Dashboards are made in Vemra on the web.',

  // The page
  pageLoading: 'Loading the dashboard…',
  pageFailed: "Couldn't load this dashboard.",
  pageNotFound: 'This dashboard is no longer here',
  pageScorecardGone: "This dashboard's scorecard was deleted",
  // Puts the name between curly quotes as it is, without trimming or shortening it.
  scoredWith: (scorecard: string) => `Scored with “${scorecard}”`,
  figures: 'Figures',
  noTrend: 'No scores in this period.',

  // A board
  filtersLabel: 'Filters',
  period: 'Period',
  allTime: 'All time',
  last30Days: 'Last 30 days',
  person: 'Person',
  allPeople: 'Everybody',
  allTypes: 'All types',
  search: 'Search the scored calls',
  searchPlaceholder: 'Search',
  clearFilters: 'Clear filters',
  calls: 'Scored calls',
  // The order of the arguments matters, as both are numbers: callsShown(3, 40) gives "3 of 40".
  callsShown: (shown: number, total: number) => `${shown} of ${total}`,
  columnGrade: 'Grade',
  columnCall: 'Call',
  columnClient: 'Client',
  columnPerson: 'Person',
  columnType: 'Type',
  columnScore: 'Score',
  untitledCall: 'Untitled call',
  noCalls: 'No scored calls match these filters.',
  noCallsYet: 'No call has been scored yet.',

  // A standup week
  week: 'Week',
  weekBefore: 'Previous week',
  weekAfter: 'Next week',
  noLaterWeek: 'This is the latest week.',
  standups: 'Standups',
  noStandups: 'No standups in this week.',
  mustHitMissed: 'Must-hit missed',
  people: 'People',
  // Takes a time that is already formatted as text. It starts in lower case because the person's
  // card joins it to other text after a middle dot.
  avgTalk: (time: string) => `talks ${time} on average`,
}
