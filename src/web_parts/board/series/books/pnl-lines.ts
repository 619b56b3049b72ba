import { tokenize } from '../metric-words'

/** The totals of a profit and loss, and which of them the words of a measure mean. */

export type QuickbooksPnlLine = 'income' | 'expenses' | 'net'

const PNL_INCOME_WORDINGS: ReadonlySet<string> = new Set(['income', 'revenue', 'sales', 'turnover'])
const PNL_EXPENSES_WORDINGS: ReadonlySet<string> = new Set([
  'expense',
  'expenses',
  'cost',
  'costs',
  'spend',
  'spending',
])
const PNL_NET_WORDINGS: ReadonlySet<string> = new Set([
  'net',
  'net income',
  'net profit',
  'net earnings',
  'profit',
  'earnings',
  'profit loss',
  'profit and loss',
])
/** "Total income" and "monthly income" are the income. */
const PNL_FILLER_WORDS: ReadonlySet<string> = new Set(['total', 'monthly', 'the'])

/** Sets one total against another: "income vs expenses", "sales - costs". */
const PNL_COMBINED_SEPARATOR = /[-–−/]|(?<![a-z])(?:vs|versus|minus|less|against)(?![a-z])/i

const INCOME_REVENUE_SALES_OR_TURNOVER_RE = /\b(?:income|revenues?|sales|turnover)\b/
const EXPENSE_COST_OR_SPEND_RE = /\b(?:expenses?|costs?|spend|spending)\b/
const VS_WORD_RE = /\b(?:vs|versus)\b/
const NET_PROFIT_OR_EARNINGS_RE = /\b(?:net|profits?|earnings)\b/

/** The total that a wording names. Nothing for any other line of the books, as "gross profit". */
export function quickbooksPnlLineForWording(wording: string | null | undefined): QuickbooksPnlLine | null {
  const named = pnlLineNamedOutright(normalizePnlWording(wording))
  if (named) return named
  const pieces = (wording ?? '').split(PNL_COMBINED_SEPARATOR).map(normalizePnlWording)
  const setsOneAgainstTheOther =
    pieces.length === 2 &&
    pieces.some((piece) => PNL_INCOME_WORDINGS.has(piece)) &&
    pieces.some((piece) => PNL_EXPENSES_WORDINGS.has(piece))
  return setsOneAgainstTheOther ? 'net' : null
}

/** For a chart that always draws one of them. */
export function quickbooksPnlLineNearestTotal(wording: string | null | undefined): QuickbooksPnlLine {
  const named = quickbooksPnlLineForWording(wording)
  if (named) return named
  const words = normalizePnlWording(wording)
  const mentionsIncome = INCOME_REVENUE_SALES_OR_TURNOVER_RE.test(words)
  const mentionsExpenses = EXPENSE_COST_OR_SPEND_RE.test(words)
  const mentionsNet = VS_WORD_RE.test(words) || NET_PROFIT_OR_EARNINGS_RE.test(words)
  if (mentionsNet || mentionsIncome === mentionsExpenses) return 'net'
  return mentionsExpenses ? 'expenses' : 'income'
}

function normalizePnlWording(wording: string | null | undefined): string {
  return tokenize(wording ?? '')
    .filter((word) => !PNL_FILLER_WORDS.has(word))
    .join(' ')
}

function pnlLineNamedOutright(wording: string): QuickbooksPnlLine | null {
  if (PNL_INCOME_WORDINGS.has(wording)) return 'income'
  if (PNL_EXPENSES_WORDINGS.has(wording)) return 'expenses'
  return PNL_NET_WORDINGS.has(wording) ? 'net' : null
}
