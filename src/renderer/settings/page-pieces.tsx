// The small pieces that every settings page is made of.
import type { ReactNode } from 'react'
import { SettingRow, SwitchRow } from '../shared/controls/setting-row'
import { FIELD_CLASS } from '../shared/fields/field-class'
import { FormError } from '../shared/fields/form-error'
import { TitlesShown } from './section'
import type { SettingsSwitch } from './use-settings-choice'

export const SELECT_CLASS = `${FIELD_CLASS} h-8 w-60`

/** A note under the groups, or in their place. */
export function PageNote({ children }: { children: ReactNode }) {
  return <p className="measure text-secondary">{children}</p>
}

/** For a page with a single group, which the page's title already names. */
export function OneGroupPage({ children }: { children: ReactNode }) {
  return <TitlesShown value={false}>{children}</TitlesShown>
}

export function ValueRow({ label, line, value }: { label: string; line?: string | null; value: ReactNode }) {
  const shown = (
    <span dir="auto" className="text-secondary tabular-nums wrap-anywhere">
      {value}
    </span>
  )
  return <SettingRow label={label} line={line} controls={shown} />
}

/** A row that only says how things are, such as that the group is loading or empty. */
export function StatusRow({ children }: { children: string }) {
  return (
    <p role="status" className="flex min-h-12 items-center border-divider px-4 py-3 text-muted not-first:border-t">
      {children}
    </p>
  )
}

/** Holds a message that belongs to the row above it. */
export function UnderRow({ children }: { children: ReactNode }) {
  return <div className="px-4 pb-3">{children}</div>
}

export function RowError({ children }: { children: string | null }) {
  if (!children) return null
  return (
    <UnderRow>
      <FormError>{children}</FormError>
    </UnderRow>
  )
}

/** A switch for a setting of `useSettingsSwitch`, with its save error. */
export function SettingSwitch({ label, line, setting }: { label: string; line: string; setting: SettingsSwitch }) {
  return (
    <>
      <SwitchRow label={label} line={line} checked={setting.on} onChange={setting.setOn} />
      <RowError>{setting.saveError}</RowError>
    </>
  )
}
