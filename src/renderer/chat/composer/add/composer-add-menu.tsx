/*
 * Draws the plus button and the two-item menu behind it, and keeps no state besides the menu's
 * own. The composer decides what each item does and passes in the reason why one is off. Choosing
 * an item only calls back, so the file input and the document dialog stay with the composer and
 * outlive the menu.
 */
import { BookOpen, Paperclip } from 'lucide-react'
import { IconButton } from '../../../shared/controls/icon-button'
import { StripIcon } from '../../../shared/icons/strip-icon'
import { MenuItem, PopupMenu } from '../../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../../shared/overlays/use-popup-menu'
import { ChatIcon } from '../../faces/chat-icon'
import { ADD_COPY } from './add-copy'

type Props = {
  /** Why no file can be added now. */
  readonly uploadOff: string | null
  readonly onUpload: () => void
  readonly onUploadRefused: () => void
  /**
   * Why Cortex can't be used now. Null leaves the item on.
   */
  readonly cortexOff: string | null
  readonly onFromCortex: () => void
}

/** The composer's plus button. */
export function ComposerAddMenu({ uploadOff, onUpload, onUploadRefused, cortexOff, onFromCortex }: Props) {
  // The count has to match the items below, whose indexes run from 0 to 1.
  const menu = usePopupMenu({ itemCount: 2, align: 'left' })

  // The menu closes first, then the composer shows the reason in its own note.
  function refuseUpload() {
    menu.close()
    onUploadRefused()
  }

  return (
    <div {...menu.rootProps} className="flex">
      <IconButton size="icon-small" label={ADD_COPY.add} {...menu.triggerProps}>
        <ChatIcon name="plus" />
      </IconButton>
      {menu.open && (
        <PopupMenu menu={menu} label={ADD_COPY.add}>
          <MenuItem
            menu={menu}
            index={0}
            icon={<StripIcon icon={Paperclip} />}
            label={ADD_COPY.upload}
            disabledReason={uploadOff}
            onSelect={onUpload}
            onRefused={refuseUpload}
          />
          <MenuItem
            menu={menu}
            index={1}
            icon={<StripIcon icon={BookOpen} />}
            label={ADD_COPY.fromCortex}
            disabledReason={cortexOff}
            onSelect={onFromCortex}
          />
        </PopupMenu>
      )}
    </div>
  )
}
