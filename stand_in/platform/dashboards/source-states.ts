/*
 * Replaces the good answer of a source with a state that was chosen by command. sourceCommand
 * checks the name and stores it by source id in chosenStates; inChosenState looks it up there and
 * fails, empties or changes the answer. The changes themselves stand in STATES, by source and then
 * by state. A choice holds until another one replaces it, or, for TikTok Ads, until its
 * integrations page is opened.
 */
import { A2UI_ACCESS_DENIED, type A2uiBoundSource, isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import {
  KLAVIYO_REVENUE_EXCLUDED_CLIENTS_KEY,
  KLAVIYO_REVENUE_SETUP_KEY,
} from '../../../src/web_parts/board/data/klaviyo/klaviyo-revenue'
import {
  TIKTOK_ADS_GMV_MAX_STATE_SENTENCES,
  TIKTOK_ADS_INTEGRATIONS_PATH,
} from '../../../src/web_parts/board/data/tiktok/tiktok-ads-gmv-max'
import { TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES } from '../../../src/web_parts/board/data/tiktok/tiktok-shop-copy'
import type { Command } from '../domain'
import { page, type Route } from '../route'
import { defineStore, type PlatformState } from '../state'
import { bound, failed } from './board-source'

/** Lets a connected tool answer with a state that Tidewell's own figures never have. */

const TIKTOK_ADS = 'tiktok_ads.gmv_max'

type Payload = Readonly<Record<string, unknown>>
/**
 * Takes the answer's data and the name of the state, and returns a new object, leaving the data it
 * was given as they were.
 */
type Change = (data: Payload, state: string) => Payload

/**
 * Keeps nothing but the source, so no figure remains beside the state.
 */
const FAILS: Change = ({ source }, state) => ({ source, state })
/**
 * The reason is the name of the state itself, as inChosenState passes it on.
 */
const NO_FIGURE: Change = (data, reason) => ({ ...data, value: null, reason })
const NO_MONTHS: Change = (data, reason) => ({ ...data, monthly: 'unavailable', reason, value: null, months: null })
const UNSURE: Change = (data) => ({ ...data, confidence: 'unavailable' })
const SHOP_CHOICE = { scope: 'workspace', availableShopNames: ['Tidewell panels', 'Tidewell kits'] }
const needsChoice: Change = (data, state) => ({ ...FAILS(data, state), shopChoice: SHOP_CHOICE })

/**
 * Gives several states one change: the names a and b with FAILS become { a: FAILS, b: FAILS }.
 */
const all = (states: readonly string[], change: Change) => Object.fromEntries(states.map((state) => [state, change]))

/**
 * Within a source, an entry written after a spread wins over the same name from it. That is how
 * the two states that need a choice of shop get more than FAILS, so the order matters.
 */
const STATES: Readonly<Record<string, Readonly<Record<string, Change>>>> = {
  [TIKTOK_ADS]: {
    ...all(Object.keys(TIKTOK_ADS_GMV_MAX_STATE_SENTENCES), FAILS),
    // Touches only the earlier period; the current figures stay.
    previous_unreadable: (data) => ({ ...data, previous: { state: 'unreadable' } }),
  },
  'tiktok_shop.performance': {
    ...all(Object.keys(TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES), FAILS),
    shop_required: needsChoice,
    unknown_shop: needsChoice,
    not_ready: (data) => ({ ...data, totals: null }),
    provisional: (data) => ({ ...data, provisional: true }),
    sample: (data) => ({ ...data, sample: true }),
    other_time_zone: (data) => ({ ...data, timeZoneNotice: 'TikTok gives this shop no figures by day.' }),
  },
  'klaviyo.revenue': {
    // This source tells its state in `status`, where FAILS would write `state`.
    no_access: ({ source }) => ({ source, status: 'no_access' }),
    some_clients: (data) => ({ ...data, [KLAVIYO_REVENUE_EXCLUDED_CLIENTS_KEY]: 2 }),
    setup: (data) => ({
      ...data,
      [KLAVIYO_REVENUE_SETUP_KEY]: {
        ...{ state: 'not_connected', line: 'Klaviyo isn’t connected.' },
        ...{ href: TIKTOK_ADS_INTEGRATIONS_PATH, label: 'Connect Klaviyo' },
      },
    }),
  },
  'quickbooks.report': {
    ...all(['monthly_columns_missing', 'pnl_sections_missing', 'report_unreadable'], NO_MONTHS),
    ar_total_missing: NO_FIGURE,
  },
  'financial.intelligence': all(['burn_unavailable', 'cash_unavailable', 'margin_unavailable'], NO_FIGURE),
  'predictive.churn_risk': { unavailable: UNSURE },
  'predictive.capacity_risk': { unavailable: UNSURE },
  'predictive.revenue_risk': { unavailable: UNSURE },
}

/**
 * The name 'normal' is stored like the others and doesn't remove the entry.
 */
const chosenStates = defineStore(() => new Map<string, string>())

export function inChosenState(state: PlatformState, source: string, answer: A2uiBoundSource): A2uiBoundSource {
  const chosen = chosenStates(state).get(source)
  // An answer that has already failed passes through, so a chosen state never covers a real
  // failure. Data that isn't a record can't be changed and passes too.
  if (!chosen || !answer.ok || !isRecord(answer.data)) return answer
  if (chosen === 'withheld') return failed(A2UI_ACCESS_DENIED)
  if (chosen === 'failed') return failed('This tool couldn’t be reached. Its figures show once it can be read again.')
  if (chosen === 'empty') return bound(withoutEntries(answer.data))
  // A name without a change for this source leaves the data as they are.
  return bound(STATES[source]?.[chosen]?.(answer.data, chosen) ?? answer.data)
}

function withoutEntries(data: Payload): Payload {
  // Empties only the lists at the top level; lists inside other values and single figures stay.
  return Object.fromEntries(Object.entries(data).map(([key, value]) => [key, Array.isArray(value) ? [] : value]))
}

export const sourceCommand: Command = {
  usage: 'source <id> <state>',
  help: 'a tool behind boards answers so: failed, withheld, empty, a state of its own, or normal',
  run([source = '', chosen = ''], state) {
    const isKnown = ['normal', 'withheld', 'failed', 'empty'].includes(chosen)
    // Looks at own keys only, so an inherited name such as toString counts neither as a source nor
    // as a state.
    const own = Object.hasOwn(STATES, source) ? STATES[source] : {}
    // The four general states are accepted for whatever source id is given, the others only for
    // the source that has them. Null leaves the store untouched.
    if (!source || !(isKnown || Object.hasOwn(own ?? {}, chosen))) return null
    chosenStates(state).set(source, chosen)
    return `${source}: ${chosen}`
  },
}

/** Opening the page connects TikTok Ads again. */
export const integrationsPage = (state: PlatformState): Route[] => [
  {
    method: 'GET',
    path: TIKTOK_ADS_INTEGRATIONS_PATH,
    answer() {
      // Without an entry the next answer of TikTok Ads passes through unchanged.
      chosenStates(state).delete(TIKTOK_ADS)
      return page('Vemra on the web: your tools are connected')
    },
  },
]
