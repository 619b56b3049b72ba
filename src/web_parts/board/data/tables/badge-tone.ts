/** "zinc" is a word of a status without a colour of its own. */
export type BadgeTone = 'green' | 'amber' | 'red' | 'zinc'

const wholeWords = (words: string) => new RegExp(`(?:^|[^a-z])(?:${words})(?:$|[^a-z])`)

/** The first match decides, so that "not done" isn't green and "high risk" isn't amber. */
const TESTS: readonly (readonly [RegExp, BadgeTone | null])[] = [
  [/^green$/, 'green'],
  [/^red$/, 'red'],
  [wholeWords('yellow|amber|orange'), 'amber'],
  [wholeWords('urgent|high|highest|critical|blocker|p0|p1'), 'red'],
  [wholeWords('medium|normal|moderate|p2'), 'amber'],
  [wholeWords('low|lowest|minor|trivial|p3|p4'), 'zinc'],
  [
    /(?:^|[^a-z])(?:not|no|never|without|non|un(?!til|ion|it)[a-z]+|in(?:active|complete|valid)|dis[a-z]+)(?:$|[^a-z])/,
    null,
  ],
  [wholeWords('lost|failed|failure|refunded|rejected|declined|churned|canceled|cancelled'), 'red'],
  [
    wholeWords(
      'active|approved|available|complete|completed|delivered|done|healthy|live|ok|on track|paid|resolved|succeeded|success|won',
    ),
    'green',
  ],
  [
    wholeWords(
      'at risk|behind|delayed|in progress|in review|in transit|open|paused|pending|processing|trialing|waiting|warning|watch',
    ),
    'amber',
  ],
  [wholeWords('blocked|error|expired|off track|overdue|past due|past_due|stuck'), 'red'],
  [wholeWords('archived|closed|draft|ended|finished|inactive'), 'zinc'],
  [wholeWords('backlog|planned|scheduled|todo|to do|upcoming'), 'amber'],
]

/** The colour of a status, priority or health. */
export function badgeTone(value: string): BadgeTone | null {
  const text = value.trim().toLowerCase()
  return (text && TESTS.find(([pattern]) => pattern.test(text))?.[1]) || null
}
