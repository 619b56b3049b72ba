import { useState } from 'react'
import type { SettingsState } from '../../bridge/settings/settings-state'
import { settingsArea } from '../shared/reads/state-areas'
import { useAction } from '../shared/reads/use-action'
import { type RemoteStateView, useRetryableRemoteState } from '../shared/reads/use-remote-state'

const SAVE_FAILED = "Couldn't save this setting. Try again."

type SettingsView = RemoteStateView<SettingsState>
type SaveOptions<Value> = {
  /** What the page calls the setting. */
  readonly label: string
  readonly save: (value: Value) => Promise<unknown>
  readonly logName: string
}
type Options<Value> = SaveOptions<Value> & { readonly read: (settings: SettingsState) => Value }
export type SettingsSwitch = NonNullable<ReturnType<typeof useSettingsSwitch>>

export const useSettingsState = () => useRetryableRemoteState(settingsArea)

/** A setting with a few values. Null until the settings are ready. */
export function useSettingsChoice<Value>(settings: SettingsView, { read, ...options }: Options<Value>) {
  const { pending, saveError, choose } = usePendingChoice(settings, options)
  if (settings.status !== 'ready') return null
  return { value: pending ? pending.value : read(settings), saveError, choose }
}

export function useSettingsSwitch(settings: SettingsView, options: Options<boolean>) {
  const choice = useSettingsChoice(settings, options)
  return choice && { on: choice.value, saveError: choice.saveError, setOn: choice.choose }
}

/** Shows a choice at once and saves it behind. It is pending until main pushes a state after `pushed`, or the save fails. */
export function usePendingChoice<Value>(pushed: object, { label, save, logName }: SaveOptions<Value>) {
  const [choice, setChoice] = useState<{ readonly value: Value; readonly over: object } | null>(null)
  const { error, run } = useAction(
    async (value: Value) => {
      setChoice({ value, over: pushed })
      await save(value)
    },
    { failed: SAVE_FAILED, logName, subject: label },
  )
  return { pending: !error && choice?.over === pushed ? choice : null, saveError: error, choose: run }
}
