/*
 * Lists what the system lets the app record, with a button to the system's settings where one can
 * be opened. The list is read on mount and again on each window focus, and a single `read` value
 * decides whether a loading line, a retry or the rows are drawn. The rows share one action for
 * opening settings, so they also share its busy state and its one error line.
 */
import { useCallback, useEffect, useState } from 'react'
import type { ClipPermission } from '../../../bridge/clips/clip-recording'
import type { DesktopApi } from '../../../bridge/contract'
import { Button } from '../../shared/controls/button'
import { SettingRow } from '../../shared/controls/setting-row'
import { useAction } from '../../shared/reads/use-action'
import { RowError, StatusRow } from '../page-pieces'
import { ReadFailed } from '../read-failed'
import { Section } from '../section'

const PERMISSIONS_COPY = {
  title: 'Permissions',
  loading: 'Loading…',
  failed: "Couldn't read the permissions.",
  label: { screen: 'Screen recording', camera: 'Camera', microphone: 'Microphone' },
  status: {
    allowed: 'Allowed',
    denied: 'Not allowed',
    'not-asked': 'Vemra asks when you first need it',
    restricted: 'Blocked by whoever manages this computer',
    unknown: "The system doesn't say",
  },
  openSettings: 'Open settings',
  openSettingsFor: (name: string) => `Open settings: ${name}`,
  openSettingsFailed: "Couldn't open the system's settings.",
  stillFails: "If recording still fails, turn Vemra's permission off and on again, then quit and reopen Vemra.",
}

/**
 * Derived from the bridge's own method, so the type follows the contract without being written
 * twice.
 */
type Permissions = Awaited<ReturnType<DesktopApi['clips']['getPermissions']>>
type PermissionsRead = { readonly status: 'loading' | 'failed' } | (Permissions & { readonly status: 'ready' })

/** What the system lets clips record. It is left out on a system without such permissions. */
export function PermissionsSettings() {
  const { read, retry } = usePermissions()
  const open = useAction((permission: ClipPermission) => vemra.clips.openPermissionSettings(permission), {
    failed: PERMISSIONS_COPY.openSettingsFailed,
    logName: 'settings.open_permission_settings_failed',
  })
  // This return must stay below the hooks, which React needs to run in the same order at every
  // render.
  if (read.status === 'ready' && read.system === null) return null

  // Several rows can show the same 'Open settings' text, so the accessible name adds the
  // permission, as in 'Open settings: Camera'.
  const openButton = (permission: ClipPermission) => (
    <Button
      variant="secondary"
      size="bar"
      aria-label={PERMISSIONS_COPY.openSettingsFor(PERMISSIONS_COPY.label[permission])}
      aria-disabled={open.busy || undefined}
      onClick={() => open.run(permission)}
    >
      {PERMISSIONS_COPY.openSettings}
    </Button>
  )
  return (
    <Section title={PERMISSIONS_COPY.title}>
      {read.status === 'loading' && <StatusRow>{PERMISSIONS_COPY.loading}</StatusRow>}
      {read.status === 'failed' && <ReadFailed message={PERMISSIONS_COPY.failed} onRetry={retry} />}
      {read.status === 'ready' && (
        <>
          {read.permissions.map(({ permission, status, canOpenSettings }) => (
            <SettingRow
              key={permission}
              label={PERMISSIONS_COPY.label[permission]}
              line={PERMISSIONS_COPY.status[status]}
              lineIsStatus
              controls={canOpenSettings && openButton(permission)}
            />
          ))}
          <RowError>{open.error}</RowError>
          {read.system === 'mac' && (
            <p className="border-divider border-t px-4 py-3 text-muted type-caption">{PERMISSIONS_COPY.stillFails}</p>
          )}
        </>
      )}
    </Section>
  )
}

/** Read again whenever the person comes back, perhaps from the system's settings. A list that is shown stays. */
function usePermissions() {
  const [read, setRead] = useState<PermissionsRead>({ status: 'loading' })
  // The empty dependency list gives one function for the life of the component. The effect
  // therefore runs once per mount, and the listener it removes is the one it added.
  const reread = useCallback(async () => {
    try {
      setRead({ status: 'ready', ...(await vemra.clips.getPermissions()) })
    } catch (error) {
      console.error('settings: the permissions could not be read', error)
      // The updater looks at what is shown when the failure arrives. A ready list stays as it is,
      // while 'loading' becomes 'failed', which brings up the retry.
      setRead((shown) => (shown.status === 'ready' ? shown : { status: 'failed' }))
    }
  }, [])

  useEffect(() => {
    // Nothing needs to wait for this promise, since `reread` catches a failed read itself.
    void reread()
    window.addEventListener('focus', reread)
    return () => window.removeEventListener('focus', reread)
  }, [reread])

  const retry = () => {
    // Going back to 'loading' first takes the error away at once. A second failure then turns it
    // into 'failed' again.
    setRead({ status: 'loading' })
    void reread()
  }
  return { read, retry }
}
