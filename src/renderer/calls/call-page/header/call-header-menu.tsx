/*
 * Puts a call's further actions behind one button: set the client, add to a playlist, a note on
 * its files, and delete the recording. The button toggles the menu, but works as the picker's
 * trigger while `picker` is set. Choosing a client or playlist action opens the matching picker,
 * which works on state held by hooks outside it, so that state outlasts the panel. Deleting goes
 * through a dialog whose open state and answers belong to the `deletion` prop.
 */
import { Building2, ListMusic, Paperclip, Trash2 } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import type { CallDetail } from '../../../../bridge/calls/call-record'
import { IconButton } from '../../../shared/controls/icon-button'
import { CallsMockIcon } from '../../../shared/icons/calls-mock-icon'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { Popover } from '../../../shared/overlays/popover'
import { type MenuAction, MenuItem, PopupMenu } from '../../../shared/overlays/popup-menu'
import { QuestionDialog } from '../../../shared/overlays/question-dialog'
import { useAnchoredPanel } from '../../../shared/overlays/use-anchored-panel'
import { usePopupMenu } from '../../../shared/overlays/use-popup-menu'
import { focusLeft } from '../../focus-left'
import { AddToPlaylistNotice, AddToPlaylistPicker } from '../../playlists/add-to-playlist-picker'
import { ADD_TO_PLAYLIST_COPY } from '../../playlists/playlists-copy'
import { useAddToPlaylist } from '../../playlists/use-add-to-playlist'
import { CALL_PAGE_COPY } from '../call-page-copy'
import { DELETE_RECORDING_COPY } from '../delete-recording'
import { ClientPickerPanel, useClientRoster } from './client-picker'
import { CALL_CLIENT_COPY, type ClientChoice } from './use-client-choice'
import type { RecordingDeletion } from './use-delete-recording'

/**
 * The order here is the order on screen, and an item's position is the index it gives to the menu.
 * A new key also needs an icon, a label and an action; the `Record` types fail to compile without
 * them.
 */
const CALL_MENU_ITEMS = ['setClient', 'addToPlaylist', 'files', 'deleteRecording'] as const
type MenuKey = (typeof CALL_MENU_ITEMS)[number]

const CALL_MENU_ITEM_ICON: Readonly<Record<MenuKey, ReactNode>> = {
  setClient: <StripIcon icon={Building2} />,
  addToPlaylist: <StripIcon icon={ListMusic} />,
  files: <StripIcon icon={Paperclip} />,
  deleteRecording: <StripIcon icon={Trash2} />,
}

const CALL_MENU_ITEM_LABEL: Readonly<Record<MenuKey, string>> = {
  setClient: 'Set client',
  addToPlaylist: 'Add to playlist',
  files: 'Files',
  deleteRecording: 'Delete recording',
}
const FILES_COPY = { onWeb: "On the call's page on the web.", none: 'This call has no files.' }

type CallHeaderMenuProps = {
  readonly dto: CallDetail
  readonly callsAreaOff: boolean
  readonly client: ClientChoice
  readonly deletion: RecordingDeletion
  readonly onPlaylistsChanged: () => void
}

/** The call's further actions. Two of them replace the menu with a picker under the same button. */
export function CallHeaderMenu({ dto, callsAreaOff, client, deletion, onPlaylistsChanged }: CallHeaderMenuProps) {
  const clients = useClientRoster()
  const playlists = useAddToPlaylist(dto.callId, onPlaylistsChanged)
  const menu = usePopupMenu({ itemCount: CALL_MENU_ITEMS.length, align: 'end' })
  // The pickers open from the menu's own button, so the panel hook gets the menu's ref instead of
  // a second one.
  const buttonRef = menu.triggerRef
  const panelRef = useRef<HTMLDivElement>(null)
  // One value for both pickers, so that they can't be open together.
  const [picker, setPicker] = useState<'client' | 'playlist' | null>(null)
  const closePicker = () => setPicker(null)
  // Holds while a client or playlist write is running. The blur handler below then leaves the
  // picker open, and the panel hook gets the same flag.
  const locked = client.saving || playlists.busy
  const { panelId, trigger } = useAnchoredPanel({
    open: picker !== null,
    onOpenChange: closePicker,
    locked,
    buttonRef,
    panelRef,
  })

  // Where it is used, this reason comes before the others: with the area off, a running delete or
  // an empty roster isn't mentioned. The files entry doesn't need it, because `filesReason` gives
  // a text in both of its cases and so keeps that entry disabled.
  const areaOff = callsAreaOff ? CALL_PAGE_COPY.areaOff : null
  // Only a roster that has loaded and is empty counts; while it is loading or has failed, the
  // entry stays enabled. It also stays enabled when the call already shows a client, even with no
  // others to choose from.
  const hasNoClients = clients.roster.status === 'ready' && clients.roster.clients.length === 0 && !client.shown.id
  const actions: Readonly<Record<MenuKey, Omit<MenuAction, 'label'>>> = {
    setClient: {
      disabledReason: areaOff ?? (hasNoClients ? CALL_CLIENT_COPY.none : null),
      onSelect() {
        // The client state outlives the picker, so an error from an earlier attempt would
        // otherwise still be there when it opens again.
        client.clearError()
        setPicker('client')
      },
    },
    addToPlaylist: {
      disabledReason: areaOff,
      onSelect() {
        playlists.load()
        setPicker('playlist')
      },
    },
    files: { disabledReason: filesReason(dto), onSelect() {} },
    deleteRecording: {
      tone: 'danger',
      ruleAbove: true,
      disabledReason: areaOff ?? (deletion.busy ? DELETE_RECORDING_COPY.deleting : null),
      onSelect: deletion.ask,
    },
  }

  function toggleMenu() {
    // An open menu or picker merely hides the playlist notice. Without this, an old notice would
    // come back as soon as the menu closed.
    playlists.clearNotice()
    menu.toggle()
  }

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only notices the focus leaving the button and its popups. */}
      <div
        ref={menu.rootRef}
        onBlur={(event) => {
          menu.onRootBlur(event)
          // The button and the panel count as one area, so moving the focus between them keeps the
          // picker open. The menu has judged the same event for itself just before.
          if (picker && !locked && focusLeft(event, buttonRef, panelRef)) closePicker()
        }}
        className="relative flex"
      >
        <IconButton
          label={CALL_PAGE_COPY.menuLabel}
          {...menu.triggerProps}
          {...(picker ? trigger : { onClick: toggleMenu })}
          {...((picker || menu.open) && { 'data-tip': undefined })}
        >
          <CallsMockIcon name="more" className="size-4" />
        </IconButton>
        {menu.open && (
          <PopupMenu menu={menu} label={CALL_PAGE_COPY.menuLabel}>
            {CALL_MENU_ITEMS.map((key, index) => (
              <MenuItem
                key={key}
                {...{ menu, index }}
                label={CALL_MENU_ITEM_LABEL[key]}
                icon={CALL_MENU_ITEM_ICON[key]}
                {...actions[key]}
              />
            ))}
          </PopupMenu>
        )}
        {picker && (
          <Popover
            id={panelId}
            {...{ panelRef, buttonRef }}
            label={picker === 'client' ? CALL_CLIENT_COPY.heading : ADD_TO_PLAYLIST_COPY.pickerLabel}
            align="end"
            className="w-72"
          >
            {picker === 'client' ? (
              <ClientPickerPanel {...clients} choice={client} onSaved={closePicker} />
            ) : (
              <AddToPlaylistPicker state={playlists} onDone={closePicker} />
            )}
          </Popover>
        )}
        <AddToPlaylistNotice notice={picker || menu.open ? null : playlists.notice} />
      </div>
      <QuestionDialog
        open={deletion.asking}
        variant="confirm-delete"
        copy={{
          title: DELETE_RECORDING_COPY.confirmTitle,
          text: DELETE_RECORDING_COPY.confirmBody,
          cancel: DELETE_RECORDING_COPY.cancelLabel,
          confirm: DELETE_RECORDING_COPY.confirmLabel,
        }}
        onCancel={deletion.cancel}
        onConfirm={deletion.confirm}
      />
    </>
  )
}

/** The app doesn't list a call's files, so the entry only says where they are. */
const filesReason = ({ mediaState }: CallDetail) => (mediaState === 'stored' ? FILES_COPY.onWeb : FILES_COPY.none)
