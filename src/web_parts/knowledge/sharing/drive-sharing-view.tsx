import { utcInstantLabel } from '../../../renderer/shared/dates/utc-day'
import { CallIcon } from '../../../renderer/shared/icons/call-icon'
import { foundationButtonClassName } from '../../kit/controls/foundation-button'
import * as copy from './share-copy'
import { PeopleWithAccess, SHARE_ROW_CLASS, ShareRowText } from './share-rows'
import type { DriveSharing } from './use-item-sharing'

/** What the server last read of a mirrored file's sharing. It can be changed only in Drive. */
export function DriveSharingView({ drive }: { readonly drive: DriveSharing }) {
  const { entries, hasRead, lastSyncedAt, driveUrl } = drive
  const stateLine = stateLineOf(drive)
  return (
    <>
      {stateLine && <p className="text-secondary">{stateLine}</p>}
      {!stateLine && entries.length > 0 && (
        <PeopleWithAccess>
          {entries.map((entry) => (
            <DriveSharingEntryRow key={JSON.stringify(entry)} entry={entry} ownDomain={drive.domain} />
          ))}
        </PeopleWithAccess>
      )}
      {hasRead && lastSyncedAt && (
        <p className="text-muted type-caption">
          {copy.shareDriveLastSyncedLabel(utcInstantLabel(lastSyncedAt) ?? lastSyncedAt)}
        </p>
      )}
      {driveUrl && (
        <p>
          <a href={driveUrl} target="_blank" rel="noopener noreferrer" className={foundationButtonClassName()}>
            {copy.CHANGE_IN_GOOGLE_DRIVE_LABEL}
            <CallIcon name="externalLink" className="size-4" />
            <span className="sr-only">{copy.SHARE_DRIVE_LINK_OPENS_NEW_TAB}</span>
          </a>
        </p>
      )}
    </>
  )
}

function stateLineOf(drive: DriveSharing): string | null {
  if (!drive.restricted) return copy.SHARE_DRIVE_FOLLOWS_PLACE
  if (!drive.hasRead && drive.blockedReason === 'no_drive_connection')
    return copy.SHARE_DRIVE_BLOCKED_NO_DRIVE_CONNECTION
  if (!drive.hasRead) return copy.SHARE_DRIVE_PENDING_FIRST_READ
  if (drive.listUnreadable) return copy.shareDriveUnreadableExplanation(drive.domain)
  return drive.entriesUnreadable ? copy.SHARE_DRIVE_ENTRIES_UNREADABLE : null
}

type EntryProps = { readonly entry: DriveSharing['entries'][number]; readonly ownDomain: DriveSharing['domain'] }

function DriveSharingEntryRow(props: EntryProps) {
  const texts = entryTexts(props)
  return (
    texts && (
      <li className={SHARE_ROW_CLASS}>
        <ShareRowText {...texts} />
      </li>
    )
  )
}

function entryTexts({ entry: { kind, email, domain, member, guest }, ownDomain }: EntryProps) {
  if (kind === 'group') return { primary: copy.SHARE_DRIVE_GROUP_LABEL, secondary: email }
  if (kind === 'anyone') return { primary: copy.SHARE_DRIVE_ANYONE_LABEL, secondary: copy.SHARE_DRIVE_ANYONE_HINT }
  if (kind === 'domain') {
    const label = domain === ownDomain ? copy.shareDriveDomainLabel : copy.shareDriveDomainNotUsedLabel
    return domain ? { primary: label(domain) } : null
  }
  const primary = member?.name?.trim() || email || copy.SHARE_DRIVE_NOT_IN_WORKSPACE
  if (guest) return { primary, secondary: copy.SHARE_DRIVE_GUEST_LABEL }
  return { primary, secondary: member ? email : copy.SHARE_DRIVE_NOT_IN_WORKSPACE }
}
