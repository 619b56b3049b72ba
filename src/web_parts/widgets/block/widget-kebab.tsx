/*
 * Draws the button and the menu with which a person regenerates a widget, opens its code or
 * removes it. Regenerating and opening are passed straight through to the callbacks. Removal first
 * awaits `holdsEntries`, then asks for confirmation if something would be lost, and only then
 * calls `onRemove`.
 */
import { Code, Ellipsis, RefreshCw, Trash2 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { watchPerson } from '../../../renderer/shared/navigation/watch-person'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { Menu, MenuItem, MenuSeparator } from '../../kit/overlays/menu'
import * as COPY from '../widget-copy'

const REMOVE_QUESTION = {
  title: COPY.WIDGET_REMOVE_CONFIRM_TITLE,
  description: COPY.WIDGET_REMOVE_CONFIRM_DESCRIPTION,
  confirmLabel: COPY.WIDGET_REMOVE_LABEL,
  tone: 'danger',
} as const

export type WidgetMenuActions = {
  readonly onRegenerate?: () => void
  readonly onOpenCode?: () => void
  readonly onRemove?: () => Promise<void>
}

type WidgetKebabProps = WidgetMenuActions & {
  /** Whether something would be lost with the widget, so that removing it asks first. */
  readonly holdsEntries: () => boolean | Promise<boolean>
}

/** A widget's menu, with a row for each action that is given. */
export function WidgetKebab({ holdsEntries, onRegenerate, onOpenCode, onRemove }: WidgetKebabProps) {
  const confirm = useConfirm()
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)

  // A click into a widget's frame never reaches this page, which only loses the focus.
  useEffect(() => {
    // Closing on blur makes such a click dismiss the menu, as a click on the page would.
    const close = () => setOpen(false)
    window.addEventListener('blur', close)
    return () => window.removeEventListener('blur', close)
  }, [])

  // A ref and not state, because it must count at once: a second press before the next render
  // would still see the old state and start another removal.
  const isRemoving = useRef(false)
  async function remove() {
    if (isRemoving.current) return
    isRemoving.current = true
    // The watch starts before the first await, so that it covers the whole wait for
    // `holdsEntries`.
    const hasGoneOn = watchPerson()
    try {
      // With nothing to lose, the widget goes without a question. With entries, a person who has
      // gone on to something else gets no question and the widget stays; otherwise the answer
      // decides.
      const mustAsk = await holdsEntries()
      // A late question would take an Enter that was meant for the text.
      if (!mustAsk || (!hasGoneOn() && (await confirm(REMOVE_QUESTION)))) await onRemove?.()
    } finally {
      // Runs after a refusal or an error too, so that removal can be tried again.
      isRemoving.current = false
    }
  }

  return (
    <>
      <IconButton
        ref={buttonRef}
        size="icon-small"
        label={COPY.WIDGET_MENU_ARIA_LABEL}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <StripIcon icon={Ellipsis} size={16} />
      </IconButton>
      <Menu
        open={open}
        anchorRef={buttonRef}
        align="end"
        hugContent="narrow"
        ariaLabel={COPY.WIDGET_MENU_ARIA_LABEL}
        onClose={() => setOpen(false)}
      >
        {onRegenerate && (
          <MenuItem icon={<StripIcon icon={RefreshCw} />} onSelect={onRegenerate}>
            {COPY.WIDGET_REGENERATE_LABEL}
          </MenuItem>
        )}
        {onOpenCode && (
          <MenuItem icon={<StripIcon icon={Code} />} onSelect={onOpenCode}>
            {COPY.WIDGET_OPEN_CODE_LABEL}
          </MenuItem>
        )}
        {onRemove && (onRegenerate || onOpenCode) && <MenuSeparator />}
        {onRemove && (
          <MenuItem danger icon={<StripIcon icon={Trash2} />} onSelect={remove}>
            {COPY.WIDGET_REMOVE_LABEL}
          </MenuItem>
        )}
      </Menu>
    </>
  )
}
