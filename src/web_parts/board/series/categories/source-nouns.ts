import { DATASET_COUNT_UNIT } from '../../data/datasets/dataset-limits'
import { namesRowNoun } from '../metric-words'

/** What the rows of a source are, the first as a count of them is named. */
const SOURCE_ROW_NOUNS: Readonly<Record<string, readonly [string, ...string[]]>> = {
  'agent.actions': ['actions'],
  'agent.findings': ['findings'],
  'hubspot.crm': ['records', 'deals', 'contacts', 'companies'],
  'jira.issues': ['issues', 'tickets'],
  'klaviyo.performance': ['messages', 'campaigns', 'flows'],
  'linear.issues': ['issues'],
  'shopify.customer_spend': ['customers'],
  'shopify.product_sales': ['products'],
  'stripe.charges': ['charges', 'payments'],
  'stripe.invoices': ['invoices'],
  'stripe.payouts': ['payouts'],
  'stripe.subscriptions': ['subscriptions'],
}

/** "charges": what a count of a source's rows counts. */
export function countUnit(source: string): string {
  return nounsOf(source)[0] ?? DATASET_COUNT_UNIT
}

/** Whether a measure asks for the rows themselves, as "open issues" does of a list of issues. */
export function namesSourceRows(source: string, metric: string): boolean {
  return namesRowNoun(metric, nounsOf(source))
}

function nounsOf(source: string): readonly string[] {
  return Object.hasOwn(SOURCE_ROW_NOUNS, source) ? (SOURCE_ROW_NOUNS[source] ?? []) : []
}
