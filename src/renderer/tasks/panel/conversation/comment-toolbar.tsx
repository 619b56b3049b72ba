/*
 * Builds the floating toolbar of a comment: quick reactions, a card with the full set, a pin
 * button and a menu. One function works out which actions apply and why one is off, and both the
 * pin button and the menu draw from its list. Reactions go straight to the model, while reply and
 * edit go back to the caller through callbacks.
 */
import type { TaskComment } from '../../../../bridge/tasks/task-conversation'
import { buttonClass } from '../../../shared/controls/button-class'
import { IconButton } from '../../../shared/controls/icon-button'
import { TaskIcon } from '../../common/task-icon'
import { PickerCard } from '../../pickers/picker-card'
import { TaskMenuButton, type TaskMenuItem } from '../../pickers/task-menu-button'
import { useOpenMenu } from '../../pickers/use-open-menu'
import { CONVERSATION_COPY, emojiName, QUICK_REACTION_EMOJI, REACTION_EMOJI, reactWith } from './conversation-copy'
import type { TaskConversationModel } from './use-task-conversation'

/** The toolbar is only transparent, so that Tab still reaches it. */
const SHOWN_WHEN_USED =
  'pointer-events-none opacity-0 group-hover/comment:pointer-events-auto group-hover/comment:opacity-100 group-focus-within/comment:pointer-events-auto group-focus-within/comment:opacity-100 has-aria-expanded:pointer-events-auto has-aria-expanded:opacity-100'

export type ConversationAbilities = {
  /**
   * Not a bar to everything: a comment's own author can still edit or delete it without this,
   * unless it was imported.
   */
  readonly canWrite: boolean
  /** The reactions were read. */
  readonly reactions: boolean
  /** The server offers pins. */
  readonly pins: boolean
}

type CommentToolbarProps = {
  readonly comment: TaskComment
  readonly pinned: boolean
  readonly own: boolean
  readonly model: TaskConversationModel
  readonly abilities: ConversationAbilities
  readonly onReply?: () => void
  readonly onEdit: () => void
}

/**
 * Reactions are left out when they weren't read, but only disabled when the person can't write.
 * The menu is there in either case, since its list always ends with delete.
 */
export function CommentToolbar(props: CommentToolbarProps) {
  const { comment, pinned, model, abilities } = props
  const { card, close, triggerProps } = useOpenMenu<'reactions'>()
  const items = menuItems(props)
  // The pin button reuses the menu's own item, so label, action and reason for being off can't
  // drift apart. Where menuItems leaves the pin out, the button goes too.
  const pin = items.find(({ key }) => key === 'pin')
  const viewOnly = abilities.canWrite ? null : CONVERSATION_COPY.viewOnly

  // Serves both the quick row and the card, which differ only in size. The label speaks the
  // emoji's name, while the tip shows the emoji itself.
  const reactButton = (emoji: string, size: 'icon' | 'icon-small') => (
    <IconButton
      key={emoji}
      size={size}
      label={reactWith(emojiName(emoji))}
      data-tip={reactWith(emoji)}
      disabledReason={viewOnly}
      onClick={() => {
        // The card closes without waiting for the reaction to be written.
        close()
        model.react(comment.id, emoji)
      }}
    >
      <span aria-hidden className={size === 'icon' ? 'text-xl text-primary' : 'text-primary'}>
        {emoji}
      </span>
    </IconButton>
  )

  return (
    <div
      className={`absolute top-0.5 right-1 flex rounded-card border border-border bg-elevated p-px transition-opacity duration-80 ${SHOWN_WHEN_USED}`}
    >
      {abilities.reactions && (
        <>
          {QUICK_REACTION_EMOJI.map((emoji) => reactButton(emoji, 'icon-small'))}
          <IconButton
            size="icon-small"
            label={CONVERSATION_COPY.addReaction}
            disabledReason={viewOnly}
            {...triggerProps('reactions')}
          >
            <TaskIcon name="smile" className="size-3.5" />
          </IconButton>
        </>
      )}
      {pin && (
        <IconButton
          size="icon-small"
          label={pin.label}
          aria-pressed={pinned}
          disabledReason={pin.off}
          onClick={({ currentTarget }) => pin.run?.(currentTarget)}
        >
          <TaskIcon name="pin" className={pinned ? 'size-3.5 text-success' : 'size-3.5'} />
        </IconButton>
      )}
      <TaskMenuButton
        label={CONVERSATION_COPY.moreActions}
        menuLabel={CONVERSATION_COPY.commentActions}
        items={items}
        marksDanger
        className={buttonClass('quiet', 'icon-small')}
      >
        <TaskIcon name="dots" className="size-3.5" />
      </TaskMenuButton>
      {card && (
        <PickerCard {...card} label={CONVERSATION_COPY.addReaction} width="w-max">
          <div className="grid grid-cols-6 gap-1 p-1.5">
            {REACTION_EMOJI.map((emoji) => reactButton(emoji, 'icon'))}
          </div>
        </PickerCard>
      )}
    </div>
  )
}

/**
 * The order of the pushes is the order in the menu. Actions that make no sense for a comment are
 * left out, and those that lack permission stay with a reason in `off`.
 */
function menuItems({ comment, pinned, own, model, abilities, onReply, onEdit }: CommentToolbarProps): TaskMenuItem[] {
  const { id, author, imported } = comment
  const { canWrite } = abilities
  const { pinLocked, viewOnly, importedNoDelete } = CONVERSATION_COPY
  const items: TaskMenuItem[] = []

  // Only a thread's top comment can be pinned, and not one by an agent or an automation. Imported
  // comments pass this test.
  if (abilities.pins && onReply && author.kind !== 'agent' && author.kind !== 'automation') {
    const label = pinned ? CONVERSATION_COPY.unpin : CONVERSATION_COPY.pin
    // The model takes the id to pin, or null to unpin, so unpinning names no comment.
    const run = () => void model.pin(pinned ? null : id)
    items.push({ key: 'pin', label, icon: 'pin', run, off: canWrite ? undefined : pinLocked })
  }
  if (onReply) {
    const off = canWrite ? undefined : viewOnly
    items.push({ key: 'reply', label: CONVERSATION_COPY.reply, icon: 'bubble', run: onReply, off })
  }
  // Has no `off`, because the author may edit even when the task is view-only for them.
  if (own && !imported) items.push({ key: 'edit', label: CONVERSATION_COPY.edit, icon: 'pencil', run: onEdit })

  // Being the author is enough to delete. For an imported comment this value is passed over, and
  // the reason about the other tool is shown even to somebody who can write.
  const notAllowed = canWrite || own ? undefined : viewOnly
  // The length is read before this item is added, so the rule appears only if something stands
  // above it. For another person's reply, delete is alone in the menu and gets no rule.
  items.push({
    key: 'delete',
    label: CONVERSATION_COPY.delete,
    icon: 'trash',
    // Focus has to move first: once the comment is out of the page, its button no longer has a
    // section around it to find.
    run(button) {
      button.closest('section')?.focus({ preventScroll: true }) // The button goes with its comment.
      void model.remove(id)
    },
    off: imported ? importedNoDelete : notAllowed,
    ruleAbove: items.length > 0,
    danger: true,
  })
  return items
}
