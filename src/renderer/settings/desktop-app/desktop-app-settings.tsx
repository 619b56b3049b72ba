/*
 * Puts together the page about this copy of the app: opening at login, version and updates, night
 * updates, permissions and the log file. The app info is read once here and feeds two places, the
 * version label and the help section's folder. Each of the other sections reads its own state, so
 * one that fails shows its own retry and leaves the rest usable.
 */
import type { AppInfo } from '../../../bridge/app-info'
import type { SettingsState } from '../../../bridge/settings/settings-state'
import { Button } from '../../shared/controls/button'
import { SettingRow } from '../../shared/controls/setting-row'
import { useAction } from '../../shared/reads/use-action'
import { RowError, SettingSwitch } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import { Section } from '../section'
import { useSettingsState, useSettingsSwitch } from '../use-settings-choice'
import { useSettingsRead } from '../use-settings-read'
import { AppUpdates } from './app-updates'
import { OpenAtLogin } from './open-at-login'
import { PermissionsSettings } from './permissions-settings'

const ABOUT_COPY = {
  about: 'About',
  version: 'Version',
  versionLoading: '…',
  versionFailed: "Couldn't read the version.",
  updates: 'Updates',
}
const NIGHT_UPDATE_COPY = {
  title: 'Updates',
  label: 'Install updates at night',
  line: 'Restarts Vemra at 3:00 AM Eastern time to install a downloaded update. Never during a call or with unsaved work.',
  loading: 'Loading…',
  loadFailed: "Couldn't load this setting.",
}
const HELP_COPY = {
  help: 'Help',
  logFile: 'Log file',
  logFileLine: 'Helps us find what went wrong. It holds nothing that you wrote or said.',
  openLogs: 'Show log file',
  openingLogs: 'Opening…',
  openLogsFailed: "Couldn't open the folder.",
  findLogsIn: (folder: string) => `You can find the log in ${folder}`,
}

/**
 * Taken from the hook's return type, so `VersionLabel` follows whatever statuses the hook gives.
 */
type InfoView = ReturnType<typeof useSettingsRead<AppInfo>>['view']

const readAppInfo = () => vemra.app.getInfo()

/** What concerns this copy of the app on this computer. */
export function DesktopAppSettings({ recording }: { recording: boolean }) {
  // The read has its own retry, separate from the update state. If it fails, the version row with
  // the retry is added above the update row, which keeps working.
  const { view: info, retry } = useSettingsRead({ read: readAppInfo, name: 'settings.app_info_failed' })
  return (
    <>
      <OpenAtLogin />
      <Section title={ABOUT_COPY.about}>
        {info.status === 'failed' && (
          <ReadFailed label={ABOUT_COPY.version} message={ABOUT_COPY.versionFailed} onRetry={retry} />
        )}
        <AppUpdates label={<VersionLabel info={info} />} recording={recording} />
      </Section>
      <NightUpdate />
      <PermissionsSettings />
      <Help logsFolder={info.status === 'done' ? info.result.logsFolder : undefined} />
    </>
  )
}

/**
 * The label of the update row is normally the version. When that can't be read, the failed row
 * above is already labelled 'Version', so this one becomes 'Updates'. While loading it reads
 * 'Version …', and the status role lets a screen reader hear the number when it arrives.
 */
function VersionLabel({ info }: { info: InfoView }) {
  if (info.status === 'failed') return ABOUT_COPY.updates
  return (
    <span role="status" className="tabular-nums">
      {ABOUT_COPY.version} {info.status === 'done' ? info.result.version : ABOUT_COPY.versionLoading}
    </span>
  )
}

const readNightUpdate = ({ nightUpdate }: SettingsState) => nightUpdate
const saveNightUpdate = (on: boolean) => vemra.settings.setNightUpdate(on)

function NightUpdate() {
  const { title, label, line, loading, loadFailed } = NIGHT_UPDATE_COPY
  const { view, retry } = useSettingsState()
  // `setting` can be missing, and then no switch is drawn. The loading and error rows come from
  // `view` instead.
  const setting = useSettingsSwitch(view, {
    label: NIGHT_UPDATE_COPY.label,
    read: readNightUpdate,
    save: saveNightUpdate,
    logName: 'settings.save_night_update_failed',
  })
  return (
    <Section title={title}>
      {view.status === 'error' && <ReadFailed label={label} message={loadFailed} onRetry={retry} />}
      {view.status === 'loading' && <SettingRow label={label} line={loading} lineIsStatus />}
      {setting && <SettingSwitch label={label} line={line} setting={setting} />}
    </Section>
  )
}

/**
 * `logsFolder` is undefined until the app info is read, and stays so if that fails. The button
 * works either way, and only the tip and the longer error need the folder.
 */
function Help({ logsFolder }: { logsFolder: string | undefined }) {
  const { openLogsFailed, findLogsIn } = HELP_COPY
  const { busy, error, run } = useAction(() => vemra.app.openLogsFolder(), {
    failed: logsFolder ? `${openLogsFailed} ${findLogsIn(logsFolder)}` : openLogsFailed,
    logName: 'settings.open_logs_failed',
  })
  const button = (
    <Button variant="secondary" size="bar" busy={busy} data-tip={logsFolder} onClick={() => run()}>
      {busy ? HELP_COPY.openingLogs : HELP_COPY.openLogs}
    </Button>
  )
  return (
    <Section title={HELP_COPY.help}>
      <SettingRow label={HELP_COPY.logFile} line={HELP_COPY.logFileLine} controls={button} />
      <RowError>{error}</RowError>
    </Section>
  )
}
