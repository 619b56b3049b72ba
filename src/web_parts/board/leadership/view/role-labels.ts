/*
 * Holds the display texts of service mixes and staff roles. The records are keyed by the model's
 * types, so a mix or role added there doesn't compile until it has a label here.
 */
import type { RosterRole, ServiceMix } from '../model/agency-input'

export const SERVICE_MIX_LABEL: Readonly<Record<ServiceMix, string>> = {
  cro: 'CRO',
  retention: 'Retention',
  both: 'CRO + Retention',
}
export const SERVICE_MIX_ORDER: readonly ServiceMix[] = ['cro', 'retention', 'both']

export const BOARD_ROSTER_ROLE_LABEL: Readonly<Record<RosterRole, string>> = {
  account_manager: 'Account manager',
  cro_strategist: 'CRO strategist',
  retention_strategist: 'Retention strategist',
  build_am: 'Build AM',
  build_pm: 'Build PM',
}

/**
 * Plural, for rows that stand for a whole role and not for one person.
 */
export const BOARD_DEMAND_ROLE_LABEL: Readonly<Record<RosterRole, string>> = {
  account_manager: 'Account managers',
  cro_strategist: 'CRO strategists',
  retention_strategist: 'Retention strategists',
  build_am: 'Build AMs',
  build_pm: 'Build PMs',
}
