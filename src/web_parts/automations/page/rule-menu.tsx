/*
 * Shows the menu button of one rule, with Edit, Duplicate and Delete behind it. Edit goes straight
 * to the parent's callback, while the other two pass through one shared runner that admits a
 * single write at a time, takes the workspace before the write begins and shows a rejection as a
 * toast. The component never changes the rule list itself: it tells the parent through its
 * callbacks, which must bring in the new state.
 */
import { Copy, Ellipsis, Pencil, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { Menu, MenuItem, MenuSeparator } from '../../kit/overlays/menu'
import { useToast } from '../../kit/overlays/toasts'
import { deleteAutomation, duplicateAutomation, isOutcomeOpen, messageOf } from '../recipe/automation-requests'
import type { AutomationRule } from '../recipe/recipe'
import { ruleAccessibleName } from '../recipe/recipe-words'
import type { OnRulesChanged } from './move-tree-popover'

type RuleMenuProps = {
  readonly rule: AutomationRule
  readonly onEdit: () => void
  readonly onDuplicated: (copy: AutomationRule) => void
  readonly onChanged: OnRulesChanged
}

export function RuleMenu({ rule, onEdit, onDuplicated, onChanged }: RuleMenuProps) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  const confirm = useConfirm()
  const { showToast } = useToast()
  const isBusy = useRef(false)
  const label = `Actions for ${ruleAccessibleName(rule)}`

  /** One of the two at a time. After a lost answer the list shows what became of it. */
  async function run(write: (workspaceId: string) => Promise<void>) {
    // A ref takes effect at once, where state would wait for the next render, so a quick second
    // press is turned away too. The guard also holds while the delete dialog is open.
    if (isBusy.current) return
    isBusy.current = true
    try {
      // The workspace id is taken before the dialog opens, so the deletion goes to the workspace
      // in which it was asked for, however long the answer takes.
      await write(beginWork().workspaceId)
    } catch (error) {
      showToast({ message: messageOf(error), tone: 'error' })
      if (isOutcomeOpen(error)) void onChanged({ failed: '' })
    } finally {
      isBusy.current = false
    }
  }
  const remove = () =>
    run(async (workspaceId) => {
      const isSure = await confirm({
        title: 'Delete automation?',
        description: 'This automation will stop running.',
        confirmLabel: 'Delete',
        tone: 'danger',
      })
      // Declining ends the run without a request or a toast, and the `finally` in `run` frees the
      // guard.
      if (!isSure) return
      await deleteAutomation(rule.id, workspaceId)
      void onChanged()
    })
  const duplicate = () =>
    run(async (workspaceId) => {
      // The copy is handed over before the refresh, so the parent has it even when the refresh
      // fails.
      onDuplicated(await duplicateAutomation(rule.id, workspaceId))
      showToast({ message: 'Automation duplicated Off', tone: 'success' })
      // Awaited, unlike the refresh after a deletion: the guard stays set until this one has
      // ended.
      await onChanged({ failed: 'Automation duplicated, but refresh failed: ' })
    })

  return (
    <>
      <IconButton
        ref={anchorRef}
        label={label}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <StripIcon icon={Ellipsis} size={16} />
      </IconButton>
      <Menu anchorRef={anchorRef} open={open} onClose={() => setOpen(false)} ariaLabel={label} align="end">
        <MenuItem icon={<StripIcon icon={Pencil} />} disabled={!rule.recipe} onSelect={onEdit}>
          Edit
        </MenuItem>
        <MenuItem icon={<StripIcon icon={Copy} />} onSelect={() => void duplicate()}>
          Duplicate
        </MenuItem>
        <MenuSeparator />
        <MenuItem icon={<StripIcon icon={Trash2} />} danger onSelect={() => void remove()}>
          Delete
        </MenuItem>
      </Menu>
    </>
  )
}
