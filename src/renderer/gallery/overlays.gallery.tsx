/*
 * Shows the overlays in two ways: open in place from the first render, and behind buttons that
 * open them. The open ones get `noop` for their callbacks, so nothing here takes them away. The
 * live ones each keep their state in their own component, so several instances don't affect one
 * another. `ACTIONS`, `DELETE` and `FormContent` feed both kinds, so a change to one of them shows
 * in both.
 */
import { type ReactNode, useId, useRef, useState } from 'react'
import { Button } from '../shared/controls/button'
import { CloseButton } from '../shared/controls/close-button'
import { cx } from '../shared/cx'
import { TextField } from '../shared/fields/text-field'
import { Specimen } from '../shared/gallery/specimen'
import { CallIcon } from '../shared/icons/call-icon'
import { ActionsMenu } from '../shared/overlays/actions-menu'
import { DialogContent } from '../shared/overlays/dialog-content'
import { Drawer } from '../shared/overlays/drawer'
import { DialogBox, type DialogPlacement, ModalDialog } from '../shared/overlays/modal-dialog'
import { SurroundingDialog } from '../shared/overlays/overlay-layer'
import { Popover } from '../shared/overlays/popover'
import { MenuItem, PopupMenu } from '../shared/overlays/popup-menu'
import { QuestionContent, QuestionDialog } from '../shared/overlays/question-dialog'
import { Toast, ToastBox } from '../shared/overlays/toast'
import { useAnchoredPanel } from '../shared/overlays/use-anchored-panel'
import { usePopupMenu } from '../shared/overlays/use-popup-menu'

const noop = () => {}

/**
 * The labels double as React keys in `OpenMenu`, so they must differ from one another. `as const`
 * keeps `tone` and the icon rows as literal types; without it `'danger'` would widen to `string`.
 */
const ACTIONS = [
  { label: 'Rename', onSelect: noop, icon: <CallIcon name="notebookPen" /> },
  { label: 'Copy link', onSelect: noop, icon: <CallIcon name="copy" /> },
  {
    label: 'Share…',
    onSelect: noop,
    icon: <CallIcon name="share" />,
    disabledReason: 'Only members can share this list.',
  },
  { label: 'Delete list', onSelect: noop, icon: <CallIcon name="x" />, tone: 'danger', ruleAbove: true },
] as const

export const TITLE = 'Dialogs, menus and panels'

/**
 * The fixed ids `open-question` and `open-form` work because each is rendered once here. `Form`
 * and `OpenDrawer` are rendered several times and so take theirs from `useId`. The `as const` on
 * the mapped lists keeps each entry a literal that the `placement` and `width` props accept.
 */
export function Section() {
  return (
    <>
      <Specimen title="menu, popover, question, form and toasts: open">
        <InlineOverlay className="h-50 w-60">
          <OpenMenu />
        </InlineOverlay>
        <InlineOverlay className="h-50 w-72">
          <OpenPopover />
        </InlineOverlay>
        <DialogBox placement="center">
          <QuestionContent {...DELETE} id="open-question" onCancel={noop} onConfirm={noop} />
        </DialogBox>
        <DialogBox placement="center">
          <FormContent id="open-form" onClose={noop} />
        </DialogBox>
        <div className="grid justify-items-start gap-2">
          <ToastBox text="Link copied" onClose={noop} />
          <ToastBox text="Task deleted" action={{ label: 'Undo', run: noop }} onClose={noop} />
        </div>
      </Specimen>
      <Specimen title="menu, popover, toast, tooltip of truncated text">
        <ActionsMenu label="List actions" icon={<CallIcon name="more" className="size-4" />} items={ACTIONS} />
        <Panel />
        <Toasts />
        <p data-tip-cut className="w-40 truncate">
          These words are cut off, and their tooltip has all of them
        </p>
      </Specimen>
      <Specimen title="dialogs">
        <Question />
        {(['center', 'picker', 'top', 'right', 'lightbox'] as const).map((placement) => (
          <Form key={placement} placement={placement} />
        ))}
      </Specimen>
      <Specimen title="drawers">
        {(['answer', 'task', 'read'] as const).map((width) => (
          <OpenDrawer key={width} width={width} />
        ))}
      </Specimen>
    </>
  )
}

/** A containing block and portal target, so that an overlay can be shown in place. */
function InlineOverlay({ className, children }: { className: string; children: ReactNode }) {
  // State rather than a ref, because the children need a second render. On the first one
  // `container` is null and only the div appears; React then hands the div to `setContainer`, and
  // the children render with it as their surrounding dialog. With `useRef` nothing would trigger
  // that second render.
  const [container, setContainer] = useState<HTMLElement | null>(null)
  // Layout containment makes even fixed-position descendants take their place from this div
  // instead of the window. `className` has to bring the size.
  return (
    <div ref={setContainer} className={cx('contain-layout', className)}>
      {container && <SurroundingDialog value={container}>{children}</SurroundingDialog>}
    </div>
  )
}

function OpenMenu() {
  // `itemCount` has to match the number of `MenuItem`s below, and each `index` its place among
  // them. Both come from `ACTIONS`, so they stay in step when an action is added.
  const menu = usePopupMenu({ itemCount: ACTIONS.length, align: 'left' })
  return (
    <PopupMenu menu={menu} label="List actions">
      {ACTIONS.map((item, index) => (
        <MenuItem key={item.label} menu={menu} index={index} {...item} />
      ))}
    </PopupMenu>
  )
}

function OpenPopover() {
  const panelRef = useRef<HTMLDivElement>(null)
  // Attached to no element, since this popover is shown without a button; its `current` stays
  // null.
  const buttonRef = useRef<HTMLButtonElement>(null)
  return (
    <Popover id="open-popover" label="Record by hand" className="w-72 p-4" {...{ panelRef, buttonRef }}>
      <TextField label="Title" />
    </Popover>
  )
}

function Panel() {
  const [open, onOpenChange] = useState(false)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  // The hook and the popover get the same two refs, and `panelId` must end up on the popover that
  // `trigger` opens. The popover is mounted only while `open` is true. The menu inside it shows
  // one overlay opened from within another.
  const { panelId, trigger } = useAnchoredPanel({ open, onOpenChange, buttonRef, panelRef })
  return (
    <>
      <Button variant="secondary" size="bar" ref={buttonRef} {...trigger}>
        Popover
      </Button>
      {open && (
        <Popover id={panelId} label="Record by hand" className="w-72 p-4" {...{ panelRef, buttonRef }}>
          <div className="flex flex-col gap-3">
            <TextField label="Title" />
            <ActionsMenu label="Panel actions" icon={<CallIcon name="more" className="size-4" />} items={ACTIONS} />
          </div>
        </Popover>
      )}
    </>
  )
}

function Toasts() {
  // The numbers on show, in ascending order, so last plus one is never a duplicate key. With 1, 2
  // and 3 on show, closing 2 leaves 1 and 3, and the next is 4. Odd numbers get an Undo action,
  // even ones none. `onClose` filters the list as it is by then, so a toast that closes late
  // doesn't bring back others.
  const [notes, setNotes] = useState<readonly number[]>([])
  return (
    <>
      <Button variant="secondary" size="bar" onClick={() => setNotes([...notes, (notes.at(-1) ?? 0) + 1])}>
        Toast
      </Button>
      {notes.map((note) => (
        <Toast
          key={note}
          text={`Task ${note} deleted`}
          action={note % 2 ? { label: 'Undo', run: noop } : null}
          onClose={() => setNotes((now) => now.filter((other) => other !== note))}
        />
      ))}
    </>
  )
}

function OpenDrawer({ width }: { width: 'answer' | 'task' | 'read' }) {
  const [open, setOpen] = useState(false)
  // Ties the heading to the drawer's `labelledBy`. It has to be unique per instance, because three
  // drawers share this code.
  const id = useId()
  const close = () => setOpen(false)
  return (
    <>
      <Button variant="secondary" size="bar" onClick={() => setOpen(true)}>
        Drawer, {width}
      </Button>
      {open && (
        <Drawer labelledBy={id} width={width} onRequestClose={close}>
          <div className="flex items-center justify-between py-3 pr-3 pl-5">
            <h2 id={id} className="type-title">
              Agree on the three promises of the page
            </h2>
            <CloseButton onClose={close} />
          </div>
          <p className="px-5 text-secondary">The list behind stays in use.</p>
        </Drawer>
      )}
    </>
  )
}

/**
 * Declared below `Section`, which is fine as long as it is read only while rendering, when the
 * whole module has been evaluated. Reading it at the top level further up would throw.
 */
const DELETE = {
  copy: {
    title: 'Delete “Press kit”?',
    text: 'Its 12 tasks go with it. You can restore the list for 30 days.',
    cancel: 'Cancel',
    confirm: 'Delete list',
  },
  variant: 'confirm-delete',
} as const

/**
 * Cancelling and confirming both just close the dialog. It is used on the page itself and inside
 * `FormContent`, where it shows a question asked from within another dialog.
 */
function Question() {
  const [open, setOpen] = useState(false)
  const close = () => setOpen(false)
  return (
    <>
      <Button variant="delete" size="bar" onClick={() => setOpen(true)}>
        Delete list
      </Button>
      <QuestionDialog {...DELETE} open={open} onCancel={close} onConfirm={close} />
    </>
  )
}

function Form({ placement }: { placement: DialogPlacement }) {
  const [open, setOpen] = useState(false)
  // The same id goes to the dialog as `labelledBy` and to the content as `titleId`; if they
  // differed, the dialog would lose its name.
  const id = useId()
  const close = () => setOpen(false)
  return (
    <>
      <Button variant="secondary" size="bar" onClick={() => setOpen(true)}>
        Dialog, {placement}
      </Button>
      <ModalDialog open={open} labelledBy={id} onRequestClose={close} placement={placement} closeOnBackdrop>
        <FormContent id={id} onClose={close} />
      </ModalDialog>
    </>
  )
}

/**
 * Both buttons only call `onClose`, so nothing typed is used. The question and the menu inside let
 * a second overlay be tried on top of the dialog in every placement.
 */
function FormContent({ id, onClose }: { id: string; onClose: () => void }) {
  return (
    <DialogContent
      titleId={id}
      title="New list"
      isForm
      actions={
        <>
          <Button variant="secondary" size="bar" onClick={onClose}>
            Cancel
          </Button>
          <Button size="bar" onClick={onClose}>
            Create list
          </Button>
        </>
      }
    >
      <TextField label="Name" data-autofocus />
      <div className="flex gap-2">
        <Question />
        <ActionsMenu label="Actions inside" icon={<CallIcon name="more" className="size-4" />} items={ACTIONS} />
      </div>
    </DialogContent>
  )
}
