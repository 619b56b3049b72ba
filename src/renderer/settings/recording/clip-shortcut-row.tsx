/*
 * Shows the shortcut for a new clip as a setting row, read through `useSettingsRead`. The row
 * keeps its label in every state, and only the line and the key cap change.
 */
import { SettingRow } from '../../shared/controls/setting-row'
import { useSettingsRead } from '../use-settings-read'

const CLIP_SHORTCUT_COPY = {
  label: 'New clip shortcut',
  loading: 'Loading…',
  failed: "Couldn't read the shortcut.",
  available: 'Starts a screen clip from any app',
  unavailable: (shortcut: string) => `Another app is using ${shortcut}. Use New clip in Clips instead.`,
}

export function ClipShortcutRow() {
  const { label, loading, failed, available, unavailable } = CLIP_SHORTCUT_COPY
  const { view } = useSettingsRead({
    read: vemra.clips.getShortcut,
    name: 'settings: the clip shortcut could not be read',
  })
  if (view.status !== 'done') {
    return <SettingRow label={label} line={view.status === 'loading' ? loading : failed} lineIsStatus />
  }
  const shortcut = view.result
  // When `available` is false the shortcut is named only inside the sentence, and the key cap is
  // left out.
  if (!shortcut.available) return <SettingRow label={label} line={unavailable(shortcut.label)} />
  const keyCap = (
    <kbd className="rounded-control border border-border bg-subtle px-2 py-1 font-sans text-secondary type-caption">
      {shortcut.label}
    </kbd>
  )
  return <SettingRow label={label} line={available} controls={keyCap} />
}
