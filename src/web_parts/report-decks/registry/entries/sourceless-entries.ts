/*
 * Declares metrics whose figures can't be computed from the collected inputs. Each passes through
 * one helper that completes the entry and makes its computation answer with the same "connector
 * missing" result. The registry lists them after the base metrics, which gives them an identity, a
 * unit and a row in the picker like the others.
 */
import { type ConnectorSlug, SUBSCRIPTION_SOURCE_SLUG } from '../connector-slug'
import type { MetricEntry } from '../metric-entry'
import { CONNECTOR_MISSING } from '../metric-result'

/**
 * Leaves out what the helper fills in, so a declaration can't bring its own `compute` or `deps`.
 * The connector is given flat here and nested under `source` in the finished entry.
 */
type SourcelessMetric = Pick<MetricEntry, 'key' | 'label' | 'description' | 'synonyms' | 'unit'> & {
  readonly connector: ConnectorSlug
}

// Two sources count subscribers. So none of these is called "subscriber count" alone: the operator is asked.
export const SUBSCRIPTION_METRIC_ENTRIES: readonly MetricEntry[] = [
  sourcelessMetric({
    key: 'active_subscribers',
    label: 'Active Subscribers',
    description:
      'Count of active subscribers at period end, from the merchant’s subscription platform (e.g. ReCharge / Appstle). No connector yet — handed in at generation.',
    synonyms: ['active subscribers', 'active subscriber count'],
    unit: 'count',
    connector: SUBSCRIPTION_SOURCE_SLUG,
  }),
  sourcelessMetric({
    key: 'net_new_subscribers',
    label: 'Net New Subscribers',
    description:
      'New subscribers minus churned subscribers over the period, from the subscription platform. No connector yet — handed in at generation.',
    synonyms: ['net new subscribers', 'net new subs', 'net subscriber growth'],
    unit: 'count',
    connector: SUBSCRIPTION_SOURCE_SLUG,
  }),
  sourcelessMetric({
    key: 'subscriber_churn_rate',
    label: 'Subscriber Churn Rate',
    description:
      'Share of subscribers who churned over the period, from the subscription platform. No connector yet — handed in at generation.',
    synonyms: ['subscriber churn rate', 'subscription churn rate', 'churn rate', 'subscriber churn'],
    unit: 'percentage',
    connector: SUBSCRIPTION_SOURCE_SLUG,
  }),
  // Realised over the period: a monthly run rate is another figure.
  sourcelessMetric({
    key: 'subscription_revenue',
    label: 'Subscription Revenue',
    description:
      'Recurring revenue from subscriptions over the period, from the subscription platform (or Shopify subscription orders). No connector yet — handed in at generation.',
    synonyms: ['subscription revenue', 'recurring revenue'],
    unit: 'currency',
    connector: SUBSCRIPTION_SOURCE_SLUG,
  }),
  sourcelessMetric({
    key: 'reactivation_rate',
    label: 'Reactivation Rate',
    description:
      'Share of churned subscribers who reactivated over the period, from the subscription platform. No connector yet — handed in at generation.',
    synonyms: ['reactivation rate', 'win-back rate', 'winback rate'],
    unit: 'percentage',
    connector: SUBSCRIPTION_SOURCE_SLUG,
  }),
  sourcelessMetric({
    key: 'subscription_tenure',
    label: 'Avg. Subscription Tenure',
    description:
      'Average length of time a subscriber stays active, in months, from the subscription platform. No connector yet — handed in at generation.',
    synonyms: ['subscription tenure', 'average subscription tenure', 'avg subscription tenure', 'subscriber tenure'],
    unit: 'duration',
    connector: SUBSCRIPTION_SOURCE_SLUG,
  }),
]

/**
 * Not part of the array above, so the registry has to name it separately. Its place there also
 * decides its place in the picker, after the subscription metrics.
 */
export const SMS_SUBSCRIBERS_ENTRY = sourcelessMetric({
  key: 'sms_subscribers',
  label: 'SMS Subscribers',
  description:
    'Count of people who receive text messages at period end, from the SMS platform. No connector yet — handed in at generation.',
  synonyms: ['sms subscriber count', 'text message subscribers'],
  unit: 'count',
  connector: 'sms',
})

/**
 * Must stay a hoisted function declaration: the constants above call it while the module loads,
 * and an arrow function in a `const` down here would throw at that point. Taking `connector` out
 * of the rest keeps it from being spread into the entry beside `source`. The computation ignores
 * its run, so `deps` is empty.
 */
function sourcelessMetric({ connector, ...metric }: SourcelessMetric): MetricEntry {
  return { ...metric, source: { connector }, deps: [], compute: () => CONNECTOR_MISSING }
}
