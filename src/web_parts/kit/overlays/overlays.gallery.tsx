/*
 * Shows the kit's overlays behind buttons, to be opened and tried by hand. `Opener` holds the open
 * state for dialogs and drawers and hands it to a render function, while `PopoverExample` and
 * `MenuExample` hold their own, next to the ref of their anchor. The popover example also sits
 * inside the shared dialog, the modals and the drawers, so that a popover, a menu, a question and
 * a toast can be tried on top of those. The hooks for questions and toasts are called below the
 * `WebPartRoot` of `Section`.
 */
import { Pencil } from 'lucide-react'
import { type ComponentProps, type ReactNode, useId, useRef, useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { DialogContent } from '../../../renderer/shared/overlays/dialog-content'
import { ModalDialog } from '../../../renderer/shared/overlays/modal-dialog'
import { FoundationButton } from '../controls/foundation-button'
import { FoundationTextInput } from '../controls/foundation-fields'
import { makeIcon } from '../icons/make-icon'
import { WebPartRoot } from '../web-part-root'
import { Popover } from './anchored-popover'
import { useConfirm } from './confirm-dialog'
import { Drawer, DrawerBody, DrawerFooter, DrawerHeader } from './drawer'
import { Menu, MenuItem, MenuSeparator } from './menu'
import { Modal, ModalBody, ModalFooter, ModalHeader } from './modal'
import { Takeover } from './takeover'
import { useToast } from './toasts'
import { Tooltip } from './tooltip'

const PencilIcon = makeIcon(Pencil)
/**
 * Counts down: index 0 gives "Revision 40", index 39 gives "Revision 1". The texts differ, so they
 * can serve as React keys, and together they give the drawers long content to scroll.
 */
const REVISIONS = Array.from({ length: 40 }, (_, index) => `Revision ${40 - index}, by Maren`)

export const TITLE = 'Kit overlays'

/**
 * The non-modal and the wide drawer share the size `task`, so they differ in width only from the
 * `lg` breakpoint on. There the wide one takes the smaller of 55rem and the window less 19rem: at
 * 16 px to the rem, that is 880 px in a window of 1280 px, and 720 px in one of 1024 px.
 */
export function Section() {
  return (
    <WebPartRoot className="grid gap-6">
      <Specimen title="Dialogs: the shared one, then the kit's">
        <SharedDialogExample />
        <ModalExample label="Modal" />
        <ModalExample label="Small modal" size="sm" placement="top" />
        <ModalExample label="Large modal" size="lg" />
        <TakeoverExample />
        <TypedQuestionExample />
        <TooltipExample />
      </Specimen>
      <Specimen title="Drawers">
        <DrawerExample label="Drawer" />
        <DrawerExample label="Non-modal drawer" modal={false} size="task" />
        <DrawerExample label="Wide drawer" size="task" wide />
        <DrawerExample label="Locked drawer" dismissible={false} lockedReason="Wait until it is saved" />
        <DrawerExample label="Bottom sheet" side="bottom" />
      </Specimen>
      <Specimen title="A popover with a menu, which asks a question and shows a toast">
        <PopoverExample />
      </Specimen>
    </WebPartRoot>
  )
}

type OpenState = { readonly open: boolean; readonly onClose: () => void }

/**
 * `children` is called whether it is open or not, so the overlay has to render nothing itself
 * while `open` is false. Every `Opener` has its own state, so one example doesn't close another.
 */
function Opener({ label, children }: { label: string; children: (state: OpenState) => ReactNode }) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <FoundationButton onClick={() => setOpen(true)}>{label}</FoundationButton>
      {children({ open, onClose: () => setOpen(false) })}
    </>
  )
}

/**
 * The overlay doesn't hide itself: it goes when `onClose` sets the state of the `Opener`, which
 * the Done button does in the same way.
 */
function TakeoverExample() {
  return (
    <Opener label="Takeover">
      {(state) => (
        <Takeover {...state} title="Seats" footer={<FoundationButton onClick={state.onClose}>Done</FoundationButton>}>
          <p className="px-8">It covers the window.</p>
        </Takeover>
      )}
    </Opener>
  )
}

/**
 * It uses `ModalDialog` without the kit's shell, so it has to make the title id itself and give it
 * to both the dialog and its content. With different ids the dialog would have no name.
 */
function SharedDialogExample() {
  const titleId = useId()
  return (
    <Opener label="Shared dialog">
      {({ open, onClose }) => (
        <ModalDialog open={open} labelledBy={titleId} onRequestClose={onClose}>
          <DialogContent isForm titleId={titleId} title="Shared dialog" actions={<PopoverExample />} />
        </ModalDialog>
      )}
    </Opener>
  )
}

/**
 * `state` is spread after `props`, so the `open` and `onClose` of the `Opener` win. The text field
 * asks for `autoFocus`. Without that, the focus would go to the first control, the close button in
 * the header.
 */
function ModalExample({ label, ...props }: { label: string } & Partial<ComponentProps<typeof Modal>>) {
  return (
    <Opener label={label}>
      {(state) => (
        <Modal {...props} {...state}>
          <ModalHeader title={label} meta="Spring launch" />
          <ModalBody className="flex gap-2">
            <FoundationTextInput
              autoFocus
              aria-label="View name"
              defaultValue="Open orders"
              field={{ size: 'min-w-0 grow' }}
            />
            <PopoverExample />
          </ModalBody>
          <ModalFooter>
            <FoundationButton onClick={state.onClose}>Cancel</FoundationButton>
            <FoundationButton onClick={state.onClose} tone="primary">
              Save
            </FoundationButton>
          </ModalFooter>
        </Modal>
      )}
    </Opener>
  )
}

/**
 * The lock covers the backdrop, the close button and Escape, but not the content: Done calls
 * `onClose` directly, so it closes the locked drawer as well. The eyebrow is passed for the bottom
 * sheet, too, where `DrawerHeader` leaves it out.
 */
function DrawerExample({ label, ...props }: { label: string } & Partial<ComponentProps<typeof Drawer>>) {
  return (
    <Opener label={label}>
      {(state) => (
        <Drawer {...props} {...state}>
          <DrawerHeader title={label} eyebrow="Spring launch" />
          <DrawerBody>
            <PopoverExample />
            {REVISIONS.map((revision) => (
              <p key={revision} className="mt-3">
                {revision}
              </p>
            ))}
          </DrawerBody>
          <DrawerFooter>
            <FoundationButton onClick={state.onClose} tone="primary">
              Done
            </FoundationButton>
          </DrawerFooter>
        </Drawer>
      )}
    </Opener>
  )
}

function TooltipExample() {
  return (
    <Tooltip label={'Weeks start on Monday.\nThe last one is still running.'} tapToOpen>
      <FoundationButton onClick={() => {}}>Tooltip, also on a tap</FoundationButton>
    </Tooltip>
  )
}

/**
 * The answer isn't used, so confirming only closes the question. The typed text has to match in
 * case, while spaces around it don't matter: " RESET " will do, "reset" won't.
 */
function TypedQuestionExample() {
  const confirm = useConfirm()
  const ask = () =>
    confirm({
      title: 'Reset the roster?',
      description: 'Everybody is taken off the board.',
      requireTypedText: 'RESET',
      confirmLabel: 'Reset roster',
      tone: 'danger',
    })
  return <FoundationButton onClick={ask}>Typed question</FoundationButton>
}

/**
 * The ref goes to both the button and the popover, which needs it to find its place and to give
 * the focus back. The menu inside has an anchor of its own, within the popover.
 */
function PopoverExample() {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  return (
    <>
      <FoundationButton ref={anchorRef} aria-expanded={open} onClick={() => setOpen(!open)}>
        Options
      </FoundationButton>
      <Popover
        anchorRef={anchorRef}
        open={open}
        onClose={() => setOpen(false)}
        ariaLabel="View options"
        className="w-64"
      >
        <p className="mb-2 text-secondary">Everybody in the space sees this view.</p>
        <MenuExample />
      </Popover>
    </>
  )
}

function MenuExample() {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  // The checkbox row keeps no state: `checked` comes from here, and `onSelect` flips it. As the
  // row has `closeOnSelect={false}`, the menu stays open and the check mark can be seen changing.
  const [showsTotals, setShowsTotals] = useState(true)
  const confirm = useConfirm()
  const { showToast } = useToast()

  // The toast is asked for first and lasts 60,000 ms, a minute, so it can be tried together with
  // the question. The row that calls this keeps the menu open, which puts the question above a
  // menu and a popover. Nothing is deleted, whatever the answer.
  function askToDelete() {
    showToast({ message: 'A copy was saved', durationMs: 60_000, action: { label: 'Undo', onClick: () => {} } })
    void confirm({ title: 'Delete this view?', confirmLabel: 'Delete view', tone: 'danger' })
  }
  return (
    <>
      <FoundationButton
        ref={anchorRef}
        size="sm"
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        More
      </FoundationButton>
      <Menu anchorRef={anchorRef} open={open} onClose={() => setOpen(false)} ariaLabel="View actions">
        <MenuItem icon={<PencilIcon />} trailing="F2">
          Rename
        </MenuItem>
        <MenuItem
          role="menuitemcheckbox"
          showLeadingCheck
          checked={showsTotals}
          closeOnSelect={false}
          onSelect={() => setShowsTotals(!showsTotals)}
        >
          Show totals
        </MenuItem>
        <MenuItem href="/settings/billing">Open Billing</MenuItem>
        <MenuItem disabled disabledReason="Only its owner can move it">
          Move
        </MenuItem>
        <MenuSeparator />
        <MenuItem danger closeOnSelect={false} onSelect={askToDelete}>
          Delete
        </MenuItem>
      </Menu>
    </>
  )
}
